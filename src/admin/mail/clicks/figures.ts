import { recordsOf } from '@/shared/answers/rows'
import { magnitude, percentOf, toNumber } from '@/shared/formats/formatters'
import { formatDay, formatTime, shortAge, TIME_FORMS, toDate } from '@/shared/formats/times'
import { gradeOf, type Tone } from '@/shared/formats/tones'
import type { ClickDay, ClickedCampaign, EmailClick, EmailClickStats } from '@/types/emailClicks'
import type { Metric } from '../../dashboards/widgets/MetricStrip.vue'
import { gain, loss, type Phrase } from '../../dashboards/widgets/phrases'
import type { Slice } from '../../dashboards/widgets/slices'

export const PERIODS = [7, 14, 30, 60, 90] as const
export type Days = (typeof PERIODS)[number]

/** Loaded figures, and the period that they were asked for. */
export interface ShownStats {
  days: Days
  stats: EmailClickStats
  loadedAt: Date
}

const SUMS: (keyof EmailClickStats['summary'])[] = [
  'total',
  'unique_users',
  'campaigns',
  'period',
  'period_unique_users',
  'today',
  'this_week',
  'this_month',
]

type Answered = Partial<{ [Name in keyof EmailClickStats]: EmailClickStats[Name] | null }>

function withNumbers<One extends object>(one: One, names: readonly (keyof One)[]): One {
  return { ...one, ...Object.fromEntries(names.map((name) => [name, toNumber(one[name])])) }
}

/** Reads a rate; null where the service knows none. */
function rateIn(value: unknown): number | null {
  const rate = toNumber(value, NaN)
  return Number.isNaN(rate) ? null : rate
}

/** Reads the figures of an answer as numbers, though they may have come as texts. */
export function statsIn({ summary, ...lists }: Answered): EmailClickStats {
  if (!summary) throw new Error('The answer holds no figures')
  return {
    summary: withNumbers(summary, SUMS),
    daily_trend: recordsOf(lists.daily_trend).map((day) => withNumbers(day, ['clicks', 'users'])),
    hourly_trend: recordsOf(lists.hourly_trend).map((hour) => withNumbers(hour, ['hour', 'clicks'])),
    campaigns: recordsOf(lists.campaigns).map((campaign) => ({
      ...withNumbers(campaign, ['clicks', 'share', 'users', 'sent', 'recipients']),
      click_rate: rateIn(campaign.click_rate),
      actions: recordsOf(campaign.actions).map((link) => withNumbers(link, ['clicks', 'users'])),
    })),
    top_users: recordsOf(lists.top_users).map((user) => withNumbers(user, ['clicks', 'actions'])),
    recent: recordsOf(lists.recent),
  }
}

const COLORS = [
  '#60a5fa',
  '#22c55e',
  '#f59e0b',
  '#a78bfa',
  '#ef4444',
  '#14b8a6',
  '#f97316',
  '#ec4899',
  '#84cc16',
  '#6366f1',
]
export const colorAt = (place: number) => COLORS[Math.max(0, place) % COLORS.length] ?? ''

export const shortDate = (time: string | null) => formatTime(time, TIME_FORMS.shortDay, { own: true })

/** Writes a time as "5m ago", and as its date once it is a week old. */
export function ageOf(time: string | null, now = Date.now()): string {
  const date = toDate(time)
  return (date && shortAge(date, 'just now', now)) ?? shortDate(time)
}

export const linkCount = ({ actions }: ClickedCampaign) => `${actions.length} link${actions.length === 1 ? '' : 's'}`

const ratio = (part: number, whole: number) => (whole ? (part / whole).toFixed(1) : '0')

function changeLine(change: unknown): Phrase[] {
  if (change === null || change === undefined) return ['no prior data']
  const percent = toNumber(change)
  const amount = `${Math.abs(percent)}%`
  const phrase = percent < 0 ? loss(`↓ ${amount}`) : gain(`↑ ${amount}`)
  return [phrase, 'vs previous period']
}

export function metricsOf({ days, stats: { summary } }: ShownStats, now: Date): Metric[] {
  const { period, period_unique_users, today, this_month } = summary
  const share = Math.round(percentOf(today, this_month))
  const metric = (label: string, value: number, line: Phrase[]) => ({
    label,
    value: magnitude.whole(value),
    lines: [line],
  })
  return [
    metric('Total Clicks', summary.total, [magnitude.whole(summary.unique_users), 'unique users']),
    metric(`Last ${days} Days`, period, changeLine(summary.change_percent)),
    metric('Unique Users', period_unique_users, [ratio(period, period_unique_users), 'clicks / user in period']),
    metric('Today', today, [`${share}%`, 'of this month']),
    metric('This Week', summary.this_week, ['since Monday']),
    metric('This Month', this_month, [`${now.getDate()} days elapsed`]),
  ]
}

export const dailyAverage = ({ days, stats }: ShownStats) => ratio(stats.summary.period, days)

/** Finds the first day or hour with the most clicks; none where nobody clicked. */
export function peakOf<One extends { clicks: number }>(all: readonly One[]): One | undefined {
  const most = Math.max(0, ...all.map(({ clicks }) => clicks))
  return most ? all.find(({ clicks }) => clicks === most) : undefined
}

export const peakDayText = ({ date, clicks }: ClickDay) =>
  `Peak ${formatDay(date, TIME_FORMS.shortDay)} (${magnitude.whole(clicks)})`

export const peakHourText = ({ hour, clicks }: { hour: number; clicks: number }) =>
  `Peak ${String(hour).padStart(2, '0')}:00 (${magnitude.whole(clicks)})`

const NAMED = 6
const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

/** The first campaigns by themselves, and the others together. */
export function campaignMix(campaigns: readonly ClickedCampaign[]): Slice[] {
  const others = campaigns.slice(NAMED)
  const named = campaigns
    .slice(0, NAMED)
    .map(({ name, clicks, share }, place) => ({ label: name, count: clicks, percentage: share, color: colorAt(place) }))
  if (!others.length) return named
  const rest = {
    label: `Other (${others.length})`,
    count: sum(others.map(({ clicks }) => clicks)),
    percentage: Math.round(sum(others.map(({ share }) => share)) * 10) / 10,
    color: colorAt(NAMED),
  }
  return [...named, rest]
}

/** How far the bar of a link is filled, in percent. A small share still shows. */
export const linkWidth = (clicks: number, campaign: ClickedCampaign) =>
  campaign.clicks ? Math.max(2, percentOf(clicks, campaign.clicks)) : 0

export const clickRateTone = (rate: number): Tone =>
  gradeOf<Tone>(rate, [
    [15, 'profit'],
    [5, 'warn'],
  ]) ?? 'loss'

interface Device {
  label: string
  icon: string
}

const DEVICES: readonly (readonly [RegExp, Device])[] = [
  [/^$/, { label: 'Unknown', icon: 'help_outline' }],
  [/ipad|tablet/i, { label: 'Tablet', icon: 'tablet' }],
  [/iphone|ipod/i, { label: 'iPhone', icon: 'smartphone' }],
  [/android/i, { label: 'Android', icon: 'smartphone' }],
  [/windows/i, { label: 'Windows', icon: 'computer' }],
  [/macintosh|mac os x/i, { label: 'macOS', icon: 'computer' }],
  [/linux/i, { label: 'Linux', icon: 'computer' }],
]

export const deviceOf = ({ user_agent }: Pick<EmailClick, 'user_agent'>): Device =>
  DEVICES.find(([pattern]) => pattern.test(user_agent ?? ''))?.[1] ?? { label: 'Other', icon: 'computer' }

export function foundClicks(clicks: readonly EmailClick[], typed: string): readonly EmailClick[] {
  const text = typed.trim().toLowerCase()
  if (!text) return clicks
  return clicks.filter(({ user_name, user_email, campaign_name, action_name, target_url }) =>
    [user_name, user_email, campaign_name, action_name, target_url].some((one) => one?.toLowerCase().includes(text)),
  )
}
