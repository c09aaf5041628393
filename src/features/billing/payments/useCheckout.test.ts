import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, shallowRef, type EffectScope } from 'vue'
import { leaveFor as leave } from '@/shared/checkoutPage'
import { notify } from '@/shared/notify'
import { deferred } from '@/testing/deferred'
import { fakeMethods, fakeService, Refusal } from '@/testing/fakeService'
import { usePaymentDesk } from './usePaymentDesk'

vi.mock('@/shared/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/checkoutPage', async (original) => ({ ...(await original<object>()), leaveFor: vi.fn() }))

const ADDRESS = 'https://checkout.creem.io/pay/1'
const pro = { plan: { id: 3, name: 'Pro', cost: 2_499 }, term: { id: 31, label: '3 Months' } }
const starter = { plan: { id: 2, name: 'Starter', cost: 999 } }

const refresh = vi.fn(() => Promise.resolve(true))
const leaveFor = vi.mocked(leave)
let scope: EffectScope
let payments: ReturnType<typeof usePaymentDesk>

beforeEach(() => {
  vi.clearAllMocks()
  leaveFor.mockResolvedValue()
  vi.spyOn(console, 'error').mockReturnValue()
  scope = effectScope()
  const made = scope.run(() => usePaymentDesk({ catalogue: shallowRef(null), orderOf: (plan) => ({ plan }), refresh }))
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
  expect([payments.starting.value, refresh.mock.calls.length]).toEqual([3, 0])
  seen.resolve()
  await flushPromises()
  expect([payments.starting.value, refresh.mock.calls.length]).toEqual([null, 1])
})

it.each<[string, unknown, string]>([
  ['a refusal without a text', new Refusal(422), 'Checkout could not be started.'],
  ['a refusal', new Refusal(422, { message: 'Sold out.' }), 'Sold out.'],
  ['a failure', new Refusal(500), 'Failed to redirect to payment. Please try again.'],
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
  expect([leaveFor.mock.calls, payments.dialogs.value, payments.starting.value]).toEqual([[], [], null])
})

it('goes on with the last of several checkouts alone, and with none after the screen was left', async () => {
  const { request } = fakeMethods()
  const starts = [payments.desk.start(pro, 'creem'), payments.desk.start(starter, 'upi')]
  await flushPromises()
  request(1).answer({ data: { mode: 'upi', payment: { plan_id: 2, upi_id: 'orvix@upi' } } })
  request(0).answer({ data: { checkout_url: ADDRESS } })
  await Promise.all(starts)
  expect([leaveFor.mock.calls.length, payments.dialogs.value.length]).toEqual([0, 1])

  const last = payments.desk.start(pro, 'creem')
  await flushPromises()
  scope.stop()
  request(2).answer({ data: { checkout_url: ADDRESS } })
  await last
  expect(leaveFor).not.toHaveBeenCalled()
})
