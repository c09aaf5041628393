import { localTime } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import { choices } from '@/shared/forms/fields'
import type { Campaign, CampaignForm } from '@/types/campaign'

export const CONTENT_TYPES = choices<CampaignForm['content_type']>({
  blade_view: 'Blade Template',
  raw_html: 'Raw HTML',
  raw_text: 'Raw Text',
  mailable: 'Mailable Class (JSON)',
})
export const CHANNELS = choices<CampaignForm['channel']>({ email: 'Email', telegram: 'Telegram', both: 'Both' })

const AUDIENCES = {
  all_users: 'All Users',
  all_valid_users: 'All Valid Users',
  active_users: 'Active Users',
  approved_users: 'Approved Users',
  specific_users: 'Specific Users',
  paid_subscribers: 'Paid Subscribers',
  users_with_active_bots: 'Users With Active Bots',
  users_without_bots: 'Users Without Bots',
  onboarding_incomplete: 'Onboarding Incomplete',
  bot_not_configured: 'Bot Not Configured',
  all_telegram: 'All Telegram Users',
}
export const AUDIENCE_CHOICES = choices(AUDIENCES)

/** The shorter names of audiences, for lists. */
const SHORT_AUDIENCES: Partial<Record<string, string>> = {
  ...AUDIENCES,
  users_with_active_bots: 'Active Bots',
  users_without_bots: 'No Bots',
  onboarding_incomplete: 'Onboarding Todo',
  all_telegram: 'All Telegram',
}
export const audienceText = (target?: string | null) => SHORT_AUDIENCES[target ?? ''] ?? target ?? ''

const SCHEDULES: Record<CampaignForm['schedule_type'], string> = {
  once: 'Once',
  interval: 'Every X minutes/hours/days',
  hourly: 'Hourly',
  daily: 'Daily',
  weekly: 'Weekly',
  monthly: 'Monthly',
  custom: 'Custom Cron',
}
export const SCHEDULE_CHOICES = choices(SCHEDULES)
export const UNITS = choices<CampaignForm['interval_unit']>({ minutes: 'Minutes', hours: 'Hours', days: 'Days' })

export function scheduleText(campaign: Omit<Campaign, 'id'>): string {
  const { schedule_type: type, scheduled_at, interval_value, interval_unit, schedule_cron } = campaign
  if (type === 'once' && scheduled_at) return localTime(scheduled_at)
  if (type === 'interval') return `Every ${interval_value || 1} ${interval_unit || 'days'}`
  if (type === 'custom') return schedule_cron || 'Custom'
  return type ? (SCHEDULES[type] ?? type) : ''
}

const STATUS_TONES: Partial<Record<string, Tone>> = {
  scheduled: 'info',
  active: 'warn',
  paused: 'warn',
  completed: 'profit',
  cancelled: 'loss',
}
export const campaignTone = (status?: string | null): Tone => STATUS_TONES[status ?? ''] ?? 'neutral'
const CHANNEL_TONES: Partial<Record<string, Tone>> = { email: 'info', both: 'accent' }

export const channelTone = (channel?: string | null): Tone => CHANNEL_TONES[channel ?? ''] ?? 'profit'

export const canPause = (status?: string | null) => status === 'scheduled' || status === 'active'

const called = (name?: string | null) => (name ? `"${name}"` : 'this campaign')

export const questions = {
  pause: (name?: string | null) => ({
    title: 'Pause Campaign',
    message: `Pause ${called(name)}? It will not run until resumed.`,
    ok: 'Pause',
  }),
  resume: (name?: string | null) => ({
    title: 'Resume Campaign',
    message: `Resume ${called(name)}? It will continue on its schedule.`,
    ok: 'Resume',
  }),
  again: (name?: string | null) => ({
    title: 'Send Again',
    message: `People have received ${called(name)} already. Saving sends it to everybody again: whoever got it gets it again.`,
    ok: 'Schedule again',
    danger: true,
  }),
  schedule: (name: string, isStopped: boolean) => ({
    title: isStopped ? 'Resume Campaign' : 'Schedule Campaign',
    message: `Schedule ${called(name)}?`,
    ok: 'Schedule',
    danger: true,
  }),
  draftAgain: (name?: string | null) => ({
    title: 'Save Again',
    message: `The last try got no answer and may have been carried out all the same. Save ${called(name)} as a draft now?`,
    ok: 'Save as draft',
  }),
  now: (name?: string | null) => ({
    title: 'Send Now',
    message: `Send ${called(name)}?`,
    ok: 'Send now',
    danger: true,
  }),
  delete: (name?: string | null) => ({
    title: 'Delete Campaign',
    message: `Delete ${called(name)}? This cannot be undone.`,
    ok: 'Delete',
    danger: true,
  }),
}
