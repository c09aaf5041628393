import { notify } from '@/shared/steps/notify'
import { endCheckout } from '../payments/hostedPage'
import { dropQuery } from '../payments/pageQuery'
import type { PaymentWay } from '../payments/payment'
import { keepPayment, showPayments, type PaymentUnderWay } from '../payments/underWay'
import { CANCELLED } from '../payments/useVerification'

/**
 * Payments on Zelvo's own page. They begin like those on any provider's page; Zelvo sends the payer back here, and then
 * the service tells whether the money has arrived.
 */
export const zelvoPayment: PaymentWay = {
  resume(query) {
    const order = query.get('order')
    if (query.get('provider') !== 'zelvo' || !order) return
    dropQuery('provider', 'order', 'checkout')
    const begun = endCheckout(order)
    if (begun && query.get('checkout') === 'cancelled') return notify('info', CANCELLED)
    const payment: PaymentUnderWay = {
      by: 'zelvo',
      reference: order,
      name: begun?.name ?? 'UPI payment',
      sentAt: Date.now(),
    }
    keepPayment(payment)
    showPayments(payment)
  },
}
