import type { Numeric } from '../api'
import type { CardPaymentAnswer } from '../billing'
import type { Data } from './answers'

/** What is paid for; none of it but the plan has to be known. */
interface PaidOrder {
  plan_id: number
  plan_term_id?: number
  invoice_id?: Numeric
}

/** Payments that the client itself goes on with once they are started. */
export interface PaymentMethods {
  /** Charges a card that the provider has made a token of. */
  processTagadapayPlanPayment: (
    body: PaidOrder & {
      variant_id?: Numeric
      tagada_token: string
      sca_required: boolean
      /** What the provider said of the card's bank, as it came. */
      sca_context?: object
      return_url: string
    },
  ) => Data<CardPaymentAnswer>
  /** Tells the service that a UPI payment was made; staff look for it. */
  submitUpiPaymentClaim: (body: PaidOrder & { payment_reference: string; user_note?: string }) => Data<{
    message?: string
  }>
}
