import { expect, it, test } from 'vitest'
import type { MarketTradeReport } from '@/types/marketTradeReport'
import { liveChartsOf } from './charts'
import { liveFiguresOf } from './figures'
import { liveHeadline } from './metrics'

const report = (answer: object) => answer as MarketTradeReport

test.each([
  [{ total_profit: 500, total_loss: 0 }, 'P&L Ratio', '99.00', 'profit'],
  [{ total_profit: 300, total_loss: '-200' }, 'P&L Ratio', '1.50', 'profit'],
  [{ total_trades: 10, profit_trades: 4, loss_trades: 2, total_net_pnl: 600 }, 'Avg P&L', '+₹60', 'profit'],
  [{ total_net_pnl: 1234.5678 }, 'Net P&L', '+₹1,234.568', 'profit'],
  [{ profit_trades: 3, loss_trades: 2 }, 'Trades', '0', undefined],
])('%j makes the card "%s" read %s', (summary, label, value, tone) => {
  const card = liveHeadline(liveFiguresOf(report({ summary }))).find((metric) => metric.label === label)
  expect(card?.value).toEqual(value)
  expect(card?.tone).toEqual(tone)
})

it('shows the usual markets when the report lists none, and never "fusion", several markets together', () => {
  const labels = (marketOverview?: object[]) =>
    liveFiguresOf(report({ chartData: { marketOverview } })).markets.map(({ label }) => label)
  expect(labels()).toEqual(['Bank Nifty', 'Nifty', 'Sensex'])
  expect(labels([{ key: 'fusion', label: 'Fusion' }])).toEqual([])
})

it('averages over the days with trades, also when their numbers come as texts', () => {
  const dailyPnl = [
    { date: '2026-03-05', pnl: '100', trade_count: '3', investment: '500' },
    { date: '2026-03-06', pnl: 50, trade_count: 0 },
  ]
  const answer = report({ chartData: { pnlChartsIgnoresDateMode: { dailyPnl } } })
  const figures = liveFiguresOf(answer)
  expect(figures).toMatchObject({
    dailyAverages: [{ day: '05 Mar', average: 33.33 }],
    overallAverage: 50,
    totalInvested: 500,
    coveredDays: '2026-03-05 to 2026-03-06',
  })
  const summaries = liveChartsOf(answer, figures).map(({ id, summary }) => [id, summary?.length])
  expect(summaries.filter(([, length]) => length)).toEqual([
    ['daily', 3],
    ['avgpnl', 2],
  ])
})
