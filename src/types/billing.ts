import type { Numeric } from './api'
import type { PlanTerm, SubscriptionPlan } from './plan'

/** The payment providers that the client knows. The service may name others. */
export type PaymentProviderKey = 'tagadapay' | 'upi' | 'zelvo' | 'creem'

/** A subscription plan as users see it when they choose one. */
export interface PlanOnOffer extends SubscriptionPlan {
  /** The periods for which the plan can be bought, in the order to show them. */
  terms?: PlanTerm[] | null
  payment_providers?: { key: string }[] | null
}

export interface PlanSubscription {
  is_lifetime?: boolean
  /** Among others "grace", while a renewal is overdue. */
  status?: string
  grace_ends_at?: string | null
  expires_at?: string | null
  days_left?: number
  term_label?: string | null
}

/**
 * A user's wish for a plan, or the claim to have paid for it. Staff have yet to decide. Only a claim names a payment.
 */
export interface PendingPlanRequest {
  payment_method?: string | null
  requested_plan_name?: string | null
  payment_reference?: string | null
}

/** The plans that can be bought, and the one that the user has. */
export interface PlanCatalogue {
  plans: PlanOnOffer[]
  currentPlan?: PlanOnOffer | null
  subscription?: PlanSubscription | null
  pending_request?: PendingPlanRequest | null
  can_cancel_paid_subscription?: boolean
  display_pricing?: { usd_inr_rate?: Numeric | null } | null
}

/** A payment by card, which is entered in the client itself. */
export interface CardPaymentIntent {
  plan_id: number
  plan_term_id?: number | null
  invoice_id?: Numeric | null
  variant_id?: Numeric | null
  plan_name?: string
  term_label?: string | null
  /** In paise. */
  amount?: Numeric
  /** "production", or else the name of the provider's test environment. */
  environment?: string
}

export interface UpiAppLink {
  key: string
  label: string
  url: string
}

/** A payment that the user makes in a UPI app and then reports by its reference. */
export interface UpiPaymentRequest {
  plan_id: number
  plan_term_id?: number | null
  invoice_id?: Numeric | null
  plan_name?: string
  term_label?: string | null
  /** In rupees. */
  amount?: Numeric
  upi_id: string
  payee_name?: string
  transaction_ref?: string
  apps?: UpiAppLink[]
  qr_data?: string
  verification_minutes_min?: number
  verification_minutes_max?: number
}

/** The next step of a checkout. Without a `payment` for the client to show, it goes on at `checkout_url`. */
export type CheckoutStart = { checkout_url?: string | null } & (
  | { mode: 's2s'; payment?: CardPaymentIntent | null }
  | { mode: 'upi'; payment?: UpiPaymentRequest | null }
  | { mode?: 'hosted'; payment?: null }
)

/** The state of a payment on Zelvo's page. */
export interface ZelvoPaymentStatus {
  /** Whether the payment is verified, so that the plan is active. */
  granted?: boolean
  status?: string | null
  message?: string | null
}

/** The result of charging a card. */
export interface CardPaymentAnswer {
  /** "succeeded", "pending" or "requires_action", when the bank wants to ask the payer. Any other text is a refusal. */
  status?: string
  redirect_url?: string | null
  message?: string | null
}

/** The UPI payment that a return link belongs to. */
export interface UpiReturnDetails {
  plan_id: number
  plan_name?: string
  amount?: Numeric
  upi_id: string
  payee_name?: string
  transaction_ref?: string
  /** Whether the user has already reported this payment and staff have yet to check it. */
  pending_claim_exists?: boolean
  verification_minutes_min?: number
  verification_minutes_max?: number
}
