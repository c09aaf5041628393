import { answerData, remoteCall } from '@/app/remoteCall'
import { plansIn } from '@/shared/catalogues/plans'
import { readFirst } from '@/shared/forms/changes'
import type { PlanList, SubscriptionPlan } from '@/types/plan'

export const fetchPlans = async () => plansIn(answerData<PlanList>(await remoteCall('admin', 'adminPlansList')))

/** The plan as it is by now, for what is asked about it or sent next. One that has gone stays as it was. */
export async function presentPlan(plan: SubscriptionPlan): Promise<SubscriptionPlan> {
  return (await readFirst(fetchPlans())).find(({ id }) => id === plan.id) ?? plan
}
