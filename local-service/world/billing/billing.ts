import type { PaymentProviderKey } from '@/types/billing'
import type { PlanTerm } from '@/types/plan'
import type { Plan } from '../plans'

/** The plan that a user has paid for, and its end. A user on a free plan has no subscription. */
export interface Subscription {
  plan: Plan
  termLabel: string | null
  /** Null for a plan without an end. */
  expiresAt: number | null
}

/**
 * - open: the payer has yet to pay, or to say that the money was sent
 * - pending: the payer has sent the money or says so; the bank or staff have yet to confirm it
 * - refused: by the payer's bank, or by staff who found no money
 */
export type PaymentStatus = 'open' | 'pending' | 'paid' | 'refused' | 'cancelled' | 'expired'

export interface Payment {
  id: number
  userId: number
  /** The plan as it was at the purchase. */
  plan: Plan
  term?: PlanTerm
  /** In rupees. */
  amount: number
  provider: PaymentProviderKey
  /** Names the payment to the payer and to the provider. */
  reference: string
  status: PaymentStatus
  startedAt: number
  /** The time at which the payment was confirmed or failed. */
  endedAt: number | null
  /** The beginning of the paid time; null until the payment is confirmed. */
  validFrom: number | null
}

/** A user's wish for another plan, or the claim to have paid for it. Staff decide on it. */
export interface UpgradeRequest {
  id: number
  userId: number
  /** The user's plan at the time of the request. */
  currentPlan: Plan | null
  plan: Plan
  /** The payment that the user claims to have made. */
  payment: Payment | null
  status: 'pending' | 'approved' | 'rejected'
  paymentMethod: string | null
  /** The reference that the payer has entered. */
  paymentReference: string | null
  userNote: string | null
  adminNote: string | null
  createdAt: number
  decidedAt: number | null
  decidedBy: string | null
}

/** Subscriptions, payments and requests for plans. */
export interface Billing {
  /** The subscriptions, by the user's id. */
  subscriptions: Map<number, Subscription>
  /** Oldest first. Payments of the crowd are among them once `world.crowd()` was called. */
  payments: Payment[]
  /** The times at which slow banks confirm payments. */
  awaited: Map<Payment, number>
  /** Oldest first. */
  requests: UpgradeRequest[]
}

export const newBilling = (): Billing => ({ subscriptions: new Map(), payments: [], awaited: new Map(), requests: [] })
