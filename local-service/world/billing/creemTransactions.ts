import type { CreemTransaction } from '@/types/creemTransaction'
import { isoText } from '../calendar'
import type { World } from '../world'
import type { Payment, PaymentStatus } from './billing'
import { RUPEES_PER_DOLLAR } from './terms'

/** The provider's names of the statuses. */
const STATUSES: Record<PaymentStatus, string> = {
  open: 'pending',
  pending: 'pending',
  paid: 'paid',
  refused: 'declined',
  cancelled: 'canceled',
  expired: 'void',
}

/** The provider's record of a payment. This provider takes dollars and counts in cents. */
function toTransaction(payment: Payment, customer: string | undefined, isRenewal: boolean): CreemTransaction {
  const { reference, plan, amount, status, startedAt } = payment
  const cents = Math.round((amount / RUPEES_PER_DOLLAR) * 100)
  return {
    id: reference,
    created_at: isoText(startedAt),
    customer: customer ?? null,
    description: `${plan.name} plan`,
    type: isRenewal ? 'invoice' : 'payment',
    amount: cents,
    amount_paid: status === 'paid' ? cents : null,
    currency: 'usd',
    tax_amount: null,
    refunded_amount: null,
    status: STATUSES[status],
  }
}

/** The provider's transactions, latest first. Further payments of the same user renew a subscription. */
export function creemTransactions(world: World): CreemTransaction[] {
  const customers = new Map([...world.people, ...world.crowd()].map(({ id, email }) => [id, email]))
  const known = new Set<number>()
  return world.billing.payments
    .filter(({ provider }) => provider === 'creem')
    .map((payment) => {
      const isRenewal = known.has(payment.userId)
      known.add(payment.userId)
      return toTransaction(payment, customers.get(payment.userId), isRenewal)
    })
    .reverse()
}
