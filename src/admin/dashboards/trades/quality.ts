import { formatRate, magnitude, toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { Ranked } from '../widgets/RankList.vue'
import type { Report } from '../widgets/tradeReport'
import type { TradeTotals } from './totals'

interface QualitySignal {
  label: string
  hint: string
  count: keyof TradeTotals
  /** The member of the report that holds the rate. Without one, the rate is the share of all trades. */
  rate?: keyof TradeTotals
  tone: Tone
}

const SIGNALS: readonly QualitySignal[] = [
  {
    label: 'Full profit target crossed',
    hint: 'Trades that reached the full configured profit target at least once.',
    count: 'target_profit_crossed',
    tone: 'profit',
  },
  {
    label: 'Half target crossed',
    hint: 'Trades that reached at least half of the profit target at least once.',
    count: 'target_half_profit_crossed',
    tone: 'profit',
  },
  {
    label: 'Quarter target crossed',
    hint: 'Trades that reached at least a quarter of the profit target at least once.',
    count: 'target_quarter_profit_crossed',
    tone: 'profit',
  },
  {
    label: 'Crossed target, closed in loss',
    hint: 'Execution quality signal: profit target was reached but the trade still closed at a loss.',
    count: 'target_profit_crossed_but_closed_loss',
    tone: 'loss',
  },
  {
    label: 'Profit-cross log misses',
    hint: 'Trades whose profit-cross event is missing from trade logs. A healthy system keeps this near zero.',
    count: 'profit_crossed_log_miss_count',
    rate: 'profit_crossed_log_miss_rate',
    tone: 'warn',
  },
  {
    label: 'Never came in profit',
    hint: 'Trades that never showed any unrealised profit after entry.',
    count: 'never_come_in_profit',
    rate: 'never_come_in_profit_rate',
    tone: 'loss',
  },
  {
    label: 'Closed by safe mode',
    hint: 'Trades force-closed because the bot entered safe mode.',
    count: 'trade_closed_with_safe_mode',
    tone: 'warn',
  },
]

export const qualitySignals = (totals: TradeTotals): Ranked[] =>
  SIGNALS.map(({ label, hint, count, rate, tone }) => {
    const share = rate ? totals[rate] : (totals[count] / Math.max(totals.total_trades, 1)) * 100
    return { key: count, label, hint, value: `${magnitude.whole(totals[count])} (${formatRate(share)})`, share, tone }
  })

const TARGETS = [
  { key: 'target_profit', label: 'Full target' },
  { key: 'target_half', label: 'Half target' },
  { key: 'target_quarter', label: 'Quarter target' },
] as const

/** Counts how many crossings of each target the logs hold. Empty when the report doesn't tell. */
export function logCoverage(report: Report) {
  const bands = report?.chartData?.tradeQuality
  if (!bands) return []
  return TARGETS.map(({ key, label }) => {
    const crossed = toNumber(bands[key]?.crossed)
    const missing = toNumber(bands[key]?.not_flagged)
    return {
      id: key,
      label,
      crossed,
      missing,
      logged: Math.max(0, crossed - missing),
      missRate: bands[key]?.not_flagged_rate,
    }
  })
}

export type LogCoverage = ReturnType<typeof logCoverage>[number]

const STAGES: Partial<Record<string, Tone | 'violet'>> = {
  'target-profit': 'profit',
  'half-target': 'accent',
  'quarter-target': 'violet',
}

/** The colour class of the target stage that a trade reached, by the stage's name. */
export const stageLook = (category?: string | null) =>
  STAGES[(category ?? '').toLowerCase().replace(/\s+/g, '-')] ?? 'neutral'
