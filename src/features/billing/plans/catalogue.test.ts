import { expect, it } from 'vitest'
import type { PlanOnOffer } from '@/types/billing'
import type { PlanTerm } from '@/types/plan'
import {
  catalogueIn,
  displayPrice,
  featuredPlan,
  periodOf,
  priceOf,
  rateIn,
  shortLabel,
  spokenLabel,
  termOf,
  visiblePlans,
} from './catalogue'

const month: PlanTerm = { id: 1, label: '1 Month', cost: 100, duration_value: 1, duration_unit: 'month' }
const year: PlanTerm = { id: 2, label: '1 Year', cost: 900, duration_value: 1, duration_unit: 'year' }
const life: PlanTerm = { id: 3, label: 'Lifetime', cost: 3_000, is_lifetime: true }
const otherLife: PlanTerm = { ...life, id: 4 }

const plan = (id: number, cost: PlanOnOffer['cost'], given: Partial<PlanOnOffer> = {}): PlanOnOffer => ({
  id,
  name: `Plan ${id}`,
  cost,
  ...given,
})

it.each<[string, PlanTerm[] | undefined, number | undefined, PlanTerm | undefined]>([
  ['the single month, wherever it stands', [life, year, month], undefined, month],
  ['else the first that is not for life', [life, year], undefined, year],
  ['else the first', [life, otherLife], undefined, life],
  ['none without terms', undefined, 1, undefined],
  ['the chosen one', [month, year], 2, year],
  ['the usual one instead of one that is not on offer', [month, year], 99, month],
])('sells %s', (_, terms, chosen, expected) => {
  expect(termOf(plan(1, 100, { terms }), chosen)).toBe(expected)
})

it.each([
  [plan(1, '250', { validityInDays: 90 }), undefined, 250, '90 days'],
  [plan(1, 250), undefined, 250, 'period'],
  [plan(1, 250), year, 900, '1 Year'],
  [plan(1, 250), { ...year, cost: null }, 250, '1 Year'],
])('tells the price and the period of %o', (sold, term, price, period) => {
  expect(priceOf(sold, term)).toEqual(price)
  expect(periodOf(sold, term)).toEqual(period)
})

it('shows whole rupees in Indian groups, and what they are worth in dollars', () => {
  expect(displayPrice(1_234_567.5, { currency: 'INR', rate: 80 })).toBe('₹12,34,568')
  expect(displayPrice(100_000_000, { currency: 'USD', rate: 80 })).toBe('$1,250,000')
})

it.each([
  [undefined, 83],
  [0, 83],
  ['some', 83],
  ['84.5', 84.5],
])('reads the rate %s as %d', (usd_inr_rate, rate) => {
  expect(rateIn({ plans: [], display_pricing: { usd_inr_rate } })).toBe(rate)
})

it('shows active plans, and features the middle one of those that cost something', () => {
  const plans = [plan(1, 0), plan(2, 10), plan(3, 20, { status: false }), plan(4, 30), plan(5, 40), plan(6, 50)]
  expect(visiblePlans([...plans, plan(7, -1)]).map(({ id }) => id)).toEqual([1, 2, 4, 5, 6])
  expect(featuredPlan(plans)?.id).toBe(5)
  expect(featuredPlan([plan(1, 10)])?.id).toBe(1)
  expect(featuredPlan([plan(1, 0)])).toBeUndefined()
})

it('labels a term for the eye and for the ear', () => {
  const terms = [month, year, life, { ...month, duration_value: 0 }, { ...month, duration_unit: 'quarter' }]
  expect(terms.map(shortLabel)).toEqual(['1M', '1Y', 'Life', 'M', '1 Month'])
  const pricing = { currency: 'INR', rate: 83 } as const
  const spoken = (term: PlanTerm) => spokenLabel(plan(1, 250), term, pricing)
  expect(spoken(month)).toBe('Pay ₹100 for 1 Month')
  expect(spoken({ ...year, savings_percent: 25 })).toBe('Pay ₹900 for 1 Year, 25% off the monthly rate')
  expect(spoken({ ...month, cost: null })).toBe('Pay ₹250 for 1 Month')
})

it('reads a bare list as the plans, and an answer without plans as none at all', () => {
  const plans = [plan(1, 0)]
  expect(catalogueIn(plans)).toEqual({ plans })
  expect(catalogueIn(null)).toEqual({ plans: [] })
  const odd = JSON.parse('{ "plans": [null, { "id": 3, "terms": [null, { "id": 31 }], "payment_providers": {} }] }')
  expect(catalogueIn(odd)).toEqual({ plans: [{ id: 3, terms: [{ id: 31 }], payment_providers: [] }] })
  expect(() => catalogueIn(JSON.parse('{ "currentPlan": null }'))).toThrow()
})
