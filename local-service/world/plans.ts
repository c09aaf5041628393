import type { PlanLimits } from '@/types/plan'

export interface Plan {
  id: number
  name: string
  cost: number
  validityInDays: number
  maxBotLimit: number | null
  isLiveAllowed: boolean
  limit: PlanLimits | null
}

const limits = (scale: number): PlanLimits => ({
  allowedLot: 2 * scale,
  maxOrderExecute: 10 * scale,
  maxBudgetForBotAction: 100_000 * scale,
  maxBudgetPerScript: 50_000 * scale,
  allowedOpenPosition: 10 * scale,
  maxSlipPercentage: 20,
})

export const PLANS: readonly Plan[] = [
  { id: 1, name: 'Free', cost: 0, validityInDays: 30, maxBotLimit: 2, isLiveAllowed: false, limit: limits(1) },
  { id: 2, name: 'Starter', cost: 999, validityInDays: 30, maxBotLimit: 5, isLiveAllowed: false, limit: limits(2) },
  { id: 3, name: 'Pro', cost: 2_499, validityInDays: 30, maxBotLimit: 15, isLiveAllowed: true, limit: limits(5) },
  {
    id: 4,
    name: 'Enterprise',
    cost: 24_999,
    validityInDays: 365,
    maxBotLimit: null,
    isLiveAllowed: true,
    limit: null,
  },
]

/** Who has bought nothing is on the first plan. */
export const planOf = (id: number | null): Plan | null => PLANS.find((plan) => plan.id === (id ?? 1)) ?? null
