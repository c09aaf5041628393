import type { AdminRevenueMethods } from '@/types/remote/admin/revenue'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { creemTransactions } from '../world/billing/creemTransactions'
import { revenueOf } from '../world/billing/sales'
import { dayNumber } from '../world/calendar'
import { subscribersOf } from '../world/plans'
import type { World } from '../world/world'
import { staffOnly } from './staffOnly'

const DAYS = 30
const TOP = 5

const topPlans = (world: World) =>
  world.plans
    .map((plan) => ({ plan, subscribers_count: subscribersOf(world, plan).length }))
    .filter(({ plan, subscribers_count }) => plan.cost && subscribers_count)
    .sort((one, other) => other.subscribers_count - one.subscribers_count)
    .slice(0, TOP)
    .map(({ plan: { id, name, cost, isLiveAllowed }, subscribers_count }) => ({
      id,
      name,
      cost,
      isLiveAllowed,
      subscribers_count,
    }))

function recentUsers(world: World) {
  const first = dayNumber(world.now()) - DAYS + 1
  return [...world.people, ...world.crowd()]
    .map((person) => ({ person, joinedAt: Date.parse(person.created_at ?? '') }))
    .filter(({ joinedAt }) => dayNumber(joinedAt) >= first)
    .sort((one, other) => other.joinedAt - one.joinedAt)
    .map(({ person: { id, name, email, plan, created_at } }) => ({
      id,
      name,
      email,
      created_at,
      plan_name: plan?.name ?? 'Free',
      plan_cost: plan?.cost ?? 0,
    }))
}

function adminCreemTransactions({ world, args }: Call) {
  const page = args.number('page_number') ?? 1
  const size = args.number('page_size') ?? 50
  const all = creemTransactions(world)
  return {
    data: {
      items: all.slice((page - 1) * size, page * size),
      pagination: { total_pages: Math.max(1, Math.ceil(all.length / size)) },
    },
  }
}

export const adminRevenue: Serves<'admin', keyof AdminRevenueMethods> = staffOnly({
  adminCreemTransactions: { flat: adminCreemTransactions },
  adminRevenueDashboard: {
    flat: ({ world }: Call) => ({
      data: { ...revenueOf(world), top_plans: topPlans(world), recent_users: recentUsers(world) },
    }),
  },
})
