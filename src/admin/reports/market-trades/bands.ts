import { sumOf, type Report } from '@/admin/dashboards/widgets/tradeReport'
import { toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { IncludedTrade, TargetBand } from '@/types/marketTradeReport'

type Band = IncludedTrade['target_crossed']
export type BandFilter = 'all' | Band

export const BAND_FILTERS: { value: BandFilter; label: string }[] = [
  { value: 'all', label: 'All' },
  { value: 'profit', label: 'Target profit' },
  { value: 'half', label: 'Half target' },
  { value: 'quarter', label: 'Quarter' },
]

export const BAND_TONES: Partial<Record<string, Tone>> = { profit: 'profit', half: 'warn', quarter: 'info' }

const BANDS = [
  { key: 'target_profit', label: 'Target Profit' },
  { key: 'target_half', label: 'Half Target' },
  { key: 'target_quarter', label: 'Quarter Target' },
] as const

/** Counts how many trades reached each part of their target, and how many of these the system failed to flag. */
export function bandsOf(report: Report) {
  const told = report?.chartData?.tradeQuality
  return BANDS.map(({ key, label }) => {
    const figure = (name: keyof TargetBand) => toNumber(told?.[key]?.[name])
    return {
      label,
      crossed: figure('crossed'),
      missed: figure('not_flagged'),
      missedInProfit: figure('not_flagged_in_profit'),
      missedInLoss: figure('not_flagged_in_loss'),
      missRate: figure('not_flagged_rate'),
      lossRate: figure('not_flagged_loss_rate'),
    }
  })
}

export function bandSums(report: Report) {
  const bands = bandsOf(report)
  return { crossed: sumOf(bands.map(({ crossed }) => crossed)), missed: sumOf(bands.map(({ missed }) => missed)) }
}
