import { formatRate, magnitude, money, toNumber } from '@/shared/formats/formatters'
import { formatDay, TIME_FORMS } from '@/shared/formats/times'
import { rateTone, signTone, wholeSignTone } from '@/shared/formats/tones'
import type { DailyTimelineRow, DayMarketShare, DayPnl, DaySplit } from '@/types/marketTradeReport'
import type { CumulativePnlRow } from '@/types/report'
import type { ChartProps, ChartSeries } from '@/ui/chart/chart'
import type { ChartTab } from '../widgets/ChartTabs.vue'
import { fall } from '../widgets/phrases'
import { inTrades, withSummaries } from '../widgets/tradeCharts'
import type { Report } from '../widgets/tradeReport'
import { tradedDays, type TradeFigures } from './figures'
import { MARKET_COLORS, OTHER_MARKET_COLOR } from './markets'
import { rowsOf } from '@/shared/answers/rows'

export const VIOLET = '#8b5cf6'
const INDIGO = '#6366f1'

const AMOUNTS = { format: magnitude.short }

function alongDays(days: readonly { date: string }[], series: ChartSeries[]): ChartProps {
  const count = days.length
  return {
    kind: 'bar',
    categories: days.map(({ date }) => formatDay(date, TIME_FORMS.shortDay)),
    rotate: count > 20 ? 45 : 0,
    barWidth: count <= 3 ? 30 : count <= 10 ? 45 : 60,
    axes: [AMOUNTS],
    legend: series.length > 1 && 'top',
    series: series.map((one) => ({ format: money.wholeAfter, ...one })),
  }
}

const MARKET_SERIES = [
  { key: 'nifty', name: 'Nifty' },
  { key: 'bank_nifty', name: 'Bank Nifty' },
  { key: 'sensex', name: 'Sensex' },
  { key: 'fusion', name: 'Fusion' },
] as const

function marketChart(shares: readonly DayMarketShare[]): ChartProps {
  const tradesOf = (day: DayMarketShare, key: (typeof MARKET_SERIES)[number]['key']) => toNumber(day[key]?.trades)
  const days = tradedDays(shares, (day) => MARKET_SERIES.some(({ key }) => tradesOf(day, key) > 0))
  const shown = MARKET_SERIES.filter(({ key }) => key !== 'fusion' || days.some((day) => tradesOf(day, key) > 0))
  return alongDays(
    days,
    shown.map(({ key, name }) => ({
      name,
      data: days.map((day) => toNumber(day[key]?.profit) - toNumber(day[key]?.loss)),
      color: MARKET_COLORS[key],
      stack: 'markets',
    })),
  )
}

const averageOf = ({ pnl, trade_count }: DayPnl) =>
  toNumber(trade_count) ? Math.round((toNumber(pnl) / toNumber(trade_count)) * 100) / 100 : 0

const signed = (amount: number) => ({ text: money.signedWhole(amount), tone: wholeSignTone(amount) })

function dailyTab(days: readonly DayPnl[], equity: readonly CumulativePnlRow[], figures: TradeFigures): ChartTab {
  const { profitDays, lossDays, closingTotal } = figures
  return {
    id: 'daily',
    label: 'Daily P&L',
    emptyText: 'No daily P&L data',
    summary: [`${profitDays} profitable days`, '·', `${lossDays} loss days`, '·', 'Total', signed(closingTotal)],
    chart: {
      ...alongDays(days, [
        { name: 'Daily P&L', data: days.map(({ pnl }) => toNumber(pnl)), color: signTone },
        {
          name: 'Cumulative P&L',
          kind: 'line',
          data: days.map((_, place) => toNumber(equity[place]?.cumulative_pnl)),
          color: VIOLET,
          width: 2,
          axis: 1,
        },
      ]),
      axes: [AMOUNTS, AMOUNTS],
    },
  }
}

const equityTab = (equity: readonly CumulativePnlRow[], { closingTotal, maxDrawdown }: TradeFigures): ChartTab => ({
  id: 'cumulative',
  label: 'Equity curve',
  emptyText: 'No cumulative data',
  summary: ['Closing equity', signed(closingTotal), '·', `Max drawdown ${fall(maxDrawdown).value}`],
  chart: alongDays(equity, [
    {
      name: 'Cumulative P&L',
      kind: 'area',
      data: equity.map(({ cumulative_pnl }) => toNumber(cumulative_pnl)),
      color: 'accent',
      width: 2,
    },
  ]),
})

const averageTab = (days: readonly DayPnl[], { averagePerTrade }: TradeFigures): ChartTab => ({
  id: 'avg',
  label: 'Avg P&L',
  summary: ['Avg', { ...signed(averagePerTrade), text: `${money.signedWhole(averagePerTrade)} per closed trade` }],
  chart: alongDays(days, [
    { name: 'Avg P&L per trade', data: days.map(averageOf), color: (average) => (average < 0 ? 'loss' : 'accent') },
  ]),
})

const winRateTab = (days: readonly DayPnl[], { win_rate }: TradeFigures): ChartTab => ({
  id: 'winrate',
  label: 'Win rate',
  emptyText: 'No win rate data',
  summary: ['Overall', { text: formatRate(win_rate), tone: rateTone(win_rate) }],
  chart: {
    ...alongDays(days, [
      {
        name: 'Win rate',
        kind: 'line',
        data: days.map((day) => toNumber(day.win_rate)),
        color: VIOLET,
        format: formatRate,
      },
    ]),
    axes: [{ min: 0, max: 100, parts: 4, format: (value) => `${Math.round(value)}%` }],
    lines: [{ y: 50, label: '50%', dashed: true }],
  },
})

/** Compares how many calls (CE) and how many puts (PE) were traded each day. */
function callsAndPutsTab(splits: readonly DaySplit[], { ceTotal, peTotal, ceShare }: TradeFigures): ChartTab {
  const days = tradedDays(splits, ({ ce_trades, pe_trades }) => toNumber(ce_trades) + toNumber(pe_trades) > 0)
  return {
    id: 'cepe',
    label: 'CE vs PE',
    emptyText: 'No CE/PE data',
    summary: [
      { text: `CE ${magnitude.whole(ceTotal)}`, tone: 'accent' },
      '·',
      { text: `PE ${magnitude.whole(peTotal)}`, tone: 'warn' },
      '·',
      `Call/Put focus ${formatRate(ceShare)} CE`,
    ],
    chart: {
      ...alongDays(
        days.map(({ date = '' }) => ({ date })),
        [
          { name: 'CE', data: days.map(({ ce_trades }) => toNumber(ce_trades)), color: 'accent', ...inTrades },
          { name: 'PE', data: days.map(({ pe_trades }) => toNumber(pe_trades)), color: 'warn', ...inTrades },
        ],
      ),
      axes: [{ whole: true, format: magnitude.whole }],
    },
  }
}

const marketsTab = (shares: readonly DayMarketShare[], { markets }: TradeFigures): ChartTab => ({
  id: 'markets',
  label: 'Market P&L',
  emptyText: 'No market P&L data',
  summary: markets.flatMap(({ key, label, total_pnl }, place) => [
    ...(place ? ['·'] : []),
    { text: `${label} ${money.signedWhole(total_pnl)}`, color: MARKET_COLORS[key] ?? OTHER_MARKET_COLOR },
  ]),
  chart: marketChart(shares),
})

function investedTab(timeline: readonly DailyTimelineRow[], { invested, investedPerDay }: TradeFigures): ChartTab {
  const days = tradedDays(timeline, ({ total_trades }) => toNumber(total_trades) > 0)
  return {
    id: 'invested',
    label: 'Invested',
    emptyText: 'No investment data',
    summary: [`Total deployed ₹${magnitude.whole(invested)}`, '·', `Avg per day ₹${magnitude.whole(investedPerDay)}`],
    chart: alongDays(days, [
      { name: 'Invested', data: days.map(({ total_invested }) => toNumber(total_invested)), color: INDIGO },
    ]),
  }
}

/** The charts of the trade dashboard, each with a line that sums it up. */
export function chartsOf(report: Report, figures: TradeFigures): ChartTab[] {
  const { pnlChartsIgnoresDateMode, cePeDistribution7d, dailyMarketShare, sevenDayTimeline } = report?.chartData ?? {}
  const days = rowsOf(pnlChartsIgnoresDateMode?.dailyPnl)
  const equity = rowsOf(pnlChartsIgnoresDateMode?.cumulativePnl)

  return withSummaries([
    dailyTab(days, equity, figures),
    equityTab(equity, figures),
    averageTab(days, figures),
    winRateTab(days, figures),
    callsAndPutsTab(rowsOf(cePeDistribution7d), figures),
    marketsTab(rowsOf(dailyMarketShare), figures),
    investedTab(rowsOf(sevenDayTimeline), figures),
  ])
}
