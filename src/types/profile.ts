import type { Numeric } from './api'

/** How a user invites others. */
export interface ReferralInfo {
  /** Missing or empty: the user has none. One of digits alone may come as a number. */
  referCode?: string | number
  webReferralLink?: string
  telegramReferralLink?: string
}

/** One signed-in device: a token that the service has issued. */
export interface SessionToken {
  id: Numeric
  /** "mobile", "telegram" or "web"; anything else counts as "web". */
  device_type: string
  device_name?: string | null
  name: string
  is_current_device: boolean
  ip_address?: string | null
  /** Missing when it was never used. */
  last_used_at?: string | null
  created_at: string
}

export type SettingsGroup = Record<string, unknown>

/** A user's preferences as the service keeps them. It may keep more than the client knows. */
export interface StoredSettings {
  global?: SettingsGroup | null
  view?: SettingsGroup | null
}
