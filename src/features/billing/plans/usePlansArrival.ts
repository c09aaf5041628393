import { tryOnScopeDispose } from '@vueuse/core'
import { nextTick, onMounted } from 'vue'
import { dropQuery } from '../payments/pageQuery'
import type { PaymentDesk } from '../payments/payment'
import { PAYMENT_WAYS } from '../payments/ways'

interface Arrival {
  desk: PaymentDesk
  load: () => Promise<unknown>
  choose: (planId: number, termId: number) => void
  /** Scrolls to a plan's card. */
  showPlan: (planId: number) => void
}

const numberIn = (query: URLSearchParams, name: string) => Number(query.get(name)) || 0

/**
 * Loads the plans when their screen opens. Then it shows the plan that the address names, and goes on with a payment
 * whose payer comes back, unless the screen has been left by then.
 */
export function usePlansArrival({ desk, load, choose, showPlan }: Arrival): void {
  let gone = false
  tryOnScopeDispose(() => (gone = true))

  async function showNamedPlan(query: URLSearchParams): Promise<void> {
    const plan = numberIn(query, 'plan')
    const term = numberIn(query, 'term')
    if (plan <= 0) return
    if (term > 0) choose(plan, term)
    dropQuery('plan', 'term')
    await nextTick()
    showPlan(plan)
  }

  onMounted(async () => {
    await load()
    if (gone) return
    const query = new URLSearchParams(window.location.search)
    await showNamedPlan(query)
    for (const way of PAYMENT_WAYS) {
      if (gone) return
      await way.resume?.(query, desk)
    }
  })
}
