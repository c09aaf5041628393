import { formatRate, magnitude, money, toNumber } from '@/shared/formats/formatters'
import { rateTone, signTone } from '@/shared/formats/tones'
import type { ChartProps } from '@/ui/chart/chart'
import type { ChartTab } from '../../widgets/ChartTabs.vue'
import { investedChart, splitChart, withSummaries } from '../../widgets/tradeCharts'
import type { Report } from '../../widgets/tradeReport'
import { VIOLET } from '../charts'
import { MARKET_COLORS } from '../markets'
import { shortDay, type LiveFigures } from './figures'
import { rowsOf } from '@/shared/answers/rows'

const AMOUNTS = [{ format: magnitude.shortToLakh }]

const MARKETS = [
  { field: 'nifty_pnl', name: 'Nifty', color: MARKET_COLORS.nifty },
  { field: 'bank_nifty_pnl', name: 'Bank Nifty', color: MARKET_COLORS.bank_nifty },
  { field: 'sensex_pnl', name: 'Sensex', color: MARKET_COLORS.sensex },
] as const

const columns = (barWidth: number): Pick<ChartProps, 'kind' | 'barWidth' | 'rotate' | 'axes'> => ({
  kind: 'bar',
  barWidth,
  rotate: 45,
  axes: AMOUNTS,
})

/** The charts of live trades, each with a line that sums it up. */
export function liveChartsOf(report: Report, figures: LiveFigures): ChartTab[] {
  const { pnlChartsIgnoresDateMode, cePeDistribution7d, dailyMarketPnl, investedAmount7d } = report?.chartData ?? {}
  const days = rowsOf(pnlChartsIgnoresDateMode?.dailyPnl)
  const sums = rowsOf(pnlChartsIgnoresDateMode?.cumulativePnl)
  const markets = rowsOf(dailyMarketPnl)
  const { dailyAverages, dailyWinRates, closingTotal, overallAverage, win_rate } = figures

  return withSummaries([
    {
      id: 'daily',
      label: 'Daily P&L',
      emptyText: 'No daily P&L data',
      summary: [`${figures.profitDays} profitable days`, '·', `${figures.lossDays} loss days`],
      chart: {
        ...columns(55),
        categories: days.map(({ date }) => shortDay(date)),
        series: [
          { name: 'Daily P&L', data: days.map(({ pnl }) => toNumber(pnl)), color: signTone, format: money.whole },
        ],
      },
    },
    {
      id: 'cumulative',
      label: 'Cumulative',
      emptyText: 'No cumulative data',
      summary: ['Total:', { text: money.signedFine(closingTotal), tone: signTone(closingTotal) }],
      chart: {
        kind: 'area',
        gradient: true,
        zoom: true,
        rotate: 45,
        axes: AMOUNTS,
        categories: sums.map(({ date }) => shortDay(date)),
        series: [
          {
            name: 'Cumulative P&L',
            data: sums.map(({ cumulative_pnl }) => toNumber(cumulative_pnl)),
            color: 'accent',
            width: 3,
            points: true,
            format: money.whole,
          },
        ],
      },
    },
    {
      id: 'avgpnl',
      label: 'Avg P&L',
      summary: ['Avg:', { text: money.signedFine(overallAverage), tone: signTone(overallAverage) }],
      chart: {
        ...columns(55),
        categories: dailyAverages.map(({ day }) => day),
        series: [
          {
            name: 'Avg P&L',
            data: dailyAverages.map(({ average }) => average),
            color: signTone,
            format: money.whole,
          },
        ],
      },
    },
    {
      id: 'winrate',
      label: 'Win Rate %',
      summary: ['Overall:', { text: formatRate(win_rate), tone: rateTone(win_rate) }],
      chart: {
        kind: 'line',
        rotate: 45,
        axes: [{ min: 0, max: 100, format: (value) => `${value}%` }],
        categories: dailyWinRates.map(({ day }) => day),
        series: [
          {
            name: 'Win Rate %',
            data: dailyWinRates.map(({ rate }) => rate),
            color: VIOLET,
            width: 3,
            points: true,
            format: formatRate,
          },
        ],
      },
    },
    {
      id: 'cepe',
      label: 'CE vs PE',
      emptyText: 'No CE/PE data',
      summary: [
        { text: `CE ${magnitude.fine(figures.ceTotal)}`, tone: 'accent' },
        '·',
        { text: `PE ${magnitude.fine(figures.peTotal)}`, tone: 'warn' },
      ],
      chart: splitChart(rowsOf(cePeDistribution7d)),
    },
    {
      id: 'indexshare',
      label: 'Index Share',
      emptyText: 'No market P&L data',
      summary: MARKETS.flatMap(({ name, color }, place) => [...(place ? ['·'] : []), { text: name, color }]),
      chart: {
        ...columns(55),
        legend: 'top',
        categories: markets.map(({ label }) => label),
        series: MARKETS.map(({ field, name, color }) => ({
          name,
          color,
          stack: 'markets',
          format: money.whole,
          data: markets.map((day) => toNumber(day[field])),
        })),
      },
    },
    {
      id: 'invested',
      label: 'Invested',
      emptyText: 'No investment data',
      chart: investedChart(rowsOf(investedAmount7d), 'Invested'),
    },
  ])
}
