import { isRecord } from '@/shared/answers/rows'
import { choices } from '@/shared/forms/fields'
import type { SettingsGroup } from '@/types/profile'

/** The preferences that the client shows. Keys that it doesn't know are kept, and sent back with the others. */
export interface Preferences {
  global: SettingsGroup & { notification: SettingsGroup; trade: SettingsGroup }
  view: SettingsGroup & { dashboard: SettingsGroup }
}

export const defaultPreferences = (): Preferences => ({
  global: {
    language: 'en',
    timezone: 'Asia/Kolkata',
    currency: '₹',
    notification: { telegram: true },
    trade: { safeTargetLimit: 15_000 },
    twoFactorAuth: false,
  },
  view: { dashboard: { NIFTY: true, BANKNIFTY: true, SENSEX: false } },
})

/** Lays stored settings over `held`, key by key. Where a group is expected, anything else counts as an empty group. */
export function overlaid<Group extends SettingsGroup>(held: Group, stored: unknown): Group {
  if (!isRecord(stored)) return held
  const keys = Object.entries(stored).map(([key, value]) => [
    key,
    // The group is copied, since either side may be edited later.
    isRecord(held[key]) ? { ...(isRecord(value) && value) } : value,
  ])
  return { ...held, ...Object.fromEntries(keys) }
}

export const LANGUAGES = choices({ en: 'English', hi: 'Hindi' })

const TIMEZONES = choices({
  'Asia/Kolkata': 'Asia/Kolkata (IST)',
  UTC: 'UTC',
  'America/New_York': 'America/New_York (EST)',
  'Europe/London': 'Europe/London (GMT)',
  'Asia/Dubai': 'Asia/Dubai (GST)',
  'Asia/Singapore': 'Asia/Singapore (SGT)',
  'Asia/Tokyo': 'Asia/Tokyo (JST)',
  'Australia/Sydney': 'Australia/Sydney (AEDT)',
  'America/Los_Angeles': 'America/Los_Angeles (PST)',
  'America/Chicago': 'America/Chicago (CST)',
})

export const findTimezones = (text: string) =>
  TIMEZONES.filter(({ label }) => label.toLowerCase().includes(text.toLowerCase()))
