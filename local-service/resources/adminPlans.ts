import type { AdminPlanMethods, PlanSettings } from '@/types/remote/admin/plans'
import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { recentSales, revenueOf } from '../world/billing/sales'
import { grantPlan } from '../world/billing/subscriptions'
import { isoText } from '../world/calendar'
import {
  addPlan,
  changePlan,
  planWith,
  productIdOf,
  removePlan,
  subscribersOf,
  toSubscriptionPlan,
  type Plan,
} from '../world/plans'
import { planRequestMethods } from './adminPlanRequests'
import { staffOnly } from './staffOnly'

const adminPlansList = ({ world }: Call) => ({ data: world.plans.map((plan) => toSubscriptionPlan(world, plan)) })

function named({ world, args }: Call, key = 'id'): Plan {
  const plan = planWith(world, args.number(key))
  if (!plan) throw notFound('Plan')
  return plan
}

/** Reads a plan's settings from the request. A request without limits removes the limits that the plan had. */
function settingsIn({ args }: Call): PlanSettings {
  const name = args.text('name') ?? ''
  const cost = args.number('cost') ?? -1
  const validityInDays = args.number('validityInDays') ?? 0
  const maxBotLimit = args.number('maxBotLimit')
  check({
    name: !name && 'The name is required.',
    cost: cost < 0 && 'The cost must be 0 or greater.',
    validityInDays: validityInDays < 1 && 'The validity must be at least 1 day.',
    maxBotLimit: maxBotLimit !== null && maxBotLimit < 0 && 'The bot limit must be 0 or greater.',
  })
  const limit = args.fields.limit as PlanSettings['limit']
  const isLiveAllowed = args.flag('isLiveAllowed') ?? false
  const status = args.flag('status') ?? true
  return { name, cost, validityInDays, maxBotLimit, isLiveAllowed, status, limit }
}

function createPlan(call: Call) {
  addPlan(call.world, settingsIn(call))
  return { success: true }
}

function updatePlan(call: Call) {
  const { world, args } = call
  const plan = named(call)
  if (!args.has('name')) {
    plan.status = args.flag('status') ?? plan.status
    return { data: {} }
  }
  const subscribers_notified = subscribersOf(world, plan).length
  const present = changePlan(world, plan, settingsIn(call))
  if (present === plan) return { data: {} }
  return { data: { subscribers_notified, creem: { product_id: present.productId, old_product_renamed: true } } }
}

function deletePlan(call: Call) {
  const message = removePlan(call.world, named(call))
    ? 'Plan deleted successfully'
    : 'Plan deactivated: it still has subscribers'
  return { data: { message } }
}

function adminPlansStats({ world }: Call) {
  const active = world.plans.filter(({ status }) => status).length
  return {
    data: {
      ...revenueOf(world),
      total_plans: world.plans.length,
      active_plans: active,
      inactive_plans: world.plans.length - active,
      pending_plan_requests: world.billing.requests.filter(({ status }) => status === 'pending').length,
    },
  }
}

const adminRecentPlanPurchases = ({ world, args }: Call) => ({
  data: recentSales(world)
    .slice(0, args.number('limit') ?? 20)
    .map(({ payment: { id, plan, amount }, person, at }) => ({
      id,
      user_name: person.name,
      user_email: person.email,
      plan_name: plan.name,
      plan_cost: amount,
      date: isoText(at),
    })),
})

function quickAssignPlan(call: Call) {
  const person = call.world.person(call.args.number('userId'))
  if (!person) throw notFound('User')
  grantPlan(call.world, person, named(call, 'planId'))
  return { success: true }
}

function adminPlansSyncProvider({ world }: Call) {
  const missing = world.plans.filter(({ cost, status, productId }) => cost && status && !productId)
  for (const plan of missing) plan.productId = productIdOf(plan.id)
  return { data: { result: { created_on_provider: missing.length } } }
}

/** The plans on sale, and users' requests for them. */
export const adminPlans: Serves<'admin', keyof AdminPlanMethods> = staffOnly({
  ...planRequestMethods,
  adminPlansList: { flat: adminPlansList },
  createPlan: { nested: createPlan },
  updatePlan: { nested: updatePlan },
  deletePlan: { nested: deletePlan },
  adminPlansStats: { flat: adminPlansStats },
  adminRecentPlanPurchases: { flat: adminRecentPlanPurchases },
  quickAssignPlan: { nested: quickAssignPlan },
  adminPlansSyncProvider: { nested: adminPlansSyncProvider },
})
