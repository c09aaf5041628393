import type { PlanLimits, PlanTerm, SubscriptionPlan } from '@/types/plan'
import type { PlanSettings } from '@/types/remote/admin/plans'
import type { World } from './world'

export interface Plan extends PlanSettings {
  id: number
  productId: string | null
  /** The plan that has taken this one's place at a new price, and the day on which this one ends. */
  replaced: { by: Plan; endsAt: string } | null
}

const limits = (scale: number): PlanLimits => ({
  allowedLot: 2 * scale,
  maxOrderExecute: 10 * scale,
  maxBudgetForBotAction: 100_000 * scale,
  maxBudgetPerScript: 50_000 * scale,
  allowedOpenPosition: 10 * scale,
  maxSlipPercentage: 20,
})

const USUAL: readonly (Partial<PlanSettings> & Pick<PlanSettings, 'name' | 'cost'>)[] = [
  { name: 'Free', cost: 0, maxBotLimit: 2, limit: limits(1) },
  { name: 'Starter', cost: 999, maxBotLimit: 5, limit: limits(2) },
  { name: 'Pro', cost: 2_499, maxBotLimit: 15, isLiveAllowed: true, limit: limits(5) },
  { name: 'Enterprise', cost: 24_999, validityInDays: 365, isLiveAllowed: true },
  { name: 'Festival Offer', cost: 499, validityInDays: 7, maxBotLimit: 3, limit: limits(1), status: false },
]

export const productIdOf = (planId: number) => `prod_orvix_${planId}`

export const usualPlans = (): Plan[] =>
  USUAL.map((settings, place) => ({
    id: place + 1,
    validityInDays: 30,
    maxBotLimit: null,
    isLiveAllowed: false,
    status: true,
    productId: ['Starter', 'Pro'].includes(settings.name) ? productIdOf(place + 1) : null,
    replaced: null,
    ...settings,
  }))

export const planWith = ({ plans }: World, id: number | null) => plans.find((plan) => plan.id === id) ?? null

/** The plan with this id. A person who has bought none, so that the id is null, is on the first plan. */
export const planOf = (world: World, id: number | null) => planWith(world, id ?? 1)

const TERMS = [
  { label: '1 Month', months: 1, savings: 0 },
  { label: '3 Months', months: 3, savings: 10 },
  { label: '1 Year', months: 12, savings: 25 },
]
const LIFETIME_MONTHS = 30

/** The terms for which a plan can be bought. A plan that doesn't run by the month only has its own period. */
export function termsOf({ id, cost, validityInDays }: Plan): PlanTerm[] {
  if (!cost || validityInDays !== 30) return []
  const terms = TERMS.map(({ label, months, savings }, place) => {
    const whole = Math.round(cost * months * (1 - savings / 100))
    return {
      id: id * 10 + place,
      label,
      cost: whole,
      is_lifetime: false,
      savings_percent: savings,
      ...(months < 12
        ? { duration_value: months, duration_unit: 'month' }
        : { duration_value: months / 12, duration_unit: 'year' }),
      monthly_equivalent: Math.round(whole / months),
    }
  })
  const lifetime = { id: id * 10 + TERMS.length, label: 'Lifetime', cost: cost * LIFETIME_MONTHS, is_lifetime: true }
  return [...terms, lifetime]
}

export const subscribersOf = (world: World, plan: Plan) =>
  [...world.people, ...world.crowd()].filter((person) => person.plan === plan)

/** The plan's record as staff see it. */
export function toSubscriptionPlan(world: World, plan: Plan): SubscriptionPlan {
  const { productId, replaced, limit = null, ...own } = plan
  return {
    ...own,
    limit,
    subscribers_count: subscribersOf(world, plan).length,
    provider_product_id: productId,
    scheduled_cancel_at: replaced?.endsAt ?? null,
    replaced_by_plan_id: replaced?.by.id ?? null,
    replacement_plan: replaced && { name: replaced.by.name },
  }
}

export function addPlan(world: World, settings: PlanSettings, place = world.plans.length): Plan {
  const id = Math.max(...world.plans.map((plan) => plan.id)) + 1
  const plan = { ...settings, id, productId: settings.cost ? productIdOf(id) : null, replaced: null }
  world.plans.splice(place, 0, plan)
  return plan
}

/**
 * Changes a plan and returns the one that is on offer then. Subscribers keep their price: with a new price, another
 * plan takes the place of theirs.
 */
export function changePlan(world: World, plan: Plan, settings: PlanSettings): Plan {
  if (!plan.cost || plan.cost === settings.cost) return Object.assign(plan, settings)
  const by = addPlan(world, settings, world.plans.indexOf(plan) + 1)
  const end = new Date(world.now())
  end.setMonth(end.getMonth() + 2)
  const endsAt = end.toISOString()
  plan.name = `${plan.name} (until ${endsAt.slice(0, 10)})`
  plan.status = false
  plan.replaced = { by, endsAt }
  return by
}

/** Removes a plan. One that somebody has only leaves the offer. Tells whether the plan is gone. */
export function removePlan(world: World, plan: Plan): boolean {
  plan.status = false
  if (subscribersOf(world, plan).length) return false
  world.plans.splice(world.plans.indexOf(plan), 1)
  return true
}
