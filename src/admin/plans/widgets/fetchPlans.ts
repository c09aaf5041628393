import { answerData, remoteCall } from '@/app/remoteCall'
import { plansIn } from '@/shared/catalogues/plans'
import { readFirst } from '@/shared/forms/changes'
import type { SubscriptionPlan } from '@/types/plan'

export const fetchPlans = async () => plansIn(answerData(await remoteCall('admin', 'adminPlansList')))

/**
 * Reads a plan again before a question about it or a change of it. A plan that has gone is returned as it was given.
 */
export async function presentPlan(plan: SubscriptionPlan): Promise<SubscriptionPlan> {
  return (await readFirst(fetchPlans())).find(({ id }) => id === plan.id) ?? plan
}
