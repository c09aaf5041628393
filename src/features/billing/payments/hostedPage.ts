import { openCheckout } from '@/shared/openCheckout'
import { priceOf } from '../plans/catalogue'
import { orderLine } from './orderLine'
import type { PaymentWay } from './payment'
import { endPayment, expectPlan, keepPayment, keptPayments, showPayments, type PaymentUnderWay } from './underWay'

/** The provider's own page takes the payment. */
export const hostedPage: PaymentWay = {
  async begin({ checkout_url: address }, { catalogue, refresh }, { plan, term }, provider) {
    if (!address) return false
    const name = orderLine(plan.name, term?.label, priceOf(plan, term))
    const payment: PaymentUnderWay = {
      by: 'page',
      reference: `${provider} ${name}`,
      name,
      sentAt: Date.now(),
      expected: expectPlan(plan.id, catalogue.value),
    }
    keepPayment(payment)
    if (await openCheckout(address)) {
      showPayments()
      void refresh()
    } else endPayment(payment)
    return true
  },
}

/** Its payer is back from the provider's page, which tells itself what became of the payment. */
export function takeBack(provider: string): PaymentUnderWay | undefined {
  const payment = keptPayments().findLast(({ by, reference }) => by === 'page' && reference.startsWith(`${provider} `))
  if (payment) endPayment(payment)
  return payment
}
