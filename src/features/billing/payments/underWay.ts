import { isRecord } from '@/shared/answers/rows'
import { isRecent, MOST_DAYS, openPlanPayments, type OpenPayment } from '@/shared/outside/paymentsUnderWay'
import type { PlanCatalogue, UpiPaymentRequest } from '@/types/billing'
import { planHeld } from '../plans/catalogue'

/** A payment for a plan, kept until its outcome is known. */
export interface PaymentUnderWay extends OpenPayment {
  /**
   * The way of paying. Of a payment on a provider's own page ("page") or in a UPI app, only the payer knows whether it
   * was made.
   */
  by: 'card' | 'zelvo' | 'page' | 'upi'
  /** The plan, the term and the price, as the buyer has seen them. */
  name: string
  /**
   * The plan that the payment is for, and what `planHeld` told before: once the user has that plan and `planHeld` has
   * changed, the payment has arrived.
   */
  expected?: { planId: number; held: string }
  /** The service has the money; the plan is yet to come. */
  isPaid?: boolean
  /** The provider's pages on which this may have been paid. */
  addresses?: readonly string[]
  /** The UPI payment whose reference the payer has yet to submit. */
  request?: UpiPaymentRequest
}

export interface ShownPayment extends PaymentUnderWay {
  /** The payer comes straight from paying. */
  isNew: boolean
}

const isRequest = (value: unknown) =>
  isRecord(value) && typeof value.plan_id === 'number' && typeof value.upi_id === 'string'

/**
 * Checks a stored payment. UPI payments are kept for longer: until the reference is submitted, nothing else tells of
 * them.
 */
function isPayment(value: unknown): value is PaymentUnderWay {
  if (!isRecord(value) || typeof value.reference !== 'string') return false
  if (value.by !== 'upi') return isRecent(value.sentAt)
  return isRequest(value.request) && isRecent(value.sentAt, MOST_DAYS)
}

export const {
  kept: keptPayments,
  isKept,
  keep: keepPayment,
  show: showPayments,
  end: endPayment,
  /** The payments that the plans' screen shows. */
  shown: paymentsUnderWay,
} = openPlanPayments(isPayment)

/** Whether only the payer knows if anything was paid. */
export const isUnsure = ({ by }: PaymentUnderWay) => by === 'page' || by === 'upi'

export const expectPlan = (planId: number, seen: PlanCatalogue | null): PaymentUnderWay['expected'] =>
  seen ? { planId, held: planHeld(seen) } : undefined

export function hasArrived({ expected, isPaid }: PaymentUnderWay, now: PlanCatalogue | null): boolean {
  if (!expected || expected.planId !== now?.currentPlan?.id) return false
  // A renewal shows only in the end of the plan. If the plan has none, being paid has to do.
  return expected.held !== planHeld(now) || Boolean(isPaid && !now.subscription?.expires_at)
}

/**
 * Ends payments whose plan the user has by now. Where the service has yet to confirm a payment, `useVerification` ends it,
 * and tells the payer of the success.
 */
export function endArrived(now: PlanCatalogue | null): void {
  for (const payment of keptPayments()) {
    if ((isUnsure(payment) || payment.isPaid) && hasArrived(payment, now)) endPayment(payment)
  }
}
