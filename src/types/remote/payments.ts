import type { Numeric } from '../api'
import type { CardPaymentAnswer } from '../billing'
import type { Data } from './answers'

/** The purchase that is paid for. Only the plan has to be known. */
interface PaidOrder {
  plan_id: number
  plan_term_id?: number
  invoice_id?: Numeric
}

/** Requests that carry on a payment after the checkout has begun. */
export interface PaymentMethods {
  /** Charges a card, given by the token that the payment provider has made of it. */
  processTagadapayPlanPayment: (
    body: PaidOrder & {
      variant_id?: Numeric
      tagada_token: string
      sca_required: boolean
      /** The provider's data about a confirmation by the card's bank, passed on unchanged. */
      sca_context?: object
      return_url: string
    },
  ) => Data<CardPaymentAnswer>
  /** Reports that the user has made a UPI payment, which staff then check. */
  submitUpiPaymentClaim: (body: PaidOrder & { payment_reference: string; user_note?: string }) => Data<{
    message?: string
  }>
}
