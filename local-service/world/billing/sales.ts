import type { RevenueStats } from '@/types/revenue'
import { dayNumber, shortDate } from '../calendar'
import { sumOf } from '../figures'
import { groupBy } from '../groupBy'
import type { Person } from '../people'
import { money } from '../random'
import type { World } from '../world'
import type { Payment } from './billing'

/** A payment that has arrived. */
export interface Sale {
  payment: Payment
  person: Person
  at: number
}

const DAYS = 30
/** What is left after the providers' fees. */
const NET = 0.97

/** Of the last 30 days, latest first. */
export function recentSales(world: World): Sale[] {
  const first = dayNumber(world.now()) - DAYS + 1
  const people = new Map([...world.people, ...world.crowd()].map((person) => [person.id, person]))
  return world.billing.payments
    .flatMap((payment) => {
      const { userId, status, endedAt: at } = payment
      const person = people.get(userId)
      return person && status === 'paid' && at !== null && dayNumber(at) >= first ? [{ payment, person, at }] : []
    })
    .sort((one, other) => other.at - one.at)
}

export function revenueOf(world: World): RevenueStats {
  const sales = recentSales(world)
  const byDay = new Map(groupBy(sales, ({ at }) => dayNumber(at)))
  const today = dayNumber(world.now())
  const days = Array.from({ length: DAYS }, (_, place) => today - DAYS + 1 + place)
  const amountOf = (some: readonly Sale[] = []) => sumOf(some.map(({ payment }) => payment.amount))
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
