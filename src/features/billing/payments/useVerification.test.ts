import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { ZelvoPaymentStatus } from '@/types/billing'
import { endPayment, expectPlan, hasArrived, keepPayment } from './underWay'
import { useVerification } from './useVerification'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const refresh = vi.fn(() => Promise.resolve())
let scope: EffectScope

const payment = { by: 'zelvo', reference: 'OB-7', name: 'UPI, OB-7', sentAt: Date.now() } as const

/** Verifies a payment. The service gives the `answers` one after the other, and the last one again and again. */
function begin(...answers: (ZelvoPaymentStatus | Refusal)[]) {
  keepPayment(payment)
  const sent = fakeService(() => {
    const answer = answers[Math.min(sent.length, answers.length) - 1]
    return answer instanceof Refusal ? answer : { data: answer }
  })
  scope = effectScope()
  const verified = scope.run(() => useVerification({ ...payment, isNew: true }, refresh))
  if (!verified) throw new Error('No payment')
  return { payment: verified, sent }
}

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  return () => {
    scope.stop()
    vi.useRealTimers()
  }
})

const wait = async (seconds: number) => {
  await vi.advanceTimersByTimeAsync(seconds * 1_000)
  await flushPromises()
}

it('asks 25 times within two minutes, and leaves the dialog open', async () => {
  const { payment, sent } = begin({ status: 'awaiting' })
  await wait(0)
  expect(sent.map(({ body }) => body)).toEqual([{ method: 'syncZelvoPlanPayment', order: 'OB-7' }])
  await wait(600)
  expect(sent).toHaveLength(25)
  expect(payment.open.value).toBe(true)
  expect(payment.isTrying.value).toBe(false)
  expect(payment.status.value).toBe('awaiting')
  await payment.check()
  await wait(60)
  expect(sent).toHaveLength(26)
})

it('promises another try only while one follows, and tells of a grant after the dialog was closed', async () => {
  const { payment } = begin(new Refusal(503), new Refusal(503), { granted: true, status: 'paid' })
  await wait(0)
  expect(payment.message.value).toBe('Could not reach the payment verifier. We will keep trying.')
  payment.open.value = false
  await wait(10)
  expect(refresh).toHaveBeenCalledOnce()
  expect(notify).toHaveBeenCalledWith('positive', 'Payment verified. Your plan is active.')

  const lost = begin(new Refusal(503)).payment
  await wait(600)
  expect(lost.message.value).toBe('Could not reach the payment verifier. Check again in a minute.')
})

it.each<[ZelvoPaymentStatus | Refusal, string, boolean]>([
  [{ status: 'cancelled' }, 'Payment is still being verified.', false],
  [{ status: 'expired', message: 'Too late.' }, 'Too late.', true],
  [{ status: 'pending' }, 'Payment is still being verified.', true],
  [{ status: 'captured' }, 'Payment is still being verified.', true],
  [new Refusal(422, { message: 'Not your order.' }), 'Not your order.', true],
  [new Refusal(422), 'Could not verify this payment.', true],
])('asks no more after the answer %o', async (answer, message, isOpen) => {
  const { payment, sent } = begin(answer)
  await wait(60)
  expect(sent).toHaveLength(1)
  expect(payment.message.value).toEqual(message)
  expect(payment.open.value).toEqual(isOpen)
  expect(payment.isTrying.value).toBe(false)
  expect(refresh).not.toHaveBeenCalled()
})

it('asks no more once the screen was left, and tells of a payment that has arrived by then', async () => {
  const { sent } = begin({ status: 'awaiting' })
  scope.stop()
  await wait(60)
  expect(sent).toHaveLength(1)
  begin({ granted: true })
  scope.stop()
  await wait(0)
  expect(notify).toHaveBeenCalledExactlyOnceWith('positive', 'Payment verified. Your plan is active.')
})

it.each<[string, ZelvoPaymentStatus, string[], boolean]>([
  ['granted', { granted: true }, ['positive: Payment verified. Your plan is active.'], true],
  ['cancelled', { status: 'cancelled' }, ['info: Payment cancelled — no money was deducted.'], true],
  ['refused', { status: 'failed', message: 'No money.' }, ['warning: No money.'], true],
  ['taken, but not granted yet', { status: 'captured' }, [], false],
  ['in a state that is new here', { status: 'settling' }, [], false],
])('tells a payer who has closed the dialog that the payment is %s', async (_, answer, told, isDecided) => {
  const { payment: verified } = begin({ status: 'awaiting' }, answer)
  await wait(0)
  verified.close()
  await wait(5)
  expect(vi.mocked(notify).mock.calls.map(([type, text]) => `${type}: ${text}`)).toEqual(told)
  expect(endPayment(payment)).toBe(!isDecided)
})

it('goes on with a payment that is open again after all', async () => {
  const { payment: verified } = begin({ status: 'failed' }, { status: 'awaiting' })
  await wait(0)
  await verified.check()
  verified.close()
  expect(endPayment(payment)).toBe(true)
})

it('learns from the plan what became of a charge that has no receipt', async () => {
  const plan = { id: 3, name: 'Pro', cost: 2_499 }
  const until = (expires_at: string) => ({ plans: [plan], currentPlan: plan, subscription: { expires_at } })
  let present = until('2026-04-14')
  fakeService(() => ({ data: present }))
  const charge = { ...payment, by: 'card', reference: 'Pro', expected: expectPlan(3, present), isNew: false } as const
  keepPayment(charge)
  scope = effectScope()
  scope.run(() => useVerification(charge, refresh))
  await wait(0)
  expect(notify).not.toHaveBeenCalled()
  present = until('2026-05-14')
  await wait(5)
  expect(notify).toHaveBeenCalledWith('positive', 'Payment verified. Your plan is active.')
  expect(endPayment(charge)).toBe(false)
})

it.each<[string, string | undefined, boolean, string[]]>([
  ['pending', undefined, false, []],
  ['brought about by another card', 'pending', true, []],
  ['paid, but without the plan', 'paid', false, []],
  ['paid', 'paid', true, ['Payment verified. Your plan is active.']],
  ['without a receipt', undefined, true, ['Payment verified. Your plan is active.']],
  ['refused', 'refused', false, ['Your card payment failed. Please try again.']],
])('learns from plan and receipt that a charge is %s', async (_, status, hasPlan, told) => {
  const plan = { id: 3, name: 'Pro', cost: 2_499 }
  const invoices = status ? [{ id: 812, status }] : []
  const currentPlan = hasPlan ? plan : null
  const sent = fakeService(({ body }) => {
    if (JSON.stringify(body).includes('listInvoices')) return { data: { invoices } }
    return { data: { plans: [plan], currentPlan } }
  })
  const expected = expectPlan(3, { plans: [plan], currentPlan: null })
  const charge = { ...payment, by: 'card', reference: '812', expected, isNew: false } as const
  keepPayment(charge)
  scope = effectScope()
  scope.run(() => useVerification(charge, refresh))
  await wait(600)
  expect(sent).toHaveLength(told.length ? 2 : 50)
  expect(vi.mocked(notify).mock.calls.map(([, text]) => text)).toEqual(told)
  endPayment(charge)
})

it('takes a renewal for done once it is paid, where the plan tells no end', () => {
  const plan = { id: 3, name: 'Pro', cost: 2_499 }
  const present = { plans: [plan], currentPlan: plan }
  const renewal = { ...payment, by: 'card', expected: expectPlan(3, present) } as const
  expect(hasArrived(renewal, present)).toBe(false)
  expect(hasArrived({ ...renewal, isPaid: true }, present)).toBe(true)
})
