import type { Numeric } from './api'
import type { PlanTerm, SubscriptionPlan } from './plan'

/** Those who take a payment. The service may know more of them. */
export type PaymentProviderKey = 'tagadapay' | 'upi' | 'zelvo' | 'creem'

/** A plan as its buyers see it. */
export interface PlanOnOffer extends SubscriptionPlan {
  /** In the order to show them. */
  terms?: PlanTerm[] | null
  payment_providers?: { key: string }[] | null
}

export interface PlanSubscription {
  is_lifetime?: boolean
  /** "grace": a renewal is overdue. */
  status?: string
  grace_ends_at?: string | null
  expires_at?: string | null
  days_left?: number
  term_label?: string | null
}

/** A wish for a plan, or the claim to have paid for it, that staff have yet to decide. Only a claim names a payment. */
export interface PendingPlanRequest {
  payment_method?: string | null
  requested_plan_name?: string | null
  payment_reference?: string | null
}

/** What can be bought, and what the user has. */
export interface PlanCatalogue {
  plans: PlanOnOffer[]
  currentPlan?: PlanOnOffer | null
  subscription?: PlanSubscription | null
  pending_request?: PendingPlanRequest | null
  can_cancel_paid_subscription?: boolean
  display_pricing?: { usd_inr_rate?: Numeric | null } | null
}

/** A payment by a card that is entered on the screen. */
export interface CardPaymentIntent {
  plan_id: number
  plan_term_id?: number | null
  invoice_id?: Numeric | null
  variant_id?: Numeric | null
  plan_name?: string
  term_label?: string | null
  /** In paise. */
  amount?: Numeric
  /** "production", or the provider's test environment. */
  environment?: string
}

export interface UpiAppLink {
  key: string
  label: string
  url: string
}

/** A payment that is made in a UPI app and then claimed by its reference. */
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

/** How a checkout goes on. Whatever has no `payment` of its own goes on at `checkout_url`. */
export type CheckoutStart = { checkout_url?: string | null } & (
  | { mode: 's2s'; payment?: CardPaymentIntent | null }
  | { mode: 'upi'; payment?: UpiPaymentRequest | null }
  | { mode?: 'hosted'; payment?: null }
)

/** What has become of a payment on Zelvo's page. */
export interface ZelvoPaymentStatus {
  /** The payment is verified, and the plan is active. */
  granted?: boolean
  status?: string | null
  message?: string | null
}

/** What has become of a card's charge. */
export interface CardPaymentAnswer {
  /** "succeeded", "pending", "requires_action" (the bank wants to ask the payer), or another text for a refusal. */
  status?: string
  redirect_url?: string | null
  message?: string | null
}

/** A UPI payment as its return link tells it. */
export interface UpiReturnDetails {
  plan_id: number
  plan_name?: string
  amount?: Numeric
  upi_id: string
  payee_name?: string
  transaction_ref?: string
  /** A claim for this payment waits for staff already. */
  pending_claim_exists?: boolean
  verification_minutes_min?: number
  verification_minutes_max?: number
}
