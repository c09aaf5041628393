import { formatMoney, magnitude, shortNumber, toNumber } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { SafeModeSpikes } from '@/types/fleet'
import type { TradeSummary } from '@/types/platform'
import type { DayReport } from '@/types/tradeReports'
import type { ChartProps } from '@/ui/chart/chart'
import { counted, numbers } from '../widgets/axes'
import { rowsOf } from '@/shared/answers/rows'

const GREY = '#6b7280'

/**
 * The result of a day. Where the service sends no `net`, `profit` takes its place, which leaves out the day's losses.
 */
const resultOf = ({ net, profit }: DayReport) => toNumber(net ?? profit)

export const trendChart = (days: readonly DayReport[]): ChartProps => ({
  kind: 'bar',
  categories: days.map(({ dateFormatted }) => dateFormatted),
  axes: [{ format: shortNumber }],
  legend: false,
  series: days.length
    ? [
        {
          name: 'P&L',
          data: days.map(resultOf),
          color: signTone,
          format: (amount) => formatMoney(amount, { decimals: [0, 3], minusPlace: 'after' }),
        },
      ]
    : [],
})

/** Draws how many closed trades ended with a profit, with a loss or without either. */
export function outcomeChart(summary: Partial<TradeSummary>): ChartProps {
  const outcomes = numbers([summary.profitTrades, summary.lossTrades, summary.breakevenTrades])
  return {
    kind: 'donut',
    categories: ['Profit', 'Loss', 'Breakeven'],
    palette: ['profit', 'loss', GREY],
    series: outcomes.some((count) => count > 0) ? [{ name: 'Trades', data: outcomes, format: magnitude.fine }] : [],
    valueLabels: 'share',
    middle: { label: 'Total Trades', value: magnitude.fine(summary.totalTrades) },
  }
}

export function spikeChart({ buckets, totals }: Partial<SafeModeSpikes>): ChartProps {
  const shown = toNumber(totals?.total) > 0 ? rowsOf(buckets) : []
  const spikes = { format: counted('spikes') }
  return {
    kind: 'bar',
    categories: shown.map(({ label }) => label),
    axes: [{ whole: true, format: (count) => String(Math.round(count)) }],
    legend: true,
    series: shown.length
      ? [
          { name: 'Positive', data: numbers(shown.map(({ positive }) => positive)), color: 'profit', ...spikes },
          { name: 'Negative', data: numbers(shown.map(({ negative }) => negative)), color: 'loss', ...spikes },
        ]
      : [],
  }
}
