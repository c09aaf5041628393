import { ref } from 'vue'
import { always } from '@/shared/answers/failures'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import type { PlanCatalogue, PlanOnOffer } from '@/types/billing'
import type { Order } from '../payments/payment'
import { termOf } from './catalogue'
import { fetchPlans } from './fetchPlans'

const FAILED = 'Failed to load plans'

/** The plans on offer, what the user has, and the term that is chosen for each plan. */
export function usePlanCatalogue() {
  /** The chosen term's id, by plan id. A plan that is missing here is offered for its usual term. */
  const chosen = ref<Partial<Record<number, number>>>({})
  useKeptChoice('plan terms', chosen)

  const {
    data,
    loading,
    failed,
    load: loadOnce,
  } = useLoad<PlanCatalogue | null>(fetchPlans, {
    initial: null,
    immediate: false,
    report: 'notice',
    failureText: always(FAILED),
    label: FAILED,
  })

  let newest = Promise.resolve(false)
  /**
   * Loads the plans. A load that is overtaken by a newer one ends together with it, so that each caller goes on with
   * the newest plans.
   */
  function load(options?: { silent?: boolean }): Promise<boolean> {
    const own: Promise<boolean> = loadOnce(options).then((isLoaded) => (newest === own ? isLoaded : newest))
    newest = own
    return own
  }

  const orderOf = (plan: PlanOnOffer): Order => ({ plan, term: termOf(plan, chosen.value[plan.id]), seen: data.value })

  function choose(planId: number, termId: number): void {
    chosen.value = { ...chosen.value, [planId]: termId }
  }

  function forgetChoice(): void {
    chosen.value = {}
  }

  return { catalogue: data, loading, failed, load, orderOf, choose, forgetChoice }
}
