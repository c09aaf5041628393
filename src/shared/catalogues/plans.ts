import { toNumber } from '@/shared/formats/formatters'
import type { PlanList, SubscriptionPlan } from '@/types/plan'

/** The plans in an answer, which is a list or holds one. */
export function plansIn<Plan extends SubscriptionPlan>(list?: PlanList<Plan> | null): Plan[] {
  const plans = Array.isArray(list) ? list : list?.plans
  return Array.isArray(plans) ? plans : []
}

/** The price of one period, in rupees. */
export const costOf = ({ cost }: Pick<SubscriptionPlan, 'cost'>) => toNumber(cost)

export const isPaid = (plan: Pick<SubscriptionPlan, 'cost'>) => costOf(plan) > 0

/** Whether the plan is on offer. A plan without a status counts as offered. */
export const isActive = ({ status }: Pick<SubscriptionPlan, 'status'>) => Boolean(status ?? true)
