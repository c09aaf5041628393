import { expect, it } from 'vitest'
import { ServiceFailure } from '@/shared/answers/failures'
import { amount, botsSummary, durationText, refusalText } from './backtests'

it('writes durations, amounts and bots', () => {
  expect([0, 75.9, 3600, '3725', null, ''].map(durationText)).toEqual(['0m 00s', '1m 15s', '1h 0m', '1h 2m', '—', '—'])
  expect([-1234.5, 123456.5, undefined].map(amount)).toEqual(['-₹1,234.50', '₹1,23,456.50', '₹0.00'])
  const bots = ['One', 'Two', 'Three'].map((name) => ({ name }))
  expect([0, 1, 3].map((count) => botsSummary({ bots: bots.slice(0, count) }))).toEqual(['—', 'One', 'One +2'])
})

it.each([
  [{ message: 'Invalid', errors: { day: ['Not recorded', 'Too old'], bots: ['None'] } }, 'Not recorded,Too old'],
  [{ message: 'Busy' }, 'Busy'],
  [undefined, 'Could not start'],
])('shows the first reason of a refusal %o', (body, text) => {
  expect(refusalText(new ServiceFailure('HTTP words', { status: 422, body }), 'Could not start')).toBe(text)
})
