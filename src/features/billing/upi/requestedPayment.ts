import { toNumber } from '@/shared/formats/formatters'
import type { PlanCatalogue, UpiPaymentRequest } from '@/types/billing'
import { orderLine } from '../payments/orderLine'
import { expectPlan, type PaymentUnderWay } from '../payments/underWay'

/** What tells a UPI payment from others: a return link knows no more of it than plan and amount. */
export const requestKey = ({ plan_id, amount }: UpiPaymentRequest) => `${plan_id} ${toNumber(amount)}`

/** The payment that is asked for. */
export const requestedPayment = (request: UpiPaymentRequest, seen: PlanCatalogue | null): PaymentUnderWay => ({
  by: 'upi',
  reference: requestKey(request),
  name: orderLine(request.plan_name || 'Plan', request.term_label, request.amount ?? 0),
  sentAt: Date.now(),
  expected: expectPlan(request.plan_id, seen),
  request,
})
