import { expect, it } from 'vitest'
import { costOf, isActive, isPaid, plansIn } from './plans'

const PRO = { id: 3, name: 'Pro', cost: '2499' }

it.each([
  ['a list', [PRO], [PRO]],
  ['a list inside an answer', { plans: [PRO] }, [PRO]],
  ['no list at all', {}, []],
  ['nothing', null, []],
])('finds the plans in %s', (_, answer, plans) => {
  expect(plansIn(answer)).toEqual(plans)
})

it('reads prices that arrive as texts, and takes a plan that tells no status as active', () => {
  expect(costOf(PRO)).toBe(2_499)
  expect(isPaid(PRO)).toBe(true)
  expect(isPaid({ cost: '0.00' })).toBe(false)
  expect([undefined, null, true, false].map((status) => isActive({ status }))).toEqual([true, true, true, false])
})
