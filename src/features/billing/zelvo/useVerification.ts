import { tryOnScopeDispose, useTimeoutFn } from '@vueuse/core'
import { computed, ref } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { failureBody, failureStatus, logFailure } from '@/shared/failures'
import { notify } from '@/shared/notify'
import { sessionGuard } from '@/shared/sessionGuard'
import type { ZelvoPaymentStatus } from '@/types/billing'

export const CANCELLED = 'Payment cancelled — no money was deducted.'

const PAUSE = 5_000
const MOST_TRIES = 24
/** What the bank may still change. */
const OPEN = ['awaiting', 'review']
const FINAL = ['expired', 'not_found', 'captured']

/** Asks whether a payment is verified, at once and then again and again while it may still become so. */
export function useVerification(order: string, refresh: () => Promise<unknown>) {
  /** The dialog. Without it the questions go on. */
  const open = ref(true)
  const checking = ref(false)
  /** Whether another question follows by itself. */
  const isTrying = ref(true)
  const status = ref('')
  const told = ref('Confirming your UPI payment with the bank…')
  const isUnreachable = ref(false)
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

  function end(): void {
    stop()
    open.value = false
  }

  async function grant(): Promise<void> {
    end()
    await refresh()
    notify('positive', 'Payment verified. Your plan is active.')
  }

  /** Tells whether to ask again. */
  async function read(answer: ZelvoPaymentStatus): Promise<boolean> {
    isUnreachable.value = false
    status.value = String(answer.status ?? '')
    told.value = answer.message || 'Payment is still being verified.'
    if (answer.granted === true) await grant()
    else if (status.value === 'cancelled') {
      end()
      notify('info', CANCELLED)
    } else if (FINAL.includes(status.value)) stop()
    return answer.granted !== true && OPEN.includes(status.value)
  }

  function fail(error: unknown): boolean {
    logFailure(error, 'Failed to verify the payment')
    isUnreachable.value = failureStatus(error) !== 422
    if (!isUnreachable.value) told.value = failureBody(error)?.message || 'Could not verify this payment.'
    return isUnreachable.value
  }

  async function check(): Promise<boolean> {
    if (checking.value) return true
    const sameSession = sessionGuard()
    checking.value = true
    try {
      const answer = answerData<ZelvoPaymentStatus>(await remoteCall('users', 'syncZelvoPlanPayment', { order })) ?? {}
      // A payment that has arrived is told wherever the payer is by now.
      return sameSession() && (!gone || answer.granted === true) && (await read(answer))
    } catch (error) {
      return !gone && sameSession() && fail(error)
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
  return { open, checking, isTrying, status, message, check }
}
