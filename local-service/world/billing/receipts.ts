import type { PlanInvoice } from '@/types/wallet'
import type { World } from '../world'
import type { Payment, PaymentStatus } from './billing'
import { daysOf } from './terms'

const DAY = 86_400_000
const isoTime = (time: number | null) => (time === null ? null : new Date(time).toISOString())

const LISTED: readonly PaymentStatus[] = ['paid', 'pending', 'refused']

/** A user's receipts, latest first. Payments that were refused or have yet to be confirmed are listed, too. */
export function receiptsOf({ billing }: World, userId: number): PlanInvoice[] {
  return billing.payments
    .filter((payment) => payment.userId === userId && LISTED.includes(payment.status))
    .map(receiptOf)
    .reverse()
}

function receiptOf(payment: Payment): PlanInvoice {
  const { id, plan, term, amount, provider, reference, status, startedAt, endedAt, validFrom } = payment
  const days = daysOf(plan, term)
  return {
    id,
    number: `RCPT-${id}`,
    plan_name: plan.name,
    term_label: term?.label ?? `${plan.validityInDays} days`,
    status,
    issued_at: isoTime(startedAt),
    paid_at: status === 'paid' ? isoTime(endedAt) : null,
    is_lifetime: days === null,
    period_start: isoTime(validFrom),
    period_end: isoTime(validFrom && days && validFrom + days * DAY),
    payment_reference: reference,
    total: amount,
    payment_method: provider,
  }
}
