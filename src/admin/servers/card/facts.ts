import { toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { ProviderCost, ServerHealth } from '@/types/cloudServer'
import type { ServerKind } from './kinds'

export interface Fact {
  label: string
  value: string | number
  tone?: Tone
  /** Whether the figure has a line of its own. */
  wide?: boolean
}

/** The widths of the columns in each part of a card. */
export const COLUMNS = {
  machine: 'minmax(0, 4fr) minmax(0, 5fr)',
  costs: '80px 56px 72px minmax(0, 1fr)',
  health: '60px minmax(0, 6fr) minmax(0, 5fr)',
}

/** Writes a number as plain digits, or a dash where it is missing. `write` adds the unit. */
function digits(value: unknown, decimals: number, write = (text: string) => text): string {
  const number = toNumber(value, NaN)
  return Number.isNaN(number) ? '—' : write(number.toFixed(decimals))
}

/** Writes a size in MB, from 1024 MB up in GB. */
const sizeText = (megabytes: unknown) =>
  toNumber(megabytes) >= 1024
    ? `${(toNumber(megabytes) / 1024).toFixed(1)} GB`
    : digits(megabytes, 0, (text) => `${text} MB`)

function uptimeText(value: unknown): string {
  const seconds = toNumber(value)
  if (!seconds) return '—'
  const minutes = Math.floor(seconds / 60)
  const hours = Math.floor(minutes / 60)
  const days = Math.floor(hours / 24)
  if (days) return `${days}d ${hours % 24}h`
  return hours ? `${hours}h ${minutes % 60}m` : `${minutes}m`
}

function usageTone(percent: number): Tone {
  if (!percent) return 'neutral'
  if (percent < 50) return 'profit'
  return percent < 80 ? 'warn' : 'loss'
}

/** Lists how a server does. */
export function healthFacts(health: ServerHealth, { tasks, hasBots }: ServerKind): Fact[] {
  const { cpu_percent, memory_used_mb, memory_total_mb, load_1m, load_5m, load_15m } = health
  return [
    { label: 'CPU', value: digits(cpu_percent, 1, (text) => `${text}%`), tone: usageTone(toNumber(cpu_percent)) },
    { label: 'RAM', value: `${sizeText(memory_used_mb)} / ${sizeText(memory_total_mb)}` },
    { label: 'Load', value: [load_1m, load_5m, load_15m].map((load) => digits(load, 1)).join(' / ') },
    { label: 'Uptime', value: uptimeText(health.uptime_seconds) },
    ...(hasBots ? [{ label: 'Bots', value: toNumber(health.active_bot_count) }] : []),
    { label: tasks, value: health.goroutines ?? '—' },
  ]
}

const dollars = (value: unknown) => digits(value, 2, (text) => `$${text}`)

/** A bill above the expected one is bad news. */
const costTone = (difference: number): Tone => (difference > 0 ? 'loss' : difference < 0 ? 'profit' : 'neutral')

export const costFacts = (cost: ProviderCost): Fact[] => [
  { label: 'Expected/mo', value: dollars(cost.expected_monthly_cost) },
  { label: 'MTD', value: dollars(cost.actual_mtd_cost), tone: costTone(toNumber(cost.cost_diff_mtd)) },
  { label: 'Prev Month', value: dollars(cost.actual_prev_month_cost) },
  { label: 'YTD', value: dollars(cost.actual_ytd_cost) },
]

const withPlus = (value: number, text: string) => (value >= 0 ? `+${text}` : text)

/** Tells how far this month's bill is above or below the expected one. */
export function costDifference({ cost_diff_mtd, cost_diff_mtd_pct }: ProviderCost) {
  const difference = toNumber(cost_diff_mtd, NaN)
  if (Number.isNaN(difference)) return { icon: 'remove', text: '—', tone: 'neutral' as const }
  const share = cost_diff_mtd_pct === 0 ? NaN : toNumber(cost_diff_mtd_pct, NaN)
  const shareText = Number.isNaN(share) ? '' : ` (${withPlus(share, `${share.toFixed(1)}%`)})`
  return {
    icon: difference > 0 ? 'trending_up' : difference < 0 ? 'trending_down' : 'check',
    text: withPlus(difference, dollars(difference)) + shareText,
    tone: costTone(difference),
  }
}
