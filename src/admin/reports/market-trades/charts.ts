import { investedChart, splitChart } from '@/admin/dashboards/widgets/tradeCharts'
import { daySums, type Report } from '@/admin/dashboards/widgets/tradeReport'
import type { Phrase } from '@/admin/dashboards/widgets/phrases'
import { magnitude, money, toNumber } from '@/shared/formats/formatters'
import { recordsOf } from '@/shared/answers/rows'
import { formatDay, TIME_FORMS } from '@/shared/formats/times'
import { signTone, wholeSignTone } from '@/shared/formats/tones'
import type { ChartProps, ChartSeries } from '@/ui/chart/chart'
import { count, rupees } from './figures'

export interface ReportChart {
  title: string
  caption: readonly Phrase[]
  chart: ChartProps
  emptyText: string
  /** In pixels, on wide, small and the smallest screens. */
  heights: readonly [number, number, number]
}

function alongDays(days: readonly { date: string }[], series: ChartSeries, download: string): ChartProps {
  return {
    categories: days.map(({ date }) => formatDay(date, TIME_FORMS.shortDay)),
    rotate: 45,
    axes: [{ format: (value) => `₹${magnitude.shortToLakh(value)}` }],
    series: [{ ...series, format: money.whole }],
    download,
  }
}

const TALL = [280, 230, 210] as const
const LOW = [240, 210, 190] as const

export function reportCharts(report: Report): ReportChart[] {
  const { pnlChartsIgnoresDateMode, cePeDistribution7d, investedAmount7d } = report?.chartData ?? {}
  const days = recordsOf(pnlChartsIgnoresDateMode?.dailyPnl)
  const sums = recordsOf(pnlChartsIgnoresDateMode?.cumulativePnl)
  const { profitDays, lossDays, closingTotal, ceTotal, peTotal, includesToday } = daySums(report)
  const today = includesToday ? ['· Today included (market open, trades today)'] : []
  const found = (list: readonly unknown[], phrases: Phrase[]) => (list.length ? phrases : [])

  return [
    {
      title: 'Daily P&L',
      caption: [
        'Ignores Today / Overall',
        ...found(days, [
          { text: `+${profitDays} days`, tone: 'profit' },
          { text: `-${lossDays} days`, tone: 'loss' },
        ]),
        ...today,
      ],
      emptyText: 'No daily P&L data for this filter set',
      heights: TALL,
      chart: {
        kind: 'bar',
        ...alongDays(
          days,
          { name: 'Daily P&L', data: days.map(({ pnl }) => toNumber(pnl)), color: signTone },
          'daily-pnl',
        ),
      },
    },
    {
      title: 'Cumulative P&L',
      caption: [
        'Ignores Today / Overall',
        ...found(sums, ['·', { text: `${rupees(closingTotal)} total`, tone: wholeSignTone(closingTotal) }]),
        ...today,
      ],
      emptyText: 'No cumulative P&L data for this filter set',
      heights: TALL,
      chart: {
        kind: 'line',
        zoom: true,
        ...alongDays(
          sums,
          {
            name: 'Cumulative P&L',
            data: sums.map(({ cumulative_pnl }) => toNumber(cumulative_pnl)),
            // A line from zero: the axis has no minus signs, so that losses alone would read as gains.
            kind: 'area',
            fill: 0,
            color: 'accent',
            points: true,
          },
          'cumulative-pnl',
        ),
      },
    },
    {
      title: 'CE / PE Distribution (7 Days)',
      caption: [`CE ${count(ceTotal)} / PE ${count(peTotal)}`],
      emptyText: 'No CE / PE data available',
      heights: LOW,
      chart: splitChart(recordsOf(cePeDistribution7d)),
    },
    {
      title: 'Invested Amount (7 Days)',
      caption: ['Daily invested amount trend'],
      emptyText: 'No invested amount data available',
      heights: LOW,
      chart: investedChart(recordsOf(investedAmount7d), 'Invested Amount'),
    },
  ]
}
