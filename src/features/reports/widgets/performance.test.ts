import { expect, it } from 'vitest'
import { answerOf } from './reportAnswer'
import {
  breakdownDonut,
  compactRupee,
  figuresOf,
  metricsOf,
  profitFactorOf,
  readPerformance,
  returnOf,
  signedCompact,
} from './performance'

const read = (summary?: object, chartData?: object) => readPerformance(answerOf({ summary, chartData }))

it.each([
  [150000, '₹1.50L', '+₹1.50L'],
  [-1500, '₹-1.50K', '₹-1.50K'],
  [-250, '-₹250.00', '-₹250.00'],
  [99999, '₹100.00K', '+₹100.00K'],
  [0, '₹0.00', '+₹0.00'],
  [undefined, '0.00', '+₹0.00'],
])('writes the amount %j', (value, plain, signed) => {
  expect(compactRupee(value)).toEqual(plain)
  expect(signedCompact(value)).toEqual(signed)
})

it.each([
  [[], 0, 'Net losing'],
  [[100], 999, 'Strong edge'],
  [[-50], 0, 'Net losing'],
  [[100, 50, 0, -100], 1.5, 'Healthy'],
  [[100, -100], 1, 'Around breakeven'],
])('works out the profit factor of the days %j', (results, factor, caption) => {
  const days = results.map((pnl) => ({ date: '', pnl }))
  expect(profitFactorOf(days)).toBe(factor)
  expect(metricsOf(read({}, { dailyPnlTrend: days }))[3]?.notes?.[0]?.text).toBe(caption)
})

it.each([
  [60, 'Strong', 'profit'],
  [50, 'Above midpoint', undefined],
  [40, 'Mid', undefined],
  [39.9, 'Below midpoint', 'loss'],
])('grades a win rate of %d', (win_rate, caption, tone) => {
  const report = read({ total_trades: 4, win_rate })
  expect(metricsOf(report)[2]?.notes?.[0]?.text).toBe(caption)
  expect(figuresOf(report)[2]?.tone).toBe(tone)
})

it('divides the result by the invested capital, and keeps the signs in the breakdown', () => {
  expect(returnOf(read({ total_pnl: -40, total_investment: 100 }))).toMatchObject({ text: '-40.00% on capital' })
  expect(returnOf(read({ total_pnl: 40 }))).toEqual({ text: '', bar: 0 })
  const parts = { pnlBreakdown: [{ name: 'Booked', value: '-30' }, { name: 'Open' }] }
  expect(breakdownDonut(read({}, parts)).series[0]?.data).toEqual([-30, 0])
})
