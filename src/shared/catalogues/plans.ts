import { toNumber } from '@/shared/formats/formatters'
import type { PlanList, SubscriptionPlan } from '@/types/plan'

/** An answer of any other form holds no plans. */
export function plansIn<Plan extends SubscriptionPlan>(list?: PlanList<Plan> | null): Plan[] {
  const plans = Array.isArray(list) ? list : list?.plans
  return Array.isArray(plans) ? plans : []
}

/** Of one period, in rupees. The service sends numbers and texts. */
export const costOf = ({ cost }: Pick<SubscriptionPlan, 'cost'>) => toNumber(cost)

export const isPaid = (plan: Pick<SubscriptionPlan, 'cost'>) => costOf(plan) > 0

/** Whether it can be taken. A plan that doesn't tell can. */
export const isActive = ({ status }: Pick<SubscriptionPlan, 'status'>) => Boolean(status ?? true)
