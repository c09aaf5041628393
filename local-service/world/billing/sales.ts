import type { PlanPurchaseSeries, RevenueStats } from '@/types/revenue'
import { dayNumber, dayText, daysUpTo, shortDate } from '../calendar'
import { sumOf } from '../figures'
import { groupBy } from '../groupBy'
import type { Person } from '../people'
import { money } from '../random'
import type { World } from '../world'
import type { Payment } from './billing'

/** The sale of a plan whose payment has arrived. */
export interface Sale {
  payment: Payment
  person: Person
  at: number
}

const DAYS = 30
/** The share of a payment that is left after the providers' fees. */
const NET = 0.97

/** The plans that were sold in the last days, latest first. */
export function recentSales(world: World, days = DAYS): Sale[] {
  const first = dayNumber(world.now()) - days + 1
  const people = new Map([...world.people, ...world.crowd()].map((person) => [person.id, person]))
  return world.billing.payments
    .flatMap((payment) => {
      const { userId, status, endedAt: at } = payment
      const person = people.get(userId)
      return person && status === 'paid' && at !== null && dayNumber(at) >= first ? [{ payment, person, at }] : []
    })
    .sort((one, other) => other.at - one.at)
}

const amountOf = (sales: readonly Sale[] = []) => sumOf(sales.map(({ payment }) => payment.amount))
const salesByDay = (sales: readonly Sale[]) => new Map(groupBy(sales, ({ at }) => dayNumber(at)))

export function purchasesOf(world: World, count: number): PlanPurchaseSeries {
  const sales = recentSales(world, count)
  const byDay = salesByDay(sales)
  const days = daysUpTo(dayNumber(world.now()), count)
  return {
    labels: days.map(dayText),
    counts: days.map((day) => byDay.get(day)?.length ?? 0),
    revenues: days.map((day) => amountOf(byDay.get(day))),
    total_purchases: sales.length,
    total_revenue: amountOf(sales),
  }
}

export function revenueOf(world: World): RevenueStats {
  const sales = recentSales(world)
  const byDay = salesByDay(sales)
  const days = daysUpTo(dayNumber(world.now()), DAYS)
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
