import { h } from 'vue'
import type { PaymentWay } from '../payments/payment'
import CardPaymentDialog from './CardPaymentDialog.vue'

/**
 * Card payments: the card is entered on the screen, the provider's script makes a token of it, and the service charges
 * the token.
 */
export const cardPayment: PaymentWay = {
  begin({ mode, payment: intent }, desk, order) {
    if (mode !== 's2s' || !intent) return false
    desk.show((end) => h(CardPaymentDialog, { intent, order, desk, onHide: end }))
    return true
  },
}
