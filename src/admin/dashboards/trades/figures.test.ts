import { expect, it, test } from 'vitest'
import type { MarketTradeReport, DayPnl } from '@/types/marketTradeReport'
import { chartsOf } from './charts'
import { figuresOf } from './figures'
import { headlineOf, summaryOf } from './headline'
import { liveChartsOf } from './live/charts'
import { liveFiguresOf } from './live/figures'
import { liveHeadline } from './live/metrics'
import { missedProfitParts } from './missedProfit'
import { logCoverage, qualitySignals, stageLook } from './quality'
import { totalsOf } from './totals'

/** Makes a report as the service sends it: any member may be missing, and numbers may be texts. */
const report = (answer: object) => answer as MarketTradeReport
const inDays = (...days: Partial<DayPnl>[]) =>
  report({ chartData: { pnlChartsIgnoresDateMode: { dailyPnl: days.map((day) => ({ trade_count: 1, ...day })) } } })
const equity = (...sums: unknown[]) =>
  report({
    chartData: { pnlChartsIgnoresDateMode: { cumulativePnl: sums.map((cumulative_pnl) => ({ cumulative_pnl })) } },
  })

test.each<[string, object, object]>([
  [
    'adds up wins and losses where the report has no total',
    { summary: {}, chartData: { timelineSummary: { profit_trades: 3, loss_trades: 2 } } },
    { total_trades: 5, open_trades: 0 },
  ],
  [
    "takes the timeline's total before the summary's, even a zero",
    { summary: { total_trades: 12 }, chartData: { timelineSummary: { total_trades: 0 } } },
    { total_trades: 0 },
  ],
  [
    'reads former names, numbers sent as texts and a negative loss, also without chart data',
    { summary: { profitable_trades: '4', losing_trades: 1, total_trades: 7, total_loss: '-4500' } },
    { profit_trades: 4, loss_trades: 1, open_trades: 2, total_loss: 4500 },
  ],
])('%s', (_, answer, totals) => expect(totalsOf(report(answer))).toMatchObject(totals))

it('has totals of zero without a report', () => {
  expect(new Set(Object.values(totalsOf(null)))).toEqual(new Set([0]))
})

const card = (summary: object, label: string) =>
  headlineOf(figuresOf(report({ summary }))).find((metric) => metric.label === label)

test.each([
  [{ total_profit: 1200, total_loss: 0 }, 'Profit Factor', '∞', 'profit'],
  [{}, 'Profit Factor', '0.00', 'loss'],
  [{ best_trade_pnl: -300 }, 'Best Trade', '−₹300', 'loss'],
  [{ total_net_pnl: -234.6 }, 'Net P&L', '−₹235', 'loss'],
  [{ win_rate: 50 }, 'Win Rate', '50.0%', 'profit'],
  [{ total_net_pnl: 900, profit_trades: 2, loss_trades: 1, total_trades: 9 }, 'Avg P&L / Trade', '+₹300', 'profit'],
])('%j makes the card "%s" read %s', (summary, label, value, tone) => {
  expect(card(summary, label)).toMatchObject({ value, tone })
})

it('shows a best trade that lost as a loss, and no loss where the P&L never fell', () => {
  const live = liveHeadline(liveFiguresOf(report({ summary: { best_trade_pnl: -33 } })))
  expect(live.find(({ label }) => label === 'Best Trade')).toMatchObject({ value: '−₹33', tone: 'loss' })
  const fallOf = (...sums: number[]) =>
    summaryOf(figuresOf(equity(...sums))).find(({ label }) => label === 'Max Drawdown')
  expect([fallOf(300, 250), fallOf(300)]).toMatchObject([
    { value: '−₹50', tone: 'loss' },
    { value: '₹0', tone: 'neutral' },
  ])
})

test.each([
  [[100, 300, 50, 250, -20], 320],
  [[-100, '-300'], 200],
  [[], 0],
])('the sums %j fell by %d at most', (sums, deepest) => {
  expect(figuresOf(equity(...sums)).maxDrawdown).toBe(deepest)
})

it('neither extends nor ends a streak on a day without trades or result', () => {
  const pnl = [100, 0, 50, 0, 70, -20, 30].map((pnl, place) => ({ pnl, trade_count: place === 3 ? 0 : 2 }))
  expect(figuresOf(inDays(...pnl))).toMatchObject({ winStreak: 3, lossStreak: 1, bestDay: 100, worstDay: -20 })
  expect(figuresOf(null)).toMatchObject({ winStreak: 0, bestDay: 0, worstDay: 0, averagePerDay: 0 })
})

it('lists "fusion", several markets together, only when it has trades', () => {
  const keys = (total_trades: number) =>
    figuresOf(
      report({ chartData: { marketOverview: [{ key: 'nifty' }, { key: 'fusion', total_trades, profit_trades: 1 }] } }),
    ).markets.map(({ key, open_trades }) => [key, open_trades])
  expect(keys(0)).toEqual([['nifty', 0]])
  expect(keys(3)).toEqual([
    ['nifty', 0],
    ['fusion', 2],
  ])
})

it('draws only days with trades, or all days when none has any', () => {
  const chart = (chartData: object, id: string) => {
    const answer = report({ chartData })
    return chartsOf(answer, figuresOf(answer)).find((tab) => tab.id === id)?.chart
  }
  const split = (date: string, ce_trades: number) => ({ date, ce_trades, pe_trades: 0 })
  const two = [split('2026-03-05', 0), split('2026-03-06', 2)]
  expect(chart({ cePeDistribution7d: two }, 'cepe')?.categories).toEqual(['06 Mar'])
  expect(chart({ cePeDistribution7d: [split('2026-03-05', 0), split('soon', 0)] }, 'cepe')?.categories).toEqual([
    '05 Mar',
    'soon',
  ])
  const share = { trades: 1, profit: '500', loss: 200 }
  expect(chart({ dailyMarketShare: [{ date: '2026-03-05', nifty: share }] }, 'markets')?.series).toMatchObject([
    { name: 'Nifty', data: [300] },
    { name: 'Bank Nifty', data: [0] },
    { name: 'Sensex', data: [0] },
  ])
})

it('shows the share of each quality signal, and how many crossed targets the logs hold', () => {
  const none = qualitySignals(totalsOf(null))
  expect(none.map(({ value }) => value)).toEqual(Array(7).fill('0 (0.0%)'))
  const signals = qualitySignals(
    totalsOf(report({ summary: { total_trades: 8, target_profit_crossed: 2, profit_crossed_log_miss_rate: 130 } })),
  )
  expect(signals[0]).toMatchObject({ value: '2 (25.0%)', share: 25 })
  expect(signals[4]?.value).toBe('0 (130.0%)')

  const bands = report({ chartData: { tradeQuality: { target_half: { crossed: 3, not_flagged: 5 } } } })
  expect(logCoverage(bands).map(({ logged, missing }) => [logged, missing])).toEqual([
    [0, 0],
    [0, 5],
    [0, 0],
  ])
  expect(logCoverage(null)).toEqual([])
  expect(['Target  Profit', 'Half Target', 'Quarter target', undefined].map(stageLook)).toEqual([
    'profit',
    'accent',
    'violet',
    'neutral',
  ])
})

it('draws bars in relation to the longest, and calls a bot without a name by its id', () => {
  const values = [40, 1, 0].map((value, place) => ({ bot_id: 17 + place, value }))
  const [bots, derivatives] = missedProfitParts(report({ chartData: { botBreakdown: values } }))
  expect(bots?.rows.map(({ share }) => share)).toEqual([100, 2.5, 2])
  expect(bots?.rows[0]?.label).toBe('Bot #17')
  expect(derivatives?.rows).toEqual([])
})

it('reads an object in place of a list as an empty list, and shows the rest', () => {
  const list = { 1: { date: '2026-03-12', total_trades: 3 } }
  const lists = ['marketOverview', 'sevenDayTimeline', 'cePeDistribution7d', 'investedAmount7d', 'includedTrades']
  const parts = ['dailyMarketShare', 'dailyMarketPnl', 'neverComeInProfitTrades', 'botBreakdown', 'derivativeBreakdown']
  const chartData = {
    ...Object.fromEntries(
      [...lists, ...parts, 'marketTypeContribution', 'barRatioDistribution'].map((name) => [name, list]),
    ),
    pnlChartsIgnoresDateMode: { dailyPnl: list, cumulativePnl: list },
  }
  const broken = report({ summary: { total_trades: 7 }, chartData, recent_trades: list })
  const figures = figuresOf(broken)
  expect(figures).toMatchObject({ total_trades: 7, activeDays: 0 })
  expect(chartsOf(broken, figures).length).toBe(chartsOf(null, figuresOf(null)).length)
  expect(liveChartsOf(broken, liveFiguresOf(broken)).length).toBeGreaterThan(0)
  expect(missedProfitParts(broken).flatMap(({ rows }) => rows)).toEqual([])
})
