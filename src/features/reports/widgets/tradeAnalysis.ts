import { formatNumber, formatRupee, toNumber } from '@/shared/formats/formatters'
import type { ChartProps } from '@/ui/chart/chart'
import { rowsLike, type ReportAnswer } from './reportAnswer'
import type { ReportCard } from './reportCard'

export const readTradeAnalysis = ({ summary, chartData }: ReportAnswer) => {
  const countOf = (value: unknown) => Math.trunc(toNumber(value))
  return {
    counts: {
      total: countOf(summary.total_trades),
      ce: countOf(summary.ce_trades),
      pe: countOf(summary.pe_trades),
      buy: countOf(summary.buy_trades),
      sell: countOf(summary.sell_trades),
    },
    types: rowsLike({ name: '', value: 0 }, chartData.cePeDistribution),
    sides: rowsLike({ name: '', pnl: 0 }, chartData.buySellPnl),
    results: rowsLike({ range: '', count: 0 }, chartData.pnlDistribution),
  }
}

export type TradeAnalysis = ReturnType<typeof readTradeAnalysis>

export function figuresOf({ counts }: TradeAnalysis) {
  if (counts.total <= 0) return []
  return [
    { label: 'Total:', value: formatNumber(counts.total) },
    { label: 'CE:', value: formatNumber(counts.ce) },
    { label: 'PE:', value: formatNumber(counts.pe) },
    { label: 'Buy:', value: formatNumber(counts.buy) },
    { label: 'Sell:', value: formatNumber(counts.sell) },
  ]
}

export const cardsOf = ({ counts }: TradeAnalysis): ReportCard[] => [
  {
    label: 'Total trades',
    badge: 'CE + PE',
    value: formatNumber(counts.total),
    edge: 'accent',
    notes: [{ text: 'Same scope as the charts (bot filter and Today / Overall)' }],
  },
  { label: 'CE legs', value: formatNumber(counts.ce), edge: 'accent' },
  { label: 'PE legs', value: formatNumber(counts.pe), edge: 'loss' },
  { label: 'Buy', value: formatNumber(counts.buy) },
  { label: 'Sell', value: formatNumber(counts.sell) },
]

export const typesPie = ({ types }: TradeAnalysis): ChartProps => ({
  kind: 'pie',
  categories: types.map(({ name }) => name),
  series: [{ name: 'Trades', data: types.map(({ value }) => value) }],
  palette: ['accent', 'loss'],
  valueLabels: 'share',
})

export const sidesBars = ({ sides }: TradeAnalysis): ChartProps => ({
  kind: 'bar',
  categories: sides.map(({ name }) => name),
  series: [{ name: 'P&L', data: sides.map(({ pnl }) => pnl), color: (_, index) => (index ? 'loss' : 'accent') }],
  axes: [{ title: 'P&L (₹)' }],
  format: formatRupee,
  valueLabels: true,
  barWidth: 52,
  legend: false,
  download: 'buy-sell-pnl',
})

export const resultsBars = ({ results }: TradeAnalysis): ChartProps => ({
  kind: 'bar',
  categories: results.map(({ range }) => range),
  series: [{ name: 'Trades', data: results.map(({ count }) => count), color: 'neutral' }],
  axes: [{ title: 'Trade count', whole: true }],
  rotateCrowded: 35,
  barWidth: 70,
  download: 'pnl-distribution',
})

const SHARE = { name: '', value: 0 }

/** Reads the analysis for staff, with the counts as they came: a missing one stays blank. */
export function readStaffAnalysis({ summary, chartData }: ReportAnswer) {
  const isTold = Object.keys(summary).length > 0
  const missing = isTold ? '' : 0
  const total = String(summary.total_trades ?? missing)
  const ce = String(summary.ce_trades ?? missing)
  const pe = String(summary.pe_trades ?? missing)
  const buy = String(summary.buy_trades ?? missing)
  const sell = String(summary.sell_trades ?? missing)
  return {
    caption: `Total: ${total} trades • CE: ${ce} • PE: ${pe} • Buy: ${buy} • Sell: ${sell}`,
    types: rowsLike(SHARE, chartData.derivativeType),
    sides: rowsLike(SHARE, chartData.tradeType),
    results: rowsLike(SHARE, chartData.pnlDistribution),
  }
}

export const shareDonut = (shares: (typeof SHARE)[], palette: ChartProps['palette']): ChartProps => ({
  kind: 'donut',
  categories: shares.map(({ name }) => name),
  series: [{ name: 'Trades', data: shares.map(({ value }) => value) }],
  palette,
  valueLabels: 'share',
})
