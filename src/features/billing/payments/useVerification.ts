import { tryOnScopeDispose, useTimeoutFn } from '@vueuse/core'
import { computed, ref } from 'vue'
import { failureBody, failureStatus, logFailure } from '@/shared/answers/failures'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { notify } from '@/shared/steps/notify'
import type { ZelvoPaymentStatus } from '@/types/billing'
import { FAILED, paymentState } from './paymentState'
import { endPayment, type ShownPayment } from './underWay'

export const CANCELLED = 'Payment cancelled — no money was deducted.'

const PAUSE = 5_000
const MOST_TRIES = 24
/** Statuses that the bank may change within minutes. They are asked about again. */
const OPEN = ['awaiting', 'review']
/**
 * Statuses with which no payment succeeds any more. With any other, also one that is new here, it still may, perhaps long
 * after the last check.
 */
const LOST = [...FAILED, 'not_found', 'refunded']

/** Asks what has become of a payment, at once and then again and again while that may change. */
export function useVerification(payment: ShownPayment, refresh: () => Promise<unknown>) {
  /** Whether the dialog is open. The payment is checked without it, too. */
  const open = ref(payment.isNew)
  const checking = ref(false)
  /** Whether another check follows by itself. */
  const isTrying = ref(true)
  const status = ref('')
  const told = ref(`Confirming your ${payment.by === 'zelvo' ? 'UPI ' : ''}payment with the bank…`)
  const isUnreachable = ref(false)
  /** The payment is decided. The dialog tells how, until it is closed. */
  const isOver = ref(false)
  let tries = 0
  let gone = false

  const timer = useTimeoutFn(() => void keepTrying(), PAUSE, { immediate: false })
  tryOnScopeDispose(() => (gone = true))

  const message = computed(() => {
    if (!isUnreachable.value) return told.value
    return `Could not reach the payment verifier. ${isTrying.value ? 'We will keep trying.' : 'Check again in a minute.'}`
  })

  function stop(): void {
    timer.stop()
    isTrying.value = false
  }

  async function grant(): Promise<void> {
    stop()
    open.value = false
    const isNews = endPayment(payment)
    await refresh()
    if (isNews) notify('positive', 'Payment verified. Your plan is active.')
  }

  /** Tells what became of the payment: in the dialog if it is open, or else in a notice. */
  function conclude(): void {
    stop()
    if (status.value === 'cancelled') open.value = false
    if (open.value) isOver.value = true
    else if (endPayment(payment)) {
      if (status.value === 'cancelled') notify('info', CANCELLED)
      else notify('warning', told.value)
    }
  }

  function close(): void {
    open.value = false
    if (isOver.value) endPayment(payment)
  }

  /** Shows an answer, and tells whether to ask again. */
  async function read(answer: ZelvoPaymentStatus): Promise<boolean> {
    isOver.value = false
    isUnreachable.value = false
    status.value = String(answer.status ?? '')
    told.value = answer.message || 'Payment is still being verified.'
    if (answer.granted === true) await grant()
    else if (LOST.includes(status.value)) conclude()
    else if (status.value === 'captured') stop()
    return answer.granted !== true && OPEN.includes(status.value)
  }

  function fail(error: unknown): boolean {
    logFailure(error, 'Failed to verify the payment')
    isUnreachable.value = failureStatus(error) !== 422
    if (isUnreachable.value) return true
    told.value = failureBody(error)?.message || 'Could not verify this payment.'
    conclude()
    return false
  }

  async function check(): Promise<boolean> {
    if (checking.value) return true
    const sameSession = sessionGuard()
    checking.value = true
    try {
      const answer = await paymentState(payment)
      // A payment that has arrived is told even after the payer has left the screen.
      if (!sameSession() || (gone && answer.granted !== true)) return false
      return await read(answer)
    } catch (error) {
      if (gone || !sameSession()) return false
      return fail(error)
    } finally {
      checking.value = false
    }
  }

  async function keepTrying(): Promise<void> {
    const isOpen = await check()
    if (gone) return
    if (!isOpen || tries === MOST_TRIES) return stop()
    tries += 1
    timer.start()
  }

  void keepTrying()
  return { open, close, checking, isTrying, isOver, status, message, check }
}
