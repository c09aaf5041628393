import type { RevenueStats } from '@/types/revenue'
import { dayNumber, shortDate } from '../calendar'
import { sumOf } from '../figures'
import { groupBy } from '../groupBy'
import type { Person } from '../people'
import type { Plan } from '../plans'
import { money } from '../random'
import type { World } from '../world'

/** A period of a plan that somebody has paid for. */
export interface Sale {
  id: number
  person: Person
  plan: Plan
  /** In rupees. */
  amount: number
  at: number
}

const DAY = 86_400_000
const DAYS = 30
/** What is left after the providers' fees. */
const NET = 0.97

const toTheMany = new WeakMap<World, Sale[]>()

/** The many renew their plans by themselves: the last time is a sale. */
function renewals(world: World): Sale[] {
  const sales = world.crowd().flatMap((person): Sale[] => {
    const { plan, created_at, approval } = person
    if (!plan?.cost || approval !== 'approved') return []
    const held = world.now() - Date.parse(created_at ?? '')
    const at = world.now() - (held % (plan.validityInDays * DAY))
    return [{ id: person.id, person, plan, amount: plan.cost, at }]
  })
  toTheMany.set(world, sales)
  return sales
}

/** Of the last 30 days, latest first. */
export function recentSales(world: World): Sale[] {
  const first = dayNumber(world.now()) - DAYS + 1
  const bought = world.billing.payments.flatMap(({ id, userId, status, plan, amount, endedAt }): Sale[] => {
    const person = world.person(userId)
    return person && status === 'paid' && endedAt ? [{ id, person, plan, amount, at: endedAt }] : []
  })
  return [...bought, ...(toTheMany.get(world) ?? renewals(world))]
    .filter(({ at }) => dayNumber(at) >= first)
    .sort((one, other) => other.at - one.at)
}

export function revenueOf(world: World): RevenueStats {
  const sales = recentSales(world)
  const byDay = new Map(groupBy(sales, ({ at }) => dayNumber(at)))
  const today = dayNumber(world.now())
  const days = Array.from({ length: DAYS }, (_, place) => today - DAYS + 1 + place)
  const amountOf = (some: readonly Sale[] = []) => sumOf(some.map(({ amount }) => amount))
  const gross = amountOf(sales)
  return {
    gross_revenue_30d: gross,
    net_revenue_30d: money(gross * NET),
    sales_30d: sales.length,
    customers_30d: new Set(sales.map(({ person }) => person)).size,
    total_subscribers: [...world.people, ...world.crowd()].filter(({ plan }) => plan?.cost).length,
    revenue_source: 'wallet',
    revenue_currency: 'INR',
    revenue_last_30_days: days.map((day) => ({ date: shortDate(day).slice(0, -5), gross: amountOf(byDay.get(day)) })),
  }
}
