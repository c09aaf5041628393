import type { ShallowRef, VNode } from 'vue'
import type { CheckoutStart, PlanCatalogue, PlanOnOffer } from '@/types/billing'
import type { PlanTerm } from '@/types/plan'

/** A plan to buy, for the term whose price the buyer has seen. */
export interface Order {
  plan: PlanOnOffer
  term?: PlanTerm
  /** The plans as they were when the buyer chose. */
  seen: PlanCatalogue | null
}

/**
 * The means that the plans' screen gives to the ways of paying. Once the screen has gone, none of them has an effect.
 */
export interface PaymentDesk {
  readonly catalogue: Readonly<ShallowRef<PlanCatalogue | null>>
  /** The plan with the term that is chosen for it now. */
  orderOf: (plan: PlanOnOffer) => Order
  /** Begins a payment through one of the plan's providers. */
  start: (order: Order, provider: string) => Promise<void>
  /** Draws a dialog on the screen until `end` is called. Several can be there at once. */
  show: (dialog: (end: () => void) => VNode) => void
  /** Loads the plans alone. Tells whether they are up to date now. */
  load: () => Promise<boolean>
  /** Loads plans, balances and what the user's plan allows. Tells whether the plans are up to date now. */
  refresh: () => Promise<boolean>
}

/**
 * A way to pay. The service decides which way a checkout takes, whichever provider the buyer has picked. `ways.ts`
 * lists them all.
 */
export interface PaymentWay {
  /** Goes on with a checkout that the service has started. Answers `false` if the checkout belongs to another way. */
  begin?: (start: CheckoutStart, desk: PaymentDesk, order: Order, provider: string) => boolean | Promise<boolean>
  /** Goes on with a payment if the address says that its payer comes back from it. Runs once the plans are loaded. */
  resume?: (query: URLSearchParams, desk: PaymentDesk) => unknown
}
