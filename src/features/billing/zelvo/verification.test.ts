import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { notify } from '@/shared/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { ZelvoPaymentStatus } from '@/types/billing'
import { useVerification } from './useVerification'

vi.mock('@/shared/notify', () => ({ notify: vi.fn() }))

const refresh = vi.fn(() => Promise.resolve())
let scope: EffectScope

/** `answers` one after the other; the last one again and again. */
function begin(...answers: (ZelvoPaymentStatus | Refusal)[]) {
  const sent = fakeService(() => {
    const answer = answers[Math.min(sent.length, answers.length) - 1]
    return answer instanceof Refusal ? answer : { data: answer }
  })
  scope = effectScope()
  const payment = scope.run(() => useVerification('OB-7', refresh))
  if (!payment) throw new Error('No payment')
  return { payment, sent }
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
  expect([payment.open.value, payment.isTrying.value, payment.status.value]).toEqual([true, false, 'awaiting'])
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
])('ends with %o', async (answer, message, isOpen) => {
  const { payment, sent } = begin(answer)
  await wait(60)
  expect(sent).toHaveLength(1)
  expect([payment.message.value, payment.open.value, payment.isTrying.value]).toEqual([message, isOpen, false])
  expect(refresh).not.toHaveBeenCalled()
})

it('asks no more once the screen was left, also when an answer comes after that', async () => {
  const { sent } = begin({ status: 'awaiting' })
  scope.stop()
  await wait(60)
  expect(sent).toHaveLength(1)
})
