import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, shallowRef, type EffectScope } from 'vue'
import { leaveFor as leave } from '@/shared/outside/leaveFor'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import type { PlanCatalogue } from '@/types/billing'
import { fakeMethods, fakeService, Refusal } from '@/testing/fakeService'
import { endPayment, keepPayment, keptPayments, showPayments } from './underWay'
import { zelvoPayment } from '../zelvo/zelvoPayment'
import { usePlanCatalogue } from '../plans/usePlanCatalogue'
import { usePaymentDesk } from './usePaymentDesk'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn(() => Promise.resolve(false)) }))
vi.mock('@/shared/outside/leaveFor', () => ({ leaveFor: vi.fn() }))

const ADDRESS = 'https://checkout.creem.io/pay/1'
const term = { id: 31, label: '3 Months', cost: 6_747 }
const PRO = { id: 3, name: 'Pro', cost: 2_499, terms: [term] }
const STARTER = { id: 2, name: 'Starter', cost: 999 }
const PLANS: PlanCatalogue = { plans: [PRO, STARTER], currentPlan: null }
const pro = { plan: PRO, term, seen: PLANS }
const starter = { plan: STARTER, seen: PLANS }

const catalogue = shallowRef<PlanCatalogue | null>(null)
/** The plans that the service has on offer when it is asked. Without any, the load fails. */
let present: PlanCatalogue | null
const load = vi.fn(() => {
  catalogue.value = present ?? catalogue.value
  return Promise.resolve(present !== null)
})
const refresh = vi.fn(() => Promise.resolve(true))
const leaveFor = vi.mocked(leave)
let scope: EffectScope
let payments: ReturnType<typeof usePaymentDesk>

beforeEach(() => {
  vi.clearAllMocks()
  vi.mocked(confirmAction).mockResolvedValue(false)
  localStorage.clear()
  leaveFor.mockResolvedValue()
  present = PLANS
  catalogue.value = present
  vi.spyOn(console, 'error').mockReturnValue()
  scope = effectScope()
  const made = scope.run(() => usePaymentDesk({ catalogue, orderOf: () => pro, load, refresh }))
  if (made) payments = made
  return () => scope.stop()
})

it('goes to the provider’s page, and stays busy until this one is seen again', async () => {
  const seen = deferred<void>()
  leaveFor.mockReturnValue(seen.promise)
  const sent = fakeService(() => ({ data: { checkout_url: ADDRESS } }))
  void payments.desk.start(pro, 'creem')
  await flushPromises()
  void payments.desk.start(pro, 'creem')
  await flushPromises()
  expect(sent.map(({ body }) => body)).toEqual([
    { method: 'startPlanCheckout', plan_id: 3, plan_term_id: 31, provider: 'creem' },
  ])
  expect(leaveFor.mock.calls).toEqual([[ADDRESS]])
  expect(payments.starting.value).toBe(3)
  expect(refresh.mock.calls.length).toBe(0)
  seen.resolve()
  await flushPromises()
  expect(payments.starting.value).toBe(null)
  expect(refresh.mock.calls.length).toBe(1)
})

it.each<[string, unknown, string]>([
  ['a refusal without a text', new Refusal(422), 'Checkout could not be started.'],
  ['a refusal', new Refusal(422, { message: 'Sold out.' }), 'Sold out.'],
  ['a failure', new Refusal(404), 'Failed to redirect to payment. Please try again.'],
  ['no address', { data: { mode: 's2s' } }, 'Failed to redirect to payment. Please try again.'],
  [
    'an unknown host',
    { data: { checkout_url: 'https://creem.io.example/' } },
    'Invalid checkout destination. Please contact support.',
  ],
])('stays where it is after %s', async (_, answer, text) => {
  fakeService(() => answer)
  await payments.desk.start(starter, 'creem')
  expect(vi.mocked(notify).mock.calls).toEqual([['negative', text]])
  expect(leaveFor.mock.calls).toEqual([])
  expect(payments.dialogs.value).toEqual([])
  expect(payments.starting.value).toBe(null)
  expect(keptPayments()).toEqual([])
})

it('goes on with the last of several checkouts alone, and with none after the screen was left', async () => {
  const { request } = fakeMethods()
  const starts = [payments.desk.start(pro, 'creem')]
  await flushPromises()
  starts.push(payments.desk.start(starter, 'upi'))
  await flushPromises()
  request(1).answer({ data: { mode: 'upi', payment: { plan_id: 2, upi_id: 'orvix@upi' } } })
  request(0).answer({ data: { checkout_url: ADDRESS } })
  await Promise.all(starts)
  expect(leaveFor.mock.calls.length).toBe(0)
  expect(payments.dialogs.value.length).toBe(1)

  vi.mocked(confirmAction).mockResolvedValueOnce(true)
  const last = payments.desk.start(pro, 'creem')
  await flushPromises()
  scope.stop()
  request(2).answer({ data: { checkout_url: ADDRESS } })
  await last
  expect(leaveFor).not.toHaveBeenCalled()
})

it.each<[string, PlanCatalogue | null, string]>([
  ['bought elsewhere', { ...PLANS, currentPlan: PRO }, 'you are on Pro now'],
  ['renewed elsewhere', { ...PLANS, subscription: { expires_at: '2027-01-01' } }, 'Your plan has changed'],
  ['claimed elsewhere', { ...PLANS, pending_request: { payment_method: 'upi' } }, 'UPI payment under verification'],
  ['gone', { ...PLANS, plans: [STARTER] }, 'no longer on offer'],
  ['gone for this term', { ...PLANS, plans: [{ ...PRO, terms: [] }] }, 'no longer on offer'],
  ['dearer', { ...PLANS, plans: [{ ...PRO, terms: [{ ...term, cost: 7_000 }] }] }, 'The price of Pro has changed'],
  ['unknown', null, ''],
])('starts no checkout for a plan that is %s', async (_, now, reason) => {
  const sent = fakeService(() => ({}))
  present = now
  await payments.desk.start(pro, 'creem')
  expect(sent).toEqual([])
  expect(vi.mocked(notify).mock.calls.map(([, text]) => text)).toEqual(reason ? [expect.stringContaining(reason)] : [])
  expect(payments.starting.value).toBeNull()
})

it('asks whoever may have paid already', async () => {
  const sent = fakeService(() => ({ data: { mode: 's2s', payment: { plan_id: 3 } } }))
  present = { ...PLANS, pending_request: { payment_method: 'upi', payment_reference: '42' } }
  await payments.desk.start({ ...pro, seen: present }, 'creem')
  const payment = { by: 'card', reference: '7', name: 'Pro — ₹2,499.00', sentAt: Date.now() } as const
  keepPayment(payment)
  showPayments()
  present = PLANS
  await payments.desk.start(pro, 'creem')
  expect(vi.mocked(confirmAction).mock.calls.map(([{ message }]) => message)).toEqual([
    expect.stringContaining('Payment (ref: 42) received'),
    'Your payment for Pro — ₹2,499.00 is still being confirmed.',
  ])
  expect(sent).toEqual([])

  endPayment(payment)
  await payments.desk.start(pro, 'creem')
  expect(sent.length).toBe(1)
  expect(payments.dialogs.value.length).toBe(1)
})

it('starts no checkout if the plan has come while the question stood open', async () => {
  const sent = fakeService(() => ({}))
  keepPayment({ by: 'card', reference: '7', name: 'Pro', sentAt: Date.now() })
  vi.mocked(confirmAction).mockImplementationOnce(() => {
    present = { ...PLANS, currentPlan: PRO }
    return Promise.resolve(true)
  })
  await payments.desk.start(pro, 'creem')
  expect(notify).toHaveBeenCalledExactlyOnceWith(
    'warning',
    expect.stringContaining('you are on Pro now'),
    expect.anything(),
  )
  expect(sent).toEqual([])
})

it('takes a mere wish for a plan for no payment', async () => {
  const sent = fakeService(() => ({ data: { mode: 's2s', payment: { plan_id: 3 } } }))
  const wish = { payment_method: null, payment_reference: null, requested_plan_name: 'Pro' }
  present = { ...PLANS, pending_request: wish }
  await payments.desk.start(pro, 'creem')
  await payments.desk.start({ ...pro, seen: present }, 'creem')
  expect(confirmAction).not.toHaveBeenCalled()
  expect(notify).not.toHaveBeenCalled()
  expect(sent).toHaveLength(2)

  // A claim may name only the way of its payment, or only the reference.
  for (const claim of [{ payment_method: 'upi' }, { payment_reference: '412345678901' }]) {
    present = { ...PLANS, pending_request: { ...wish, ...claim } }
    await payments.desk.start({ ...pro, seen: present }, 'creem')
  }
  expect(confirmAction).toHaveBeenCalledTimes(2)
  expect(sent).toHaveLength(2)
})

it('sends nobody to submit another reference while a claim waits', async () => {
  fakeService(() => ({}))
  keepPayment({ by: 'upi', reference: '3', name: 'Pro', sentAt: Date.now(), request: { plan_id: 3, upi_id: 'a@upi' } })
  showPayments()
  const messageFor = async (seen: PlanCatalogue) => {
    present = seen
    await payments.desk.start({ ...pro, seen }, 'creem')
    return vi.mocked(confirmAction).mock.lastCall?.[0].message
  }
  expect(await messageFor(PLANS)).toContain('submit that payment’s reference')
  const claimed = await messageFor({ ...PLANS, pending_request: { payment_method: 'upi', payment_reference: '42' } })
  expect(claimed).toContain('(ref: 42) received')
  expect(claimed).not.toContain('submit that payment’s reference')
})

it.each<[string, object, string]>([
  [
    'a provider’s page',
    { checkout_url: ADDRESS },
    'If you have paid for Pro · 3 Months already, your plan changes once that is confirmed.',
  ],
  [
    'a UPI app',
    { mode: 'upi', payment: { plan_id: 3, plan_name: 'Pro', term_label: '3 Months', amount: 6_747, upi_id: 'a@upi' } },
    'If you have paid for Pro · 3 Months — ₹6,747.00 by UPI, submit that payment’s reference instead, further up on this page.',
  ],
])('asks whoever may have paid on %s, until the plan is there', async (_, checkout, message) => {
  const sent = fakeService(() => ({ data: checkout }))
  await payments.desk.start(pro, 'creem')
  await payments.desk.start(starter, 'tagadapay')
  expect(vi.mocked(confirmAction).mock.calls).toEqual([[expect.objectContaining({ message })]])
  expect(sent).toHaveLength(1)

  // The arrival of another plan says nothing of this payment.
  present = { ...PLANS, currentPlan: STARTER }
  catalogue.value = present
  await payments.desk.start({ ...pro, seen: present }, 'tagadapay')
  expect(sent).toHaveLength(1)

  present = { ...PLANS, currentPlan: PRO }
  catalogue.value = present
  await payments.desk.start({ ...pro, seen: present }, 'tagadapay')
  expect(confirmAction).toHaveBeenCalledTimes(2)
  expect(sent).toHaveLength(2)
})

const BEGUN = 'Pro · 3 Months — ₹6,747.00'
it.each([
  ['OB-7', 'done', [{ by: 'zelvo', reference: 'OB-7', name: BEGUN }]],
  ['OB-7', 'cancelled', []],
  [
    'Call 0900 1234',
    'done',
    [
      { by: 'page', name: BEGUN },
      { by: 'zelvo', name: 'UPI payment' },
    ],
  ],
  // An address alone can’t tell that nothing was paid: the service is asked.
  [
    'pay',
    'cancelled',
    [
      { by: 'page', name: BEGUN },
      { by: 'zelvo', name: 'UPI payment' },
    ],
  ],
])('believes an address that calls the order %s %s only if the order was begun here', async (order, checkout, left) => {
  fakeService(() => ({ data: { checkout_url: `${ADDRESS}?order=OB-7` } }))
  await payments.desk.start(pro, 'zelvo')
  await zelvoPayment.resume?.(new URLSearchParams({ provider: 'zelvo', order, checkout }), payments.desk)
  expect(keptPayments()).toMatchObject(left)
  expect(vi.mocked(notify)).toHaveBeenCalledTimes(left.length ? 0 : 1)
})

it('names the one of two checkouts that was paid, and goes on asking about the other', async () => {
  let order = 'OB-7'
  fakeService(() => ({ data: { checkout_url: `https://checkout.creem.io/pay/${order}` } }))
  vi.mocked(confirmAction).mockResolvedValue(true)
  await payments.desk.start(pro, 'zelvo')
  order = 'OB-8'
  await payments.desk.start(starter, 'zelvo')
  order = 'OB-9'
  await payments.desk.start(pro, 'zelvo')
  // A checkout that can't open changes nothing about those before it.
  fakeService(() => ({ data: { checkout_url: 'https://creem.io.example/' } }))
  await payments.desk.start(pro, 'zelvo')
  await zelvoPayment.resume?.(new URLSearchParams({ provider: 'zelvo', order: 'OB-7' }), payments.desk)
  expect(keptPayments().map(({ by, name }) => `${by}: ${name}`)).toEqual([
    'page: Starter — ₹999.00',
    `page: ${BEGUN}`,
    `zelvo: ${BEGUN}`,
  ])
})

it('goes on with a checkout while the plans are loaded once more', async () => {
  const { request } = fakeMethods()
  const { load: loadPlans, catalogue: plans } = scope.run(usePlanCatalogue) ?? {}
  if (!loadPlans || !plans) throw new Error('No plans')
  const first = loadPlans()
  const second = loadPlans()
  await flushPromises()
  request(0).answer({ data: PLANS })
  await flushPromises()
  request(1).answer({ data: PLANS })
  expect(await Promise.all([first, second])).toEqual([true, true])
  expect(plans.value).toEqual(PLANS)
})
