import { formatRupee, toNumber } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { MarketDayBucket, ProfitabilityBucket } from '@/types/botReports'
import type { ChartDetail, ChartSeries } from '@/ui/chart/chart'

const BEST = '#10b981'

/** Finds the row with the greatest value, the first of equals. Rows without a value don't count. */
function greatest<Row>(rows: readonly Row[], valueOf: (row: Row) => unknown): Row | undefined {
  let best: { row: Row; value: number } | undefined
  for (const row of rows) {
    const value = toNumber(valueOf(row), NaN)
    if (!Number.isNaN(value) && (!best || value > best.value)) best = { row, value }
  }
  return best?.row
}

/** Colours the bars of a chart by their sign. The day with the best total stands out, unless it is a loss too. */
export function bestDayColor(rows: readonly ProfitabilityBucket[]) {
  const best = greatest(rows, ({ totalProfitAndLoss }) => totalProfitAndLoss)
  return (value: number, index: number) => (rows[index] === best && value >= 0 ? BEST : signTone(value))
}

/** Finds the days that hold the highest profit and the highest loss of a single day. */
export function extremeDays(rows: readonly ProfitabilityBucket[]) {
  const profit = greatest(rows, ({ maxProfit }) => maxProfit)
  const loss = greatest(rows, ({ maxLoss }) => -toNumber(maxLoss, NaN))
  return [
    profit && {
      name: 'Max Profit Day',
      text: `${profit.day}: ${formatRupee(profit.maxProfit)}`,
      tone: 'profit' as const,
      icon: 'trending_up',
    },
    loss && {
      name: 'Max Loss Day',
      text: `${loss.day}: ${formatRupee(loss.maxLoss)}`,
      tone: 'loss' as const,
      icon: 'trending_down',
    },
  ].filter((day) => day !== undefined)
}

export function dayDetails(day?: ProfitabilityBucket): ChartDetail[] {
  if (!day) return []
  const { totalProfitAndLoss, averageProfitAndLoss, count, profitableDays, lossDays, maxProfit, maxLoss } = day
  const details: ChartDetail[] = [
    { label: 'Total P&L:', value: formatRupee(totalProfitAndLoss) },
    { label: 'Average P&L:', value: formatRupee(averageProfitAndLoss) },
    { label: 'Total Days:', value: String(count) },
    { label: '✓ Profitable Days:', value: String(profitableDays), color: 'profit' },
    { label: '✗ Loss Days:', value: String(lossDays), color: 'loss' },
  ]
  if (maxProfit != null) details.push({ label: '📈 Max Profit:', value: formatRupee(maxProfit), color: 'profit' })
  if (maxLoss != null) details.push({ label: '📉 Max Loss:', value: formatRupee(maxLoss), color: 'loss' })
  return details
}

const MARKETS: Partial<Record<string, { label: string; color: string }>> = {
  nifty_50: { label: 'Nifty 50', color: '#58a6ff' },
  bank_nifty: { label: 'Bank Nifty', color: '#e3b341' },
  sensex: { label: 'Sensex', color: '#a371f7' },
  nifty_fin_service: { label: 'Nifty Fin', color: '#56d364' },
  nifty_mid_select: { label: 'Nifty Mid', color: '#f778ba' },
}

interface MarketSeries extends ChartSeries {
  color: string
  total: number
}

/** Makes one series for every market that any row holds. The chart stacks them, row by row. */
export function marketSeries(rows: readonly MarketDayBucket[]): MarketSeries[] {
  const keys = [...new Set(rows.flatMap(({ markets }) => Object.keys(markets ?? {})))]
  return keys.map((key) => {
    const data = rows.map(({ markets }) => toNumber(markets?.[key]))
    const { label, color } = MARKETS[key] ?? { label: key, color: '#8b949e' }
    return { name: label, color, data, stack: 'markets', total: data.reduce((sum, value) => sum + value, 0) }
  })
}
