import { expect, it } from 'vitest'
import type { DayReport } from '@/types/tradeReports'
import { cumulativeChart, filteredDays, purchaseLine, typeSlices, type DayFilter } from './charts'
import { activityCells, extremeCells, fleetTiles, headlineOf, highlightsOf, todayCards } from './metrics'
import { countQueues } from './queues'

const day = (date: string): DayReport => ({ date, dayName: '', dateFormatted: '', profit: 0, loss: 0 })
/** Wednesday, 11 March 2026, to Thursday, 19 March, which is "today" in the test. */
const DAYS = ['11', '12', '13', '14', '15', '16', '17', '18', '19'].map((date) => day(`2026-03-${date}`))

it.each<[DayFilter, string]>([
  ['all', '11 12 13 14 15 16 17 18 19'],
  ['weekdays', '11 12 13 16 17 18 19'],
  ['thisweek', '12 13 14 15 16 17 18 19'],
])('lets the filter "%s" show the days %s', (filter, shown) => {
  const days = filteredDays(DAYS, filter, new Date(2026, 2, 19, 23, 59))
  expect(days.map(({ date }) => date.slice(-2)).join(' ')).toBe(shown)
})

it('adds up the queues, and counts only those in alert as alerts', () => {
  const row = { pending: '3', failed_jobs: 1 }
  expect(
    countQueues({
      queues: [row, { ...row, pending: 'many', queue_monitor: { status: 'ALERT' } }, { ...row, queue_monitor: null }],
    }),
  ).toEqual({ pending: 6, failed: 3, alerts: 1 })
  expect(countQueues({})).toEqual({ pending: 0, failed: 0, alerts: 0 })
})

it('reads texts as numbers and missing figures as 0, and shows no share of the bots when there are none', () => {
  expect(headlineOf({ totalUsers: '5013', totalPnl: '-1234.5' }).map(({ value }) => value)).toEqual([
    '5,013',
    '0',
    '0',
    '−₹1,234.5',
  ])
  expect(fleetTiles({ botBreakdown: { activeBots: 3 } }).every(({ meter }) => meter === 0)).toBe(true)
  expect(todayCards({ trades: null, bots: { winRate: 50 } }).map(({ lines }) => lines?.[1]?.[0])).toEqual([
    { text: '+₹0', tone: 'profit' },
    { text: '0.0% win rate', tone: 'loss' },
    { text: '50.0% win rate', tone: 'profit' },
  ])
})

it('writes the best day as a gain and the worst as a loss, and keeps the sign of the cumulative P&L', () => {
  expect(extremeCells({ maxProfitAmount: -5, maxLossAmount: -7 }).map(({ value, lines }) => [value, lines])).toEqual([
    ['+₹5', [['N/A']]],
    ['−₹7', [['N/A']]],
  ])
  const { series, axes } = cumulativeChart([{ dayName: 'Mon', cumulativePnl: '-150000' }])
  expect(series[0]?.format?.(-150_000)).toBe('−₹1,50,000')
  expect(axes?.[0]?.format?.(-150_000)).toBe('−₹1.5L')
})

it.each([
  ['win', '4W', 'profit'],
  ['loss', '4L', 'loss'],
  [null, '4-', undefined],
] as const)('writes a streak of the kind "%s" as %s', (currentStreakType, value, tone) => {
  expect(activityCells({ currentStreak: 4, currentStreakType })[3]).toEqual({ label: 'Streak', value, tone })
})

it('averages the drawn figures over the days, and writes 0 without days', () => {
  const purchases = { labels: ['2026-03-01', '2026-03-02'], counts: [0, 0], revenues: ['1999', 1000] }
  const average = (...given: Parameters<typeof purchaseLine>) => purchaseLine(...given)[2]?.value
  expect([average(purchases, 'counts'), average(purchases, 'revenues'), average({}, 'revenues')]).toEqual([
    '0.0',
    '₹1,500',
    '0',
  ])
})

it('leaves out missing highlights, and counts a missing kind of option as 0', () => {
  const topBot = { name: 'Swing', totalTrades: 1200, totalPnl: -3 }
  expect(highlightsOf({ topUser: null, topBot })).toMatchObject([{ mark: 'Bot', note: '1,200 trades', value: '−₹3' }])
  expect(typeSlices({ ceData: { totalTrades: 2 } }).map(({ count }) => count)).toEqual([2, 0])
  expect(typeSlices({})).toEqual([])
})
