import type { ShallowRef, VNode } from 'vue'
import type { CheckoutStart, PlanCatalogue, PlanOnOffer } from '@/types/billing'
import type { PlanTerm } from '@/types/plan'

/** What is bought: the plan, for the term that the buyer has seen its price of. */
export interface Order {
  plan: PlanOnOffer
  term?: PlanTerm
  /** What the buyer knew when they chose. */
  seen: PlanCatalogue | null
}

/** What a way of paying can do on the screen that it is used on. Once the screen has gone, none of it does anything. */
export interface PaymentDesk {
  readonly catalogue: Readonly<ShallowRef<PlanCatalogue | null>>
  /** The plan with the term that is chosen for it now. */
  orderOf: (plan: PlanOnOffer) => Order
  /** Begins a payment through one of the plan's providers. */
  start: (order: Order, provider: string) => Promise<void>
  /** Puts a dialog, or several, on the screen until `end` is called. */
  show: (dialog: (end: () => void) => VNode) => void
  /** Loads the plans alone. Tells whether they are up to date now. */
  load: () => Promise<boolean>
  /** Loads plans, balances and what the user's plan allows. Tells whether the plans are up to date now. */
  refresh: () => Promise<boolean>
}

/**
 * One way to pay. The service decides which one a checkout takes, whichever provider the buyer has picked. `ways.ts`
 * lists them.
 */
export interface PaymentWay {
  /** Goes on with a checkout that the service has started. Tells `false` of one that is another way's. */
  begin?: (start: CheckoutStart, desk: PaymentDesk, order: Order, provider: string) => boolean | Promise<boolean>
  /** Goes on with a payment whose payer comes back to the screen, as the address tells. Runs once the plans are loaded. */
  resume?: (query: URLSearchParams, desk: PaymentDesk) => unknown
}
