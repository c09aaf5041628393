import type { PlanInvoice } from '@/types/wallet'
import type { World } from '../world'
import type { Payment } from './billing'
import { daysOf } from './terms'

const DAY = 86_400_000
const isoTime = (time: number | null) => (time === null ? null : new Date(time).toISOString())

/** What each payment was good for. A renewal goes on where the time that was paid before ends. */
function periodsOf(payments: Payment[]) {
  let last: { planId: number; end: number } | undefined
  return payments.map((payment) => {
    const { plan, term, startedAt, endedAt } = payment
    const paidAt = endedAt ?? startedAt
    const start = last?.planId === plan.id ? Math.max(paidAt, last.end) : paidAt
    const days = daysOf(plan, term)
    const end = days === null ? null : start + days * DAY
    last = { planId: plan.id, end: end ?? paidAt }
    return { payment, start, end }
  })
}

/** A user's receipts, latest first. */
export function receiptsOf({ billing }: World, userId: number): PlanInvoice[] {
  const own = billing.payments.filter((payment) => payment.userId === userId)
  const counted = own.filter(({ status }) => status === 'paid' || status === 'pending')
  return periodsOf(counted)
    .map(({ payment, start, end }) => {
      const { id, plan, term, amount, provider, reference, status, startedAt, endedAt } = payment
      return {
        id,
        number: `RCPT-${id}`,
        plan_name: plan.name,
        term_label: term?.label ?? `${plan.validityInDays} days`,
        status,
        issued_at: isoTime(startedAt),
        paid_at: isoTime(endedAt),
        is_lifetime: end === null,
        period_start: status === 'paid' ? isoTime(start) : null,
        period_end: isoTime(end),
        payment_reference: reference,
        total: amount,
        payment_method: provider,
      }
    })
    .reverse()
}
