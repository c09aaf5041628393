import { toNumber } from '@/shared/formats/formatters'
import type { PlanCatalogue, UpiPaymentRequest } from '@/types/billing'
import { orderLine } from '../payments/orderLine'
import { expectPlan, type PaymentUnderWay } from '../payments/underWay'

/**
 * Tells one UPI payment from another. A return link names only the plan and the amount, so the key holds nothing else.
 */
export const requestKey = ({ plan_id, amount }: UpiPaymentRequest) => `${plan_id} ${toNumber(amount)}`

/** A requested UPI payment in the form in which payments under way are kept. */
export const requestedPayment = (request: UpiPaymentRequest, seen: PlanCatalogue | null): PaymentUnderWay => ({
  by: 'upi',
  reference: requestKey(request),
  name: orderLine(request.plan_name || 'Plan', request.term_label, request.amount ?? 0),
  sentAt: Date.now(),
  expected: expectPlan(request.plan_id, seen),
  request,
})
