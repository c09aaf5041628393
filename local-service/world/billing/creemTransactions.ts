import type { CreemTransaction } from '@/types/creemTransaction'
import { isoText } from '../calendar'
import { isOfCrowd } from '../crowd'
import type { Person } from '../people'
import type { Plan } from '../plans'
import { chance } from '../random'
import type { World } from '../world'
import type { PaymentStatus } from './billing'
import { recentSales } from './sales'
import { providersOf, RUPEES_PER_DOLLAR } from './terms'

const HOUR = 3_600_000

/** What the provider calls them. */
const STATUSES: Record<PaymentStatus, string> = {
  open: 'pending',
  pending: 'pending',
  paid: 'paid',
  refused: 'declined',
  cancelled: 'canceled',
  expired: 'void',
}

interface Transaction {
  id: number
  person: Person
  plan: Plan
  /** In rupees. */
  amount: number
  at: number
  status: string
  isRenewal?: boolean
}

/** The provider takes dollars, and counts in cents. */
function toCreemTransaction({ id, person, plan, amount, at, status, isRenewal }: Transaction): CreemTransaction {
  const cents = Math.round((amount / RUPEES_PER_DOLLAR) * 100)
  return {
    id: `tran_${id}${status === 'declined' ? 'd' : ''}`,
    created_at: isoText(at),
    customer: person.email,
    description: `${plan.name} plan`,
    type: isRenewal ? 'invoice' : 'payment',
    amount: cents,
    amount_paid: status === 'paid' ? cents : null,
    currency: 'usd',
    tax_amount: null,
    refunded_amount: null,
    status,
  }
}

/** Of the many, some pay through this provider. Now and then a card is declined before another one is taken. */
function renewals(world: World): Transaction[] {
  return recentSales(world)
    .filter(({ person: { id }, plan }) => isOfCrowd(id) && providersOf(plan).includes('creem') && isTheirs(world, id))
    .flatMap((sale) => {
      const renewal = { ...sale, status: 'paid', isRenewal: true }
      const isDeclined = chance(world.seed, sale.person.id, 31) < 0.1
      return isDeclined ? [renewal, { ...renewal, status: 'declined', at: sale.at - HOUR }] : [renewal]
    })
}

const isTheirs = ({ seed }: World, userId: number) => chance(seed, userId, 30) < 0.4

/** Latest first. */
export function creemTransactions(world: World): CreemTransaction[] {
  const bought = world.billing.payments.flatMap(({ provider, userId, status, startedAt, endedAt, ...own }) => {
    const person = world.person(userId)
    return provider === 'creem' && person
      ? [{ ...own, person, status: STATUSES[status], at: endedAt ?? startedAt }]
      : []
  })
  return [...bought, ...renewals(world)].sort((one, other) => other.at - one.at).map(toCreemTransaction)
}
