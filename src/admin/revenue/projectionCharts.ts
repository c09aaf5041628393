import { shortNumber } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { ProjectionMonth } from '@/types/projection'
import type { ChartLine, ChartProps } from '@/ui/chart/chart'
import type { ProjectionYear } from './projection'

export type ProjectionView = 'monthly' | 'yearly'

/** The figures of one month or year, from which all four charts are drawn. */
interface Point {
  label: string
  bots: number
  profit: number
  costs: number
  net: number
  poolRemaining: number
  poolDraw: number
  cumulativeProfit: number
}

const ofMonth = (month: ProjectionMonth): Point => ({
  label: `M${month.month}`,
  bots: month.bots,
  profit: month.monthly_profit,
  costs: month.total_cost,
  net: month.balance_after_costs,
  poolRemaining: month.pool_remaining,
  poolDraw: month.pool_draw,
  cumulativeProfit: month.cumulative_profit,
})

interface TitledChart {
  title: string
  chart: ChartProps
}

const ZERO: readonly ChartLine[] = [{ y: 0 }]

/** How many labels fit below a chart. */
function labelCount(isYearly: boolean, isPhone: boolean): number {
  if (isYearly) return 10
  return isPhone ? 6 : 12
}

export function projectionCharts(years: readonly ProjectionYear[], view: ProjectionView, isPhone: boolean) {
  const isYearly = view === 'yearly'
  const points: Point[] = isYearly
    ? years.map((year) => ({ ...year, label: `Y${year.year}` }))
    : years.flatMap(({ months }) => months.map(ofMonth))
  const valuesOf = (key: Exclude<keyof Point, 'label'>) => points.map((point) => point[key])

  const shared = {
    categories: points.map(({ label }) => label),
    xLabels: labelCount(isYearly, isPhone),
    rotate: isPhone && !isYearly ? 45 : 0,
    format: shortNumber,
    legend: isPhone ? true : ('top' as const),
  }
  const curve = { ...shared, kind: 'area' as const, gradient: true, legend: false }

  const charts: TitledChart[] = [
    {
      title: 'Bot Growth',
      chart: {
        ...curve,
        format: undefined,
        axes: [{ title: isPhone ? undefined : 'Bots', whole: true }],
        series: [{ name: 'Bots', data: valuesOf('bots'), smooth: true }],
      },
    },
    {
      title: `${isYearly ? 'Yearly' : 'Monthly'} P&L Breakdown`,
      chart: {
        ...shared,
        kind: 'bar',
        barWidth: isPhone ? 80 : 60,
        series: [
          { name: 'Profit', data: valuesOf('profit'), color: 'profit' },
          { name: 'Costs', data: valuesOf('costs'), color: 'loss' },
          { name: 'Net', data: valuesOf('net'), color: 'info' },
        ],
      },
    },
    {
      title: 'Cumulative Profit',
      chart: {
        ...curve,
        lines: ZERO,
        series: [
          {
            name: 'Cumulative Profit',
            data: valuesOf('cumulativeProfit'),
            smooth: true,
            color: signTone(points.at(-1)?.cumulativeProfit),
          },
        ],
      },
    },
    {
      title: 'Pool Utilization',
      chart: {
        ...shared,
        series: [
          { name: 'Pool Remaining', data: valuesOf('poolRemaining'), step: true, color: 'info' },
          { name: 'Monthly Draw', data: valuesOf('poolDraw'), step: true, dashed: true, color: 'warn' },
        ],
      },
    },
  ]
  return charts
}
