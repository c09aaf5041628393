import { compactSteps, formatMoney, formatNumber, magnitude, toNumber } from '@/shared/formats/formatters'
import { formatDay } from '@/shared/formats/times'
import type { UserGrowthSeries } from '@/types/platform'
import type { PlanPurchaseSeries } from '@/types/revenue'
import type { DayReport, RunningPnlPoint, TypeSplit } from '@/types/tradeReports'
import type { ChartProps, ChartSeries } from '@/ui/chart/chart'
import { counted, COUNTS, numbers } from '../widgets/axes'
import type { Slice } from '../widgets/slices'
import { rowsOf } from '@/shared/answers/rows'

const THOUSANDS = compactSteps({ k: 0 })
const LAKHS = compactSteps({ L: 1, k: 0 })
const rupees = (amount: unknown) => `₹${magnitude.fine(amount)}`

/** An area chart of one series. A series without values is left out, so that the chart says that it is empty. */
const area = (labels: readonly string[] | undefined, series: ChartSeries): ChartProps => ({
  kind: 'area',
  categories: rowsOf(labels),
  legend: false,
  series: series.data.length ? [series] : [],
})

export const growthChart = ({ labels, counts }: Partial<UserGrowthSeries>): ChartProps => ({
  ...area(labels, {
    name: 'New Users',
    data: numbers(counts),
    smooth: true,
    color: '#60a5fa',
    format: counted('users'),
  }),
  axes: [COUNTS],
})

export const PURCHASE_METRICS = [
  { value: 'counts', label: 'Purchases' },
  { value: 'revenues', label: 'Revenue' },
] as const
export type PurchaseMetric = (typeof PURCHASE_METRICS)[number]['value']

export function purchaseChart(purchases: Partial<PlanPurchaseSeries>, metric: PurchaseMetric): ChartProps {
  const isRevenue = metric === 'revenues'
  return {
    ...area(
      rowsOf(purchases.labels).map((day) => formatDay(day)),
      {
        name: isRevenue ? 'Revenue' : 'Purchases',
        data: numbers(purchases[metric]),
        smooth: true,
        color: '#8b5cf6',
        format: isRevenue ? rupees : counted('purchases'),
      },
    ),
    axes: [
      isRevenue
        ? { min: 0, format: (amount) => formatMoney(amount, { steps: THOUSANDS, decimals: 0 }) }
        : { min: 0, whole: true, format: magnitude.whole },
    ],
  }
}

export function purchaseLine(purchases: Partial<PlanPurchaseSeries>, metric: PurchaseMetric) {
  const days = rowsOf(purchases.labels).length
  const average = numbers(purchases[metric]).reduce((sum, value) => sum + value, 0) / Math.max(days, 1)
  const averageText = metric === 'revenues' ? `₹${magnitude.whole(average)}` : average.toFixed(1)
  return [
    { label: 'Total Purchases', value: magnitude.fine(purchases.total_purchases) },
    { label: 'Total Revenue', value: rupees(purchases.total_revenue), tone: 'profit' as const },
    { label: 'Avg/day', value: days ? averageText : '0' },
  ]
}

export const DAY_FILTERS = [
  { value: 'all', label: 'All' },
  { value: 'weekdays', label: 'Weekdays' },
  { value: 'thisweek', label: '7D' },
] as const
export type DayFilter = (typeof DAY_FILTERS)[number]['value']

const MONDAY = 1
const FRIDAY = 5

/** The days that a filter lets through. "7D" is today and the seven days before it, in local time. */
export function filteredDays(days: readonly DayReport[], filter: DayFilter, now: Date): readonly DayReport[] {
  if (filter === 'all') return days
  const dayOf = ({ date }: DayReport) => new Date(`${date}T00:00`)
  const isWeekday = (day: DayReport) => dayOf(day).getDay() >= MONDAY && dayOf(day).getDay() <= FRIDAY
  if (filter === 'weekdays') return days.filter(isWeekday)
  const dateIn = (inDays: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() + inDays)
  return days.filter((day) => dayOf(day) >= dateIn(-7) && dayOf(day) < dateIn(1))
}

export const dailyChart = (days: readonly DayReport[]): ChartProps => ({
  kind: 'bar',
  categories: days.map(({ dayName }) => dayName),
  heads: days.map(({ dateFormatted }) => dateFormatted),
  axes: [{ format: (amount) => formatNumber(amount, { steps: THOUSANDS, decimals: 0, sign: 'never' }) }],
  series: days.length
    ? [
        { name: 'Profit', data: numbers(days.map(({ profit }) => profit)), color: 'profit', format: rupees },
        { name: 'Loss', data: numbers(days.map(({ loss }) => loss)), color: 'loss', format: rupees },
      ]
    : [],
})

/** The line has one colour above and below zero, so the amounts keep their minus sign. */
export const cumulativeChart = (points: readonly RunningPnlPoint[]): ChartProps => ({
  ...area(
    points.map(({ dayName }) => dayName),
    {
      name: 'Cumulative P&L',
      data: numbers(points.map(({ cumulativePnl }) => cumulativePnl)),
      color: 'profit',
      format: (amount) => formatMoney(amount, { decimals: [0, 3], minus: '−' }),
    },
  ),
  axes: [{ format: (amount) => formatMoney(amount, { steps: LAKHS, decimals: 0, minus: '−' }) }],
})

export const typeSlices = ({ ceData, peData }: Partial<TypeSplit>): Slice[] =>
  ceData || peData
    ? [
        { label: 'CE', count: toNumber(ceData?.totalTrades), color: '#22c55e' },
        { label: 'PE', count: toNumber(peData?.totalTrades), color: '#ef4444' },
      ]
    : []
