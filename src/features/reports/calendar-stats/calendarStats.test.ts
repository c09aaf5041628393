import { expect, it } from 'vitest'
import { answerOf } from '../widgets/reportAnswer'
import { cardsOf, cumulativeArea, dayAmount, figuresOf, monthAfter, monthIn, readCalendarStats } from './calendarStats'

const read = (payload: Record<string, unknown>) => readCalendarStats(answerOf(payload))

it.each([
  [1500, '+₹1.5K'],
  [-250_000, '₹-2.5L'],
  [999.6, '+₹1,000'],
  [99_999, '+₹100.0K'],
  [0, '+₹0'],
])("writes a day's result of %d as %s", (pnl, text) => {
  expect(dayAmount(pnl)).toBe(text)
})

it('finds the month in an address, and steps from one year to the next', () => {
  expect(['2024-03-14', '2024-03', 'March', ['2024-03-14'], undefined].map(monthIn)).toEqual([
    '2024-03',
    '2024-03',
    undefined,
    undefined,
    undefined,
  ])
  expect([monthAfter('2026-12'), monthAfter('2026-01', -1)]).toEqual(['2027-01', '2025-12'])
})

it('tells days without data from days that ended at zero', () => {
  const { weeks } = read({
    weeks: [[null, { day: 1, pnl: null }, { day: 2, pnl: '0', trade_count: 3, is_today: true }]],
  })
  expect(weeks).toEqual([
    [null, { day: 1, pnl: null, trades: 0, isToday: false }, { day: 2, pnl: 0, trades: 3, isToday: true }],
  ])
})

it("divides a month's result by its active days", () => {
  const month = { total_pnl: -999, total_trades: 9, profitable_days: 1, loss_days: 2, active_days: 3 }
  expect(cardsOf(read({ summary: month })).map(({ value }) => value)).toEqual(['₹-999.00', 9, '1 / 3', '₹-333.00'])
  expect(cardsOf(read({ summary: { ...month, total_pnl: 0 } }))).toMatchObject([
    { value: '+₹0.00', edge: 'neutral' },
    {},
    { notes: [{ text: '33% win rate' }] },
  ])
  expect(figuresOf(read({}))).toEqual([])
})

it('draws the running total in the colour of its last value', () => {
  const colorOf = (...totals: number[]) =>
    cumulativeArea(read({ chartData: { cumulativePnl: totals.map((cumulative_pnl) => ({ cumulative_pnl })) } }))
      .series[0]?.color
  expect([colorOf(50, -1), colorOf(-50, 0), colorOf()]).toEqual(['loss', 'profit', 'profit'])
})
