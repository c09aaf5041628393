import { expect, it, test } from 'vitest'
import type { MarketTradeReport, MarketOverviewRow, ReportedTrade } from '@/types/marketTradeReport'
import { chartsOf } from './charts'
import { marketRows, periodLabel, pnlRatioOf, totalsOf, tradeActivity, tradeStamp } from './figures'

const market = (key: string, total_pnl: number) => ({ key, label: key.toUpperCase(), total_pnl }) as MarketOverviewRow
const trades = (...results: number[]): MarketTradeReport => ({
  chartData: { tradeList7d: results.map((pnl, trade_id) => ({ trade_id, pnl }) as ReportedTrade) },
})

it('takes a total from the summary only where the timeline has none, and reads texts as numbers', () => {
  const answer: unknown = {
    summary: { total_trades: 12, total_profit: 90, win_rate: 40 },
    chartData: { timelineSummary: { total_trades: 0, total_profit: null, win_rate: '55.5' } },
  }
  expect(totalsOf(answer as MarketTradeReport)).toMatchObject({ total_trades: 0, total_profit: 90, win_rate: 55.5 })
  expect(totalsOf(null)).toMatchObject({ total_trades: 0, total_net_pnl: 0 })
})

test.each([
  [300, -200, 1.5],
  [300, 0, 99],
  [0, 0, 0],
])('gains of %d over losses of %d are %d', (total_profit, total_loss, ratio) => {
  expect(pnlRatioOf({ ...totalsOf(null), total_profit, total_loss })).toBe(ratio)
})

it('sets the markets of today beside those of all days', () => {
  const today = { chartData: { marketOverview: [market('sensex', 5), market('fusion', 7)] } }
  const overall = { chartData: { marketOverview: [market('nifty', 3), market('sensex', 9)] } }
  expect(marketRows(today, overall).map(({ label, sides }) => [label, ...sides.map((side) => side.total_pnl)])).toEqual(
    [
      ['SENSEX', 5, 9],
      ['NIFTY', 0, 3],
    ],
  )
  expect(marketRows(null, null).map(({ label }) => label)).toEqual(['Bank Nifty', 'Nifty', 'Sensex'])
})

it('shows the trades of today, or the five latest ones when today has none', () => {
  const shown = (today: MarketTradeReport | null, overall: MarketTradeReport | null) => {
    const { isToday, profits, losses } = tradeActivity(today, overall)
    return [isToday, profits.length, losses.length]
  }
  expect(shown(trades(1, 1, 1, 1, 1, 1, 0, -1), trades(-1))).toEqual([true, 5, 1])
  expect(shown(trades(), trades(1, -1, 0, 1, 1, 1, -1))).toEqual([false, 3, 1])
})

test.each([
  ['9:45:00 am, 5/3/2026', '9:45:00 am', '5/3/2026'],
  ['yesterday', 'yesterday', 'yesterday'],
  ['', '—', '—'],
])('a trade of "%s" shows its time today and its date later', (created_at, today, later) => {
  expect([tradeStamp({ created_at }, true), tradeStamp({ created_at }, false)]).toEqual([today, later])
})

it('writes the period from the first day to the last', () => {
  expect(periodLabel([{ date: '2026-01-05' }, { date: 'soon' }])).toBe('05 Jan 2026 – soon')
  expect([periodLabel([]), periodLabel([{ date: '' }])]).toEqual(['No trading data', 'No trading data'])
})

it('leaves days without trades or capital out of their charts', () => {
  const charts = chartsOf({
    chartData: {
      cePeDistribution7d: [
        { label: 'Mon', ce_trades: 0, pe_trades: 0 },
        { label: 'Tue', ce_trades: 2, pe_trades: 1 },
      ],
      investedAmount7d: [
        { label: 'Mon', value: 0 },
        { label: 'Tue', value: 5000 },
      ],
      pnlChartsIgnoresDateMode: { dailyPnl: [{ date: '2026-01-05', pnl: -1500 }], cumulativePnl: null },
    },
  })
  expect(charts.cePe.categories).toEqual(['Tue'])
  expect(charts.capital.categories).toEqual(['Tue'])
  expect(charts).toMatchObject({ ceTotal: 2, peTotal: 1, investedDays: 1, profitDays: 0, lossDays: 1, closingTotal: 0 })
})
