import { formatNumber, toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { ReportCheck, ReportCheckCounts } from '@/types/analyses'

export interface Tile {
  label: string
  count: keyof ReportCheckCounts
  tone: Tone
  text: string
  /** Whether the tile looks at only one of the two conditions, type or range. */
  isPart?: boolean
}

export const TILES: readonly Tile[] = [
  {
    label: 'Profit within AI',
    count: 'profit_within_ai',
    tone: 'profit',
    text: 'Trades that passed the AI report and are in profit',
  },
  {
    label: 'Loss within AI',
    count: 'loss_within_ai',
    tone: 'loss',
    text: 'Trades that passed the AI report and are in loss',
  },
  {
    label: 'Profit out of AI',
    count: 'profit_out_of_ai',
    tone: 'warn',
    text: 'Trades outside the AI report range and in profit',
  },
  {
    label: 'Loss out of AI',
    count: 'loss_out_of_ai',
    tone: 'neutral',
    text: 'Trades outside the AI report range and in loss',
  },
  {
    label: 'Type + Profit',
    count: 'type_match_positive',
    tone: 'profit',
    text: 'Type match trades in profit',
    isPart: true,
  },
  { label: 'Type − Loss', count: 'type_match_negative', tone: 'loss', text: 'Type match trades in loss', isPart: true },
  {
    label: 'Range + Profit',
    count: 'in_range_positive',
    tone: 'profit',
    text: 'In-range trades in profit',
    isPart: true,
  },
  { label: 'Range − Loss', count: 'in_range_negative', tone: 'loss', text: 'In-range trades in loss', isPart: true },
]

type Outcome = 'profit' | 'loss' | 'even'

export function outcomeOf({ isProfit, isLoss }: ReportCheck): Outcome {
  if (isProfit) return 'profit'
  return isLoss ? 'loss' : 'even'
}

export const OUTCOMES: Record<Outcome, { word: string; tone: Tone }> = {
  profit: { word: 'PROFIT', tone: 'profit' },
  loss: { word: 'LOSS', tone: 'loss' },
  even: { word: 'BREAKEVEN', tone: 'neutral' },
}

const WITHIN: Record<Outcome, Tone | undefined> = { profit: 'profit', loss: 'loss', even: undefined }
const OUT: Record<Outcome, Tone | undefined> = { profit: 'warn', loss: 'neutral', even: undefined }

/** The colour of a trade's edge: the one of the tile that counts the trade. */
export function verdictTone(row: ReportCheck): Tone | undefined {
  if (!row.aiReport?.found) return 'neutral'
  return (row.check?.passed ? WITHIN : OUT)[outcomeOf(row)]
}

export const resultText = (pnl: unknown) => formatNumber(pnl, { sign: 'aboveZero' })

export const countOf = (counts: ReportCheckCounts, name: keyof ReportCheckCounts) => toNumber(counts[name])
