import { knownTone, type Tone } from '@/shared/formats/tones'
import type { ComparedTrade, CompareMetric } from './compareFigures'
import { currentPrice, holding, percent, price, rupees, signedRupees } from './texts'

export interface CompareCell {
  value?: string | number
  note?: string | null
  tone?: Tone
  chips?: { value: string; tone?: Tone }[]
  /** Whether the price still moves. */
  isLive?: boolean
}

export interface CompareRow {
  label: string
  metric?: CompareMetric
  isStrong?: boolean
  cell: (trade: ComparedTrade) => CompareCell
}

const NONE: CompareCell = { value: '—' }
const isPresent = (value: unknown) => value !== null && value !== undefined

export const statusOf = ({ isOrderClosed, hasProfit }: ComparedTrade): { value: string; tone: Tone } =>
  isOrderClosed ? { value: 'CLOSED', tone: hasProfit ? 'profit' : 'loss' } : { value: 'OPEN', tone: 'warn' }

export const sideOf = ({ isSell }: ComparedTrade) => (isSell ? 'SELL' : 'BUY')

const EXTREMES: CompareRow[] = [
  {
    label: 'Max P&L',
    metric: 'maxPnl',
    cell: ({ maxProfit, maxProfitAt }) =>
      isPresent(maxProfit) ? { value: signedRupees(maxProfit), note: maxProfitAt } : NONE,
  },
  {
    label: 'Min P&L',
    metric: 'minPnl',
    cell: ({ minProfit, minProfitAt }) =>
      isPresent(minProfit) ? { value: signedRupees(minProfit), note: minProfitAt } : NONE,
  },
  {
    label: 'Max Price',
    metric: 'maxPrice',
    cell: ({ maxPrice, maxPriceAt }) => (isPresent(maxPrice) ? { value: price(maxPrice), note: maxPriceAt } : NONE),
  },
  {
    label: 'Min Price',
    metric: 'minPrice',
    cell: ({ minPrice, minPriceAt }) => (isPresent(minPrice) ? { value: price(minPrice), note: minPriceAt } : NONE),
  },
]

const VALIDATION: CompareRow = {
  label: 'Validation',
  cell: ({ isTradeValid }) => {
    if (!isPresent(isTradeValid)) return NONE
    return { chips: [isTradeValid ? { value: 'VALID', tone: 'profit' } : { value: 'INVALID', tone: 'loss' }] }
  },
}

/** Lists the lines of the comparison. Extremes and the validation are left out where no trade has them. */
export function compareRows(trades: readonly ComparedTrade[]): CompareRow[] {
  const hasExtremes = trades.some((trade) =>
    [trade.maxProfit, trade.minProfit, trade.maxPrice, trade.minPrice].some((value) => value !== undefined),
  )
  return [
    { label: 'Status', cell: (trade) => ({ chips: [statusOf(trade)] }) },
    {
      label: 'Type',
      cell: (trade) => ({
        chips: [{ value: sideOf(trade) }, trade.isLive ? { value: 'LIVE', tone: 'accent' } : { value: 'PAPER' }],
      }),
    },
    { label: 'Bot', cell: ({ botName }) => ({ value: botName ?? '—' }) },
    { label: 'Investment', metric: 'investment', cell: ({ totalInvest }) => ({ value: rupees(totalInvest) }) },
    { label: 'Units', metric: 'units', cell: ({ unit }) => ({ value: unit ?? '—' }) },
    { label: 'Entry Price', cell: ({ openLtp, openAtTime }) => ({ value: price(openLtp), note: openAtTime }) },
    {
      label: trades.some(({ isOrderClosed }) => !isOrderClosed) ? 'Current Price' : 'Exit Price',
      cell: (trade) =>
        trade.isOrderClosed
          ? { value: price(trade.closeLtp), note: trade.closedAtTime }
          : { value: currentPrice(trade), isLive: true },
    },
    {
      label: 'Net P&L',
      metric: 'pnl',
      isStrong: true,
      cell: ({ totalPNL, pnlPercentage }) => ({
        value: signedRupees(totalPNL),
        note: percent(pnlPercentage),
        tone: knownTone(totalPNL),
      }),
    },
    ...(hasExtremes ? EXTREMES : []),
    {
      label: 'Holding Time',
      metric: 'holding',
      cell: ({ holdingInMinutes }) => ({ value: holding(holdingInMinutes) }),
    },
    ...(trades.some(({ isTradeValid }) => isPresent(isTradeValid)) ? [VALIDATION] : []),
  ]
}
