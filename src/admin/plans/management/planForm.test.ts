import { expect, it } from 'vitest'
import { changesPrice, formOf, priceQuestion, settingsOf, updateText } from './planForm'

const PRO = { id: 3, name: 'Pro', cost: '2499.00', validityInDays: 30, maxBotLimit: 15, subscribers_count: 1200 }

it('sends the limits that hold a value, also those without a field in the form', () => {
  const plan = { ...PRO, limit: { allowedLot: 2, maxHedge: 5, allowedOpenPosition: 8, maxHoldingTime: null } }
  const form = formOf(plan)
  form.limit.maxHedge = null
  form.limit.minProfitPercentage = 0
  expect(settingsOf(form).limit).toEqual({ allowedLot: 2, allowedOpenPosition: 8, minProfitPercentage: 0 })
  expect(plan.limit.maxHedge).toBe(5)
  for (const limit of [null, undefined, {}]) expect(settingsOf(formOf({ ...PRO, limit }))).not.toHaveProperty('limit')
})

it('begins a new plan with the usual settings, and keeps an unlimited number of bots unlimited', () => {
  expect(settingsOf(formOf())).toEqual({
    name: '',
    cost: 0,
    validityInDays: 30,
    maxBotLimit: 0,
    isLiveAllowed: false,
    status: true,
  })
  expect(settingsOf(formOf({ ...PRO, maxBotLimit: null })).maxBotLimit).toBeNull()
})

it.each([
  ['the same price in other digits', PRO, '2499', false],
  ['another price', PRO, 2_500, true],
  ['no price yet', PRO, null, false],
  ['a price for a free plan', { ...PRO, cost: 0 }, 99, false],
  ['a new plan', undefined, 99, false],
])('compares prices as numbers: %s', (_, plan, cost, isChange) => {
  expect(changesPrice(plan, { ...formOf(plan), cost })).toBe(isChange)
})

it('names the plan, its subscribers and the new price in the question before a price change', () => {
  const question = priceQuestion({ ...PRO, name: '<b>Pro</b>' }, { ...formOf(PRO), cost: 125_000 })
  expect(question).toContain('"<b>Pro</b>" has 1200 active subscriber(s).')
  expect(question).toContain('A new plan will be created with ₹1,25,000.\nThe current plan')
})

const NOTIFIED = 'New plan created. Old plan scheduled for cancellation. 3 subscriber(s) notified.'
it.each([
  [{}, 'Plan updated successfully'],
  [{ subscribers_notified: 0, creem: { product_id: 'p1' } }, 'Plan updated successfully'],
  [{ subscribers_notified: '3', creem: {} }, NOTIFIED],
  [
    { subscribers_notified: 3, creem: { product_id: 'p1' } },
    `${NOTIFIED} Creem: p1. Old Creem product may need manual rename.`,
  ],
  [
    { subscribers_notified: 3, creem: { product_id: 'p1', old_product_renamed: true } },
    `${NOTIFIED} Creem: p1. Old product renamed via API.`,
  ],
])('tells what the service has done to save a change: %j', (answer, text) => {
  expect(updateText(answer)).toBe(text)
})
