import type { CheckoutStart, PlanCatalogue, PlanOnOffer, ZelvoPaymentStatus } from '../billing'
import type { Data } from './answers'

/** Requests about the user's subscription plan and the payments for it. */
export interface BillingMethods {
  /** Some versions of the service answer with the plans alone. */
  getAvailablePlans: () => Data<PlanCatalogue | PlanOnOffer[]>
  startPlanCheckout: (body: { plan_id: number; plan_term_id?: number; provider: string }) => Data<CheckoutStart>
  syncZelvoPlanPayment: (body: { order: string }) => Data<ZelvoPaymentStatus>
  cancelPaidPlanSubscription: (body: { reason: string }) => Data<{ message?: string }>
}
