import { expect, it } from 'vitest'
import type { PlanCatalogue, PlanSubscription } from '@/types/billing'
import { expiryLine, pendingTexts, planMark, planSummary, purchaseOf } from './planTexts'

const paid = { id: 3, name: 'Pro', cost: 2_499, isLiveAllowed: true, maxBotLimit: 15 }
const free = { id: 1, name: 'Free', cost: 0 }
const until = { expires_at: '2026-04-09T06:00:00Z' }

it.each<[PlanSubscription | null, string]>([
  [null, ''],
  [{ is_lifetime: true, status: 'grace' }, 'Lifetime access — never expires'],
  [{ status: 'grace', grace_ends_at: '2026-03-02T06:00:00Z' }, 'Renewal overdue — grace ends 02 Mar 2026'],
  [{ status: 'active' }, ''],
  [{ ...until, term_label: '1 Month', days_left: 2 }, '1 Month · expires 09 Apr 2026 · 2 days left'],
  [{ ...until, days_left: 1 }, 'Paid term · expires 09 Apr 2026 · 1 day left'],
  [{ ...until, days_left: 0 }, 'Paid term · expires 09 Apr 2026 · expires today'],
  [until, 'Paid term · expires 09 Apr 2026 · expires today'],
])('tells of %o: "%s"', (subscription, line) => {
  expect(expiryLine(subscription)).toBe(line)
})

it.each<[string, Omit<PlanCatalogue, 'plans'>, typeof free, string, boolean]>([
  ['the free plan that one has', { currentPlan: free }, free, 'Current Plan', false],
  ['what is paid for life', { currentPlan: paid, subscription: { is_lifetime: true } }, paid, 'Current Plan', false],
  ['what can be renewed', { currentPlan: paid, subscription: until }, paid, 'Renew Plan', true],
  ['a free plan', { currentPlan: paid }, free, 'Free Plan', false],
  ['another plan', { currentPlan: null }, paid, 'Upgrade Now', true],
])('offers for %s what can be done with it', (_, held, plan, label, isOpen) => {
  expect(purchaseOf(plan, { plans: [], ...held })).toEqual({ label, isOpen })
})

it('sums a plan up', () => {
  expect(planSummary(null)).toBe('Paper trading only')
  expect(planSummary(paid)).toBe('Live + Paper trading · 15 bots max')
  expect(planMark('Lifetime Pro').icon).toBe('all_inclusive')
  expect(planMark('STARTER').icon).toBe('bolt')
  expect(planMark('Enterprise').icon).toBe('auto_awesome')
})

it('tells a claim to have paid from a mere wish', () => {
  expect(pendingTexts({ payment_method: 'upi', requested_plan_name: 'Pro', payment_reference: '42' })).toEqual({
    title: 'UPI payment under verification — Pro',
    text: 'Payment (ref: 42) received. Verification usually takes 15–30 minutes — your plan activates after approval.',
  })
  expect(pendingTexts({})).toEqual({
    title: 'Plan upgrade request pending',
    text: 'Your upgrade request is being reviewed by our team.',
  })
})
