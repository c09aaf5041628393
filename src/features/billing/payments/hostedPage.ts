import { openCheckout } from '@/shared/outside/openCheckout'
import { priceOf } from '../plans/catalogue'
import { orderLine } from './orderLine'
import type { PaymentWay } from './payment'
import { endPayment, expectPlan, keepPayment, keptPayments, showPayments, type PaymentUnderWay } from './underWay'

/** The provider's own page takes the payment. */
export const hostedPage: PaymentWay = {
  async begin({ checkout_url: address }, { catalogue, refresh }, { plan, term }, provider) {
    if (!address) return false
    const name = orderLine(plan.name, term?.label, priceOf(plan, term))
    const own = { by: 'page', reference: `${provider} ${name}` } as const
    const former = keptPayments().find(({ by, reference }) => by === own.by && reference === own.reference)
    keepPayment({
      ...own,
      name,
      sentAt: Date.now(),
      expected: expectPlan(plan.id, catalogue.value),
      addresses: [...(former?.addresses ?? []), address],
    })
    if (await openCheckout(address)) {
      showPayments()
      void refresh()
    } else if (former) keepPayment(former)
    else endPayment(own)
    return true
  },
}

/** Whether a checkout's address is that of this order. */
const isFor = (order: string) => (address: string) => {
  const { pathname, searchParams } = new URL(address)
  const named = searchParams.get('order')
  return named ? named === order : [...searchParams.values(), pathname.split('/').at(-1)].includes(order)
}

/**
 * The payer of this order is back from the provider's page, which tells itself what became of the payment. Anybody can
 * make up an address that says so: of an order that was not begun here nothing is known.
 */
export function takeBack(order: string): PaymentUnderWay | undefined {
  const payment = keptPayments().find(({ addresses }) => addresses?.some(isFor(order)))
  if (!payment) return undefined
  const addresses = payment.addresses?.filter((address) => !isFor(order)(address))
  endPayment(payment)
  // Another checkout for the same may have been paid, too.
  if (addresses?.length) keepPayment({ ...payment, addresses })
  return payment
}
