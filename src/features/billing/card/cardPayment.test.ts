import { flushPromises } from '@vue/test-utils'
import { AxiosError } from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, shallowRef, type EffectScope } from 'vue'
import { endSession } from '@/shared/loads/sessionGuard'
import { leaveFor } from '@/shared/outside/leaveFor'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify, passingNotice } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { Refusal, fakeService } from '@/testing/fakeService'
import type { CardPaymentIntent, PlanCatalogue } from '@/types/billing'
import type { PaymentDesk } from '../payments/payment'
import { endArrived, endPayment, keepPayment, keptPayments, paymentsUnderWay } from '../payments/underWay'
import { missingIn, withSlash } from './card'
import { useCardPayment } from './useCardPayment'

const takeBack = vi.hoisted(() => vi.fn())
vi.mock('@/shared/steps/notify', async (original) => ({
  ...(await original<object>()),
  notify: vi.fn(),
  passingNotice: vi.fn(() => takeBack),
}))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn(() => Promise.resolve(false)) }))
vi.mock('@/shared/outside/leaveFor', () => ({ leaveFor: vi.fn(() => Promise.resolve()) }))

const CARD = { number: '4242 4242 4242 4242', expiry: '12/28', cvc: '123', name: ' Meera K ' }

it.each([
  [{}, []],
  [{ number: '4242 4242 4242' }, []],
  [{ number: '4242 4242 424' }, ['card number']],
  [{ expiry: '1/28' }, ['expiry (MM/YY)']],
  [{ expiry: '12 / 2028' }, []],
  [{ expiry: withSlash('1228') }, []],
  [{ cvc: ' 12 ', name: ' M ' }, ['CVC', 'name on card']],
])('finds missing in a card with %j: %j', (part, missing) => expect(missingIn({ ...CARD, ...part })).toEqual(missing))

let scope: EffectScope
const close = vi.fn()
const refresh = vi.fn(() => Promise.resolve(true))
const told = () =>
  [notify, passingNotice].flatMap((tell) => vi.mocked(tell).mock.calls.map(([type, text]) => `${type}: ${text}`))

const PLANS: PlanCatalogue = { plans: [{ id: 3, name: 'Pro', cost: 2_499 }] }
const catalogue = shallowRef<PlanCatalogue | null>(null)
const order = { plan: { id: 3, name: 'Pro', cost: 2_499 }, seen: PLANS }
const desk: PaymentDesk = {
  catalogue,
  orderOf: () => order,
  load: () => Promise.resolve(true),
  refresh,
  start: () => Promise.resolve(),
  show: () => undefined,
}

function begin(intent: Partial<CardPaymentIntent> = {}) {
  scope = effectScope()
  const given = { intent: { plan_id: 3, invoice_id: 812, ...intent }, name: 'Pro', order, desk, close }
  const payment = scope.run(() => useCardPayment(given))
  if (!payment) throw new Error('No payment')
  Object.assign(payment.card, CARD)
  return payment
}

beforeEach(() => {
  vi.clearAllMocks()
  localStorage.clear()
  catalogue.value = PLANS
  vi.spyOn(console, 'error').mockReturnValue()
  window.createCardTokeniser = () => ({
    tokenise: ({ number }) => Promise.resolve({ authentication: { scaRequired: true }, number }),
    createToken: (_, vault) => Promise.resolve(`token by ${vault}`),
  })
})

it('charges a token, with what is known of the order', async () => {
  const sent = fakeService(() => ({ data: { status: 'succeeded' } }))
  await begin({ invoice_id: null }).pay()
  await begin({ plan_term_id: 31, invoice_id: null, variant_id: 'v' }).pay()
  const common = {
    method: 'processTagadapayPlanPayment',
    plan_id: 3,
    tagada_token: 'token by basistheory',
    sca_required: true,
    sca_context: { scaRequired: true },
    return_url: 'http://localhost:3000/?checkout=success&provider=tagadapay',
  }
  expect(sent.map(({ body }) => body)).toEqual([common, { ...common, plan_term_id: 31, variant_id: 'v' }])
})

const NO_ANSWER = new AxiosError('Network Error', 'ERR_NETWORK')
/** After a refusal the dialog stays for another try. */
const IS_REFUSED = false
/** While the outcome is open, the plans' screen shows the payment in the dialog's place. */
const IS_UNDER_WAY = true

it.each<[string, unknown, string, boolean]>([
  ['a success that the plan doesn’t show yet', { status: 'succeeded' }, 'positive: Payment successful.', IS_UNDER_WAY],
  ['a wait', { status: 'pending', message: 'Soon.' }, 'info: Soon.', IS_UNDER_WAY],
  ['a refusal', { status: 'declined' }, 'negative: Payment failed. Please try another card.', IS_REFUSED],
  [
    'a bank without an address',
    { status: 'requires_action', redirect_url: '' },
    'negative: Payment failed. Please try another card.',
    IS_REFUSED,
  ],
  ['a refusal by status', new Refusal(400), 'negative: Payment failed. Please try again.', IS_REFUSED],
  ['a failure with a reason', new Refusal(422, { message: 'Too late.' }), 'negative: Too late.', IS_REFUSED],
  ['no answer', NO_ANSWER, 'warning: The service did not answer', IS_UNDER_WAY],
  ['a failure on the way', new Refusal(504), 'warning: The service did not answer', IS_UNDER_WAY],
  [
    'a failure of the service',
    new Refusal(500, { message: 'Oops' }),
    'warning: The service failed ("Oops"), so your payment may have gone through.',
    IS_UNDER_WAY,
  ],
  ['an answer that tells nothing', {}, 'warning: The service did not answer', IS_UNDER_WAY],
])('tells the truth after %s', async (_, answer, notice, isUnderWay) => {
  fakeService(() => (answer instanceof AxiosError ? Promise.reject(answer) : answer))
  const payment = begin()
  await payment.pay()
  expect(told()).toEqual([expect.stringContaining(notice)])
  expect(close.mock.calls.length > 0).toBe(isUnderWay)
  expect(paymentsUnderWay.value.length > 0).toBe(isUnderWay)
  expect(refresh).toHaveBeenCalledOnce()
  expect(takeBack).not.toHaveBeenCalled()
  for (const shown of paymentsUnderWay.value) endPayment(shown)
  await flushPromises()
  // Once the outcome is known, the warning is taken away.
  expect(takeBack).toHaveBeenCalledTimes(vi.mocked(passingNotice).mock.calls.length)
  expect(payment.paying.value).toBe(false)
  expect(payment.card.number).toEqual(CARD.number)
})

it('asks before it charges what another tab has begun to pay while the provider took its time', async () => {
  const sent = fakeService(() => ({ data: { status: 'pending' } }))
  const other = begin({ invoice_id: 811 })
  const here = begin()
  const tokeniser = window.createCardTokeniser?.('development')
  const token = deferred<string>()
  window.createCardTokeniser = () => ({ ...tokeniser, createToken: () => token.promise })
  const paying = here.pay()
  await flushPromises()
  window.createCardTokeniser = () => ({ ...tokeniser })
  await other.pay()
  token.resolve('late token')
  await paying
  expect(vi.mocked(confirmAction).mock.lastCall?.[0].message).toBe('Your payment for Pro is still being confirmed.')
  expect(sent).toHaveLength(1)
})

it('asks once about another payment, however many cards are refused after it', async () => {
  const sent = fakeService(() => ({ data: { status: 'declined' } }))
  const { pay } = begin()
  keepPayment({ by: 'card', reference: '811', name: 'Pro', sentAt: Date.now() })
  vi.mocked(confirmAction).mockResolvedValueOnce(true)
  await pay()
  await pay()
  expect(sent).toHaveLength(2)
  expect(confirmAction).toHaveBeenCalledOnce()

  keepPayment({ by: 'card', reference: '810', name: 'Starter', sentAt: Date.now() })
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  await pay()
  expect(sent).toHaveLength(2)
})

it('forgets a charge that has succeeded once the plan is there', async () => {
  fakeService(() => ({ data: { status: 'succeeded' } }))
  refresh.mockImplementationOnce(() => {
    endArrived({ ...PLANS, currentPlan: order.plan })
    return Promise.resolve(true)
  })
  await begin().pay()
  await flushPromises()
  expect(close.mock.calls.length).toBe(1)
  expect(keptPayments()).toEqual([])
  expect(paymentsUnderWay.value).toEqual([])
})

it('stays busy until the page is seen again after the bank', async () => {
  const bank = deferred<void>()
  vi.mocked(leaveFor).mockReturnValueOnce(bank.promise)
  fakeService(() => ({ data: { status: 'requires_action', redirect_url: 'https://bank.example/3ds' } }))
  const payment = begin()
  void payment.pay()
  await flushPromises()
  expect(leaveFor).toHaveBeenCalledWith('https://bank.example/3ds')
  expect(payment.paying.value).toBe(true)
  expect(close.mock.calls.length).toBe(0)
  bank.resolve()
  await flushPromises()
  expect(payment.paying.value).toBe(false)
  expect(close.mock.calls.length).toBe(1)
  expect(refresh.mock.calls.length).toBe(1)
})

it('asks nothing about a payment that was decided on the page to which the bank led back', async () => {
  vi.mocked(leaveFor).mockImplementationOnce(() => {
    keptPayments().forEach(endPayment)
    return Promise.resolve()
  })
  fakeService(() => ({ data: { status: 'requires_action', redirect_url: 'https://bank.example/3ds' } }))
  await begin().pay()
  expect(told()).toEqual([])
  expect(close.mock.calls.length).toBe(1)
  expect(refresh.mock.calls.length).toBe(1)
})

it('charges nothing after the screen was left, and tells what became of a charge that was sent', async () => {
  const answer = deferred<unknown>()
  const sent = fakeService(() => answer.promise)
  const payment = begin()
  void payment.pay()
  scope.stop()
  await flushPromises()
  expect(sent.length).toBe(0)
  expect(payment.card.number).toBe('')

  /** Tells whether the page may be closed without a question. */
  const mayClose = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  void begin().pay()
  await flushPromises()
  scope.stop()
  expect(mayClose()).toBe(false)
  answer.resolve({ data: { status: 'succeeded' } })
  await flushPromises()
  expect(told()).toEqual(['positive: Payment successful.'])
  expect(mayClose()).toBe(true)
})

it('tells once what became of a charge that was asked about meanwhile', async () => {
  const answer = deferred<unknown>()
  fakeService(() => answer.promise)
  void begin().pay()
  await flushPromises()
  expect(endPayment({ by: 'card', reference: '812' })).toBe(true)
  answer.resolve({ data: { status: 'succeeded' } })
  await flushPromises()
  expect(told()).toEqual([])
  expect(close.mock.calls.length).toBe(1)
})

it('tells nobody of a charge after the payer’s session has ended', async () => {
  const answer = deferred<unknown>()
  fakeService(() => answer.promise)
  void begin().pay()
  await flushPromises()
  endSession()
  answer.resolve({ data: { status: 'succeeded' } })
  await flushPromises()
  expect(told()).toEqual([])
})

it('says that nothing was charged where the session has ended first', async () => {
  const sent = fakeService(() => ({}))
  const paying = begin().pay()
  endSession()
  await paying
  expect(told()).toEqual(['negative: Your session had ended, so your last step was not done.'])
  expect(sent).toHaveLength(0)
})

it('shows and logs no failure that quotes the card', async () => {
  window.createCardTokeniser = () => ({
    tokenise: () => Promise.reject(new Error('4242424242424242 (123) is no card')),
    createToken: () => Promise.resolve(''),
  })
  await begin().pay()
  expect(told()).toEqual(['negative: ••• (•••) is no card'])
  expect(JSON.stringify(vi.mocked(console.error).mock.calls.flat().map(String))).not.toMatch(/4242|123/)
})

it.each([undefined, () => ({})])('says so when there is no tokeniser', async (create) => {
  window.createCardTokeniser = create
  await begin().pay()
  expect(told()).toEqual(['negative: Payment SDK is unavailable. Please try again later.'])
  expect(close).not.toHaveBeenCalled()
})

it('charges nothing once the plan was paid for in another tab', async () => {
  const sent = fakeService(() => ({}))
  catalogue.value = { ...PLANS, currentPlan: order.plan }
  await begin().pay()
  expect(sent).toEqual([])
  expect(told()).toEqual([expect.stringContaining('you are on Pro now')])
})
