import { tryOnScopeDispose } from '@vueuse/core'
import { ref } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { apiErrorMessage, failureBody, failureStatus, logFailure } from '@/shared/answers/failures'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { notify } from '@/shared/steps/notify'
import { hold, release } from '@/shared/steps/records'
import type { CheckoutStart } from '@/types/billing'
import { mayPay } from './mayPay'
import type { Order, PaymentDesk } from './payment'
import { PAYMENT_WAYS } from './ways'

/**
 * Starts checkouts. Of two that were started one after the other, only the later goes on. `desk` is a function because
 * the desk holds the `start` that is made here.
 */
export function useCheckout(desk: () => PaymentDesk) {
  /** The id of the plan whose checkout is being started. */
  const starting = ref<number | null>(null)
  const begin = newestOnly()
  tryOnScopeDispose(begin)

  async function start(order: Order, provider: string): Promise<void> {
    const { plan, term } = order
    if (starting.value === plan.id) return
    const isWanted = begin()
    starting.value = plan.id
    // Neither the screen nor the page may begin anew before the checkout goes on.
    const held = [`checkout ${plan.id}`]
    hold(held, { isRunning: true })
    try {
      if (!(await mayPay(order, desk(), isWanted))) return
      const answer = await remoteCall('users', 'startPlanCheckout', {
        plan_id: plan.id,
        ...(term && { plan_term_id: term.id }),
        provider,
      })
      if (isWanted()) await goOn(answerData(answer) ?? {}, order, provider)
    } catch (error) {
      if (!isWanted()) return
      logFailure(error, 'Failed to start checkout')
      notify('negative', failureText(error))
      void desk().load()
    } finally {
      release(held)
      if (isWanted()) starting.value = null
    }
  }

  async function goOn(checkout: CheckoutStart, order: Order, provider: string): Promise<void> {
    for (const way of PAYMENT_WAYS) {
      const isTaken = await way.begin?.(checkout, desk(), order, provider)
      if (isTaken) return
    }
    throw new Error('Missing checkout URL')
  }

  return { starting, start }
}

function failureText(error: unknown): string {
  if (failureStatus(error) === 422) return failureBody(error)?.message || 'Checkout could not be started.'
  return apiErrorMessage(error, 'Failed to redirect to payment. Please try again.')
}
