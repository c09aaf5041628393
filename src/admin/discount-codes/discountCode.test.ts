import { expect, it } from 'vitest'
import { discountIn, found, usualForm, valueText } from './discountCode'

it.each([
  [{ type: 'percentage', percentage: 12.5 }, '12.5%'],
  [{ type: 'fixed', amount_cents: 1000, currency: 'EUR' }, 'EUR 10.00'],
  [{ type: 'fixed', amount_cents: 5 }, 'USD 0.05'],
  [{ type: 'fixed', amount_cents: 0, currency: 'USD' }, '-'],
  [{ type: 'gift', percentage: 5 }, '-'],
])('writes how much a code takes off the price: %j', (code, text) => {
  expect(valueText({ id: 1, ...code })).toBe(text)
})

it('finds discounts by code and by name', () => {
  const codes = [{ id: 1, code: 'WELCOME20', name: 'First month' }, { id: 2, code: 'MAY' }, { id: 3 }]
  const ids = (search: string) => found(codes, search).map(({ id }) => id)
  expect([ids(' may'), ids('MONTH'), ids('  '), ids('june')]).toEqual([[2], [1], [1, 2, 3], []])
})

it('sends only what belongs to the kind of discount', () => {
  const form = { ...usualForm(), name: 'Spring', applies_to_plan_ids: [3] }
  const empty = { code: null, max_redemptions: null, duration_in_months: null }
  const common = { ...empty, name: 'Spring', duration: 'once', applies_to_plan_ids: [3] }
  expect(discountIn({ ...form, amount_cents: 500, duration_in_months: 6 })).toEqual({
    ...common,
    type: 'percentage',
    percentage: 10,
    amount_cents: null,
    currency: null,
  })
  expect(discountIn({ ...form, type: 'fixed', duration: 'repeating', duration_in_months: '6', code: 'MAY' })).toEqual({
    ...common,
    type: 'fixed',
    percentage: null,
    amount_cents: 1000,
    currency: 'USD',
    duration: 'repeating',
    duration_in_months: 6,
    code: 'MAY',
  })
})
