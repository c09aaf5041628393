import { ref } from 'vue'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import type { PlanCatalogue, PlanOnOffer } from '@/types/billing'
import type { Order } from '../payments/payment'
import { termOf } from './catalogue'
import { fetchPlans } from './fetchPlans'

const FAILED = 'Failed to load plans'

/** The plans on offer, what the user has, and the term that is chosen for each plan. */
export function usePlanCatalogue() {
  /** Term ids by plan id, as far as they were chosen since the plans were last opened anew. */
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
    failureText: () => FAILED,
    label: FAILED,
  })

  let newest = Promise.resolve(false)
  /** One that is overtaken ends with the newest: its caller, too, waits for the plans as they are by now. */
  function load(options?: { silent?: boolean }): Promise<boolean> {
    const own: Promise<boolean> = loadOnce(options).then((isLoaded) => (newest === own ? isLoaded : newest))
    newest = own
    return own
  }

  const orderOf = (plan: PlanOnOffer): Order => ({ plan, term: termOf(plan, chosen.value[plan.id]), seen: data.value })
  const choose = (planId: number, termId: number) => (chosen.value = { ...chosen.value, [planId]: termId })

  const forgetChoice = () => (chosen.value = {})

  return { catalogue: data, loading, failed, load, orderOf, choose, forgetChoice }
}
