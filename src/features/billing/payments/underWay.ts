import { isRecord } from '@/shared/answers/rows'
import { isRecent, LONGEST, openPlanPayments, type OpenPayment } from '@/shared/outside/paymentsUnderWay'
import type { PlanCatalogue, UpiPaymentRequest } from '@/types/billing'
import { planHeld } from '../plans/catalogue'

/** A payment for a plan. */
export interface PaymentUnderWay extends OpenPayment {
  /** Whether anything was paid on a provider's own page or in a UPI app, only the payer knows. */
  by: 'card' | 'zelvo' | 'page' | 'upi'
  /** What it is for. */
  name: string
  /** The plan that will tell of it, and what the payer had before. */
  expected?: { planId: number; held: string }
  /** The service has the money: only the plan is yet to come. */
  isPaid?: boolean
  /** The provider's pages that may have taken it. */
  addresses?: readonly string[]
  /** What its reference is submitted for. */
  request?: UpiPaymentRequest
}

export interface ShownPayment extends PaymentUnderWay {
  /** Its payer comes straight from paying. */
  isNew: boolean
}

const isRequest = (value: unknown) =>
  isRecord(value) && typeof value.plan_id === 'number' && typeof value.upi_id === 'string'

/** Until its reference is submitted, nothing tells of a UPI payment but this. */
const isPayment = (value: unknown): value is PaymentUnderWay =>
  isRecord(value) &&
  typeof value.reference === 'string' &&
  (value.by === 'upi' ? isRequest(value.request) && isRecent(value.sentAt, LONGEST) : isRecent(value.sentAt))

export const {
  kept: keptPayments,
  isKept,
  keep: keepPayment,
  show: showPayments,
  end: endPayment,
  /** They are shown while the plans are on screen. */
  shown: paymentsUnderWay,
} = openPlanPayments(isPayment)

export const isUnsure = ({ by }: PaymentUnderWay) => by === 'page' || by === 'upi'

export const expectPlan = (planId: number, seen: PlanCatalogue | null): PaymentUnderWay['expected'] =>
  seen ? { planId, held: planHeld(seen) } : undefined

export function hasArrived({ expected, isPaid }: PaymentUnderWay, now: PlanCatalogue | null): boolean {
  if (!expected || expected.planId !== now?.currentPlan?.id) return false
  // A renewal shows by the end of the plan alone. Where none is told, the money has to do.
  return expected.held !== planHeld(now) || Boolean(isPaid && !now.subscription?.expires_at)
}

/** Nobody has to be told of these any more: they are over once the payer has what they were for. */
export function endArrived(now: PlanCatalogue | null): void {
  for (const payment of keptPayments()) {
    if ((isUnsure(payment) || payment.isPaid) && hasArrived(payment, now)) endPayment(payment)
  }
}
