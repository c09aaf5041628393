import type { PaymentProviderKey } from '@/types/billing'
import type { PlanTerm } from '@/types/plan'
import type { Plan } from '../plans'

/** What somebody has paid for, and until when. Who is on a free plan has none. */
export interface Subscription {
  plan: Plan
  termLabel: string | null
  /** null: never. */
  expiresAt: number | null
}

/**
 * - open: the payer has yet to pay, or to say that they have
 * - pending: paid, as the payer says; the bank or staff have yet to confirm it
 */
export type PaymentStatus = 'open' | 'pending' | 'paid' | 'refused' | 'cancelled' | 'expired'

export interface Payment {
  id: number
  userId: number
  /** As it was when it was bought. */
  plan: Plan
  term?: PlanTerm
  /** In rupees. */
  amount: number
  provider: PaymentProviderKey
  /** Names it to the payer and to the provider. */
  reference: string
  status: PaymentStatus
  startedAt: number
  /** When it was confirmed or has failed. */
  endedAt: number | null
  /** When the time begins that it has paid for; null until it is paid. */
  validFrom: number | null
}

/** A wish for another plan, or the claim to have paid for it, that staff decide. */
export interface UpgradeRequest {
  id: number
  userId: number
  /** What they had when they asked. */
  currentPlan: Plan | null
  plan: Plan
  /** What the claim is about. */
  payment: Payment | null
  status: 'pending' | 'approved' | 'rejected'
  paymentMethod: string | null
  /** As the payer has entered it. */
  paymentReference: string | null
  userNote: string | null
  adminNote: string | null
  createdAt: number
  decidedAt: number | null
  decidedBy: string | null
}

/** Everything that has to do with plans being paid for. */
export interface Billing {
  /** By user id. */
  subscriptions: Map<number, Subscription>
  /** Oldest first. Those of the many are among them once `world.crowd()` was asked for. */
  payments: Payment[]
  /** When a bank that takes its time confirms a payment. */
  awaited: Map<Payment, number>
  /** Oldest first. */
  requests: UpgradeRequest[]
}

export const newBilling = (): Billing => ({ subscriptions: new Map(), payments: [], awaited: new Map(), requests: [] })
