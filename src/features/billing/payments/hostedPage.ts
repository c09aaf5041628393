import { openCheckout } from '@/shared/outside/openCheckout'
import { priceOf } from '../plans/catalogue'
import { orderLine } from './orderLine'
import type { PaymentWay } from './payment'
import { providerOf } from './providers'
import { endPayment, expectPlan, keepPayment, keptPayments, showPayments, type PaymentUnderWay } from './underWay'

/** Payments on the provider's own page. */
export const hostedPage: PaymentWay = {
  async begin({ checkout_url: address }, { catalogue, refresh }, { plan, term }, provider) {
    if (!address) return false
    // Who is charged in dollars would look for an amount in rupees in vain.
    const price = providerOf(provider).chargesDollars ? undefined : priceOf(plan, term)
    const name = orderLine(plan.name, term?.label, price)
    const own = { by: 'page', reference: `${provider} ${name}` } as const
    // An earlier checkout for the same order may still be paid, so its address is kept beside the new one.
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

/** Tells whether a checkout's address belongs to an order. Providers name the order in different places of it. */
function isFor(order: string, address: string): boolean {
  const { pathname, searchParams } = new URL(address)
  const named = searchParams.get('order')
  if (named) return named === order
  return [...searchParams.values(), pathname.split('/').at(-1)].includes(order)
}

/**
 * Ends the checkout of an order whose payer is back from the provider's page, and returns its payment. The page tells
 * the outcome in the address, which anybody can make up: of an order that was not begun here nothing is known.
 */
export function endCheckout(order: string): PaymentUnderWay | undefined {
  const payment = keptPayments().find(({ addresses }) => addresses?.some((address) => isFor(order, address)))
  if (!payment) return undefined
  const addresses = payment.addresses?.filter((address) => !isFor(order, address))
  endPayment(payment)
  // Another checkout for the same plan may have been paid, too.
  if (addresses?.length) keepPayment({ ...payment, addresses })
  return payment
}
