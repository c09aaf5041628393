import { expect, it } from 'vitest'
import { answerOf } from './reportAnswer'
import { cardsOf, figuresOf } from '../daily-pnl/dailyCards'
import { daysByResult, readDailyPnl } from './dailyPnl'
import { cumulativeArea, dailyBars } from '../daily-pnl/dailySeries'
import { dayRowsOf } from '../daily-pnl/dayRows'

const read = (summary: object = {}, days: object[] = [], sums: object[] = []) =>
  readDailyPnl(answerOf({ summary, chartData: { dailyPnl: days, cumulativePnl: sums } }))

/** Returns the text of each card: its value, then its notes. */
const texts = (summary?: object) =>
  cardsOf(read(summary)).map(({ value, notes = [] }) => [value, ...notes.map(({ text }) => text)].join(' '))

it('reads an empty answer as nothing earned', () => {
  const nothing = readDailyPnl(answerOf({ summary: null }))
  expect(figuresOf(nothing)).toEqual([])
  expect(texts()).toEqual([
    '+₹0.00 0.00% • ₹0.00/day avg',
    '0.0% Needs Work',
    '0.00 Losing',
    '0 days No streak',
    '+₹0.00 -',
    '₹0.00 -',
  ])
  expect(dayRowsOf(nothing)).toEqual([])
  expect(dailyBars(nothing)[0]?.data).toEqual([])
})

it.each([
  [{ total_pnl: 12.5 }, 0, '+₹12.50 1250.00% • ₹0.00/day avg', 0],
  [{ total_pnl: '40000', total_investment: 100000 }, 0, '+₹40.00K 40.00% • ₹0.00/day avg', 120],
  [{ total_pnl: -20, total_investment: 500000 }, 0, '₹-20.00 0.00% • ₹0.00/day avg', 0],
  [{ win_rate: 59.95 }, 1, '60.0% Good', 59.95],
  [{ profit_factor: 1 }, 2, '1.00 Break Even', undefined],
  [{ current_streak: 3, current_streak_type: 'loss' }, 3, '3 days Losing streak', undefined],
  [{ best_day: { pnl: -500, date: '2026-03-05' }, avg_profit_on_win_days: 1500 }, 4, '₹-500.00 05 Mar 26 Avg: +₹1.50K'],
  [{ worst_day: { pnl: -150000, date: null }, avg_loss_on_loss_days: 2500 }, 5, '₹-1.50L - Avg: ₹-2.50K'],
] as const)('shows %j on the card at place %i', (summary, card, text, bar?: number) => {
  expect(texts(summary)[card]).toBe(text)
  expect(cardsOf(read(summary))[card]?.meter?.value).toBe(bar)
})

it('joins days and running totals, newest first, and colours them by their sign', () => {
  const report = read(
    {},
    [
      { date: '2026-03-04', pnl: -100, trade_count: 2, investment: 400 },
      { date: '2026-03-05', pnl: 0, trade_count: 1 },
      { date: '2026-03-06', pnl: 250, investment: 1000 },
    ],
    [
      { date: '2026-03-04', cumulative_pnl: -100 },
      { date: '2026-03-05', cumulative_pnl: -100 },
    ],
  )
  expect(dayRowsOf(report).map(({ date, cumulative_pnl, roi }) => [date.slice(-2), cumulative_pnl, roi])).toEqual([
    ['06', 0, 25],
    ['05', -100, null],
    ['04', -100, -25],
  ])
  expect(daysByResult(report.days)).toEqual({ wins: 1, losses: 1 })
  expect(dailyBars(report)[0]?.data.map(({ color }) => color)).toEqual(['#ef4444', '#22c55e', '#22c55e'])
  expect(cumulativeArea(report)[0]?.options?.lineColor).toBe('#ef4444')
  expect(cumulativeArea(read({}, [], [{ cumulative_pnl: 0 }]))[0]?.options?.lineColor).toBe('#22c55e')
})

it('draws a single total from zero', () => {
  const [area] = cumulativeArea(read({}, [], [{ date: '2026-03-04', cumulative_pnl: -500 }]))
  const scale = area?.options?.autoscaleInfoProvider as () => unknown
  expect(scale()).toEqual({ priceRange: { minValue: -500, maxValue: 0 } })
})
