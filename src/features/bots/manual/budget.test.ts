import { expect, it } from 'vitest'
import { breachOf, estimateOf } from './budget'

const budget = { total: 100_000, script: 33_751.05, invested: 66_248.95 }

it.each([
  ['uses every budget up to the last paisa', '11250.35', 3, budget, undefined],
  ['costs more than one trade may', 11_250.36, 3, budget, 'Exceeds script budget (₹33,751.05)'],
  ['costs more than the bot has', 200, 1, { total: 150, script: 900, invested: 0 }, 'Exceeds total budget (₹150.00)'],
  ['costs more than is left', 200, 1, { ...budget, invested: 99_900 }, 'Insufficient remaining budget'],
  ['meets a budget of 0', 1, 1, { total: 0, script: 0, invested: 0 }, 'Exceeds script budget (₹0.00)'],
])('warns about the right limit when an order %s', (_, cost, quantity, limits, warning) => {
  expect(breachOf(estimateOf(cost, quantity, limits), limits)?.warning).toBe(warning)
})
