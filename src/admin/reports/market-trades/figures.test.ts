import { describe, expect, it } from 'vitest'
import type { IncludedTrade, MarketTradeReport, ReportedTrade } from '@/types/marketTradeReport'
import { isFromZero } from '@/ui/chart/axisRanges'
import { sortedRows } from '@/ui/columns'
import { bandsOf } from './bands'
import { reportCharts } from './charts'
import { includedColumns, marketShort, resultOf, sideTone } from './columns'
import { coverageText, filterText, marketMetrics, summaryOf } from './figures'
import { tradesLeft, tradesText } from './tradesList'

/** Takes an answer for a report, as the service sends it: fields may be missing, and numbers may be texts. */
const report = (answer: object) => answer as MarketTradeReport

it('prefers a total of the timeline, even 0, to that of the summary, and reads counts by their former names', () => {
  const metrics = summaryOf(
    report({
      summary: { total_trades: 12, profitable_trades: '7', losing_trades: 5, never_come_in_profit_rate: '8.46' },
      chartData: {
        timelineSummary: { total_trades: 0, win_rate: null, total_net_pnl: '-1234.6' },
        tradeQuality: { target_profit: { crossed: '3', not_flagged: 1 }, target_quarter: { crossed: 4 } },
      },
    }),
  )
  expect(metrics.map(({ value }) => value)).toEqual(['0.0%', '-₹1,235', '0', '0', '0'])
  expect(JSON.stringify(metrics[2]?.lines)).toMatch(/Profit 7.*Loss 5.*Crossed 7.*Flag Miss 1/)
  expect(metrics[3]?.lines).toEqual([['8.5% of total trades']])
})

it('shows the usual markets and empty bands when the report has none', () => {
  expect(marketMetrics(null).map(({ label, value }) => `${label} ${value}`)).toEqual([
    'Bank Nifty ₹0',
    'Nifty ₹0',
    'Sensex ₹0',
  ])
  expect(bandsOf(null).map(({ crossed, missRate }) => [crossed, missRate])).toEqual(Array(3).fill([0, 0]))
})

describe('texts', () => {
  const days = (...dates: string[]) => ({ sevenDayTimeline: dates.map((date) => ({ date })) })
  const now = new Date('2026-03-09T20:00:00Z')

  it.each([
    [{}, 'Report generated for available trading data', 'Mode: Today • All Users • Bank Swing'],
    [
      days('2026-03-02', '2026-03-09'),
      'Report generated • 2026-03-02 to 2026-03-09',
      'Mode: Today • All Users • Bank Swing',
    ],
    [
      days('2026-03-02', '2026-03-06'),
      'Report generated • 2026-03-02 to 2026-03-06',
      'Mode: Last: 6 Mar • All Users • Bank Swing',
    ],
    [
      { tradeDateFilter: { from: '2026-03-05', to: '2026-03-05' } },
      'Trades created 2026-03-05 to 2026-03-05',
      'Mode: Today • All Users • Bank Swing • Trades created: 2026-03-05',
    ],
    [
      { tradeDateFilter: { from: '2026-03-05', to: '2026-03-06' } },
      'Trades created 2026-03-05 to 2026-03-06',
      'Mode: Today • All Users • Bank Swing • Trades created: 2026-03-05–2026-03-06',
    ],
  ])('of %j', (chartData, coverage, filters) => {
    expect(coverageText(report({ chartData }))).toBe(coverage)
    expect(filterText(report({ chartData }), { scope: 'today', user: 'All Users', bot: 'Bank Swing' }, now)).toBe(
      filters,
    )
  })

  it('say which trades the filters leave', () => {
    const trades = [
      { market: 'nifty', result: 'profit' },
      { market: 'nifty_50', result: 'profit' },
      { market: 'nifty', result: 'loss' },
    ] as ReportedTrade[]
    const text = (market: string, result: string) => tradesText(tradesLeft(trades, { market, result }).length, 3)
    expect(text('all', 'all')).toBe('3 trades in the selected period (same scope as charts).')
    expect(text('nifty', 'all')).toBe('2 of 3 trades after market / result filters.')
    expect(text('nifty', 'loss')).toBe('1 of 3 trades after market / result filters.')
    expect(tradesText(0, 0)).toBe('No trades in the selected period and filters.')
  })
})

it.each([
  [{ market: 'Nifty ' }, 'N50'],
  [{ market: 'fusion' }, 'FUS'],
  [{ market: 'bank_nifty' }, 'BN'],
  [{ market: 'gold' }, 'OTH'],
  [{ market: 'gold', market_short: 'GLD' }, 'GLD'],
])('shortens %j to %s', (row, short) => {
  expect(marketShort(row)).toBe(short)
})

it('names results and sides in their colours', () => {
  expect(['12', 0, null, -3].map((pnl) => resultOf(pnl))).toEqual([
    { word: 'Profit', tone: 'profit' },
    { word: 'Flat', tone: 'neutral' },
    { word: 'Flat', tone: 'neutral' },
    { word: 'Loss', tone: 'loss' },
  ])
  expect(['Buy ', 'SELL', '', null].map((side) => sideTone(side))).toEqual(['info', 'warn', 'neutral', 'neutral'])
})

it('sorts trades by the time at which they were opened', () => {
  const rows = ['9:05:07 pm, 3/1/2026', '10:00:00 am, 12/12/2025', '9:59:00 am, 4/1/2026'].map((created_at) => ({
    created_at,
  })) as IncludedTrade[]
  const sorted = sortedRows(rows, includedColumns, { by: 'created_at', descending: true })
  expect(sorted.map(({ created_at }) => created_at.split(', ')[1])).toEqual(['4/1/2026', '3/1/2026', '12/12/2025'])
})

it('draws both results from zero, since their axes have no minus signs', () => {
  const results = reportCharts(report({})).slice(0, 2)
  expect(results.map(({ chart }) => chart.series.every((one) => isFromZero(chart, one)))).toEqual([true, true])
})

it('mentions the days only when there are some, and today only when it is among them', () => {
  const captions = (pnlChartsIgnoresDateMode: object) =>
    reportCharts(report({ chartData: { pnlChartsIgnoresDateMode } }))
      .slice(0, 2)
      .map(({ caption }) => caption.map((phrase) => (typeof phrase === 'string' ? phrase : phrase.text)).join(' '))
  expect(captions({})).toEqual(Array(2).fill('Ignores Today / Overall'))
  const dailyPnl = [5, '-2', 0].map((pnl) => ({ date: '2026-03-05', pnl }))
  const cumulativePnl = [{ date: '2026-03-05', cumulative_pnl: '-1500' }]
  expect(captions({ dailyPnl, cumulativePnl, includes_live_today: true })).toEqual([
    'Ignores Today / Overall +1 days -1 days · Today included (market open, trades today)',
    'Ignores Today / Overall · -₹1,500 total · Today included (market open, trades today)',
  ])
})
