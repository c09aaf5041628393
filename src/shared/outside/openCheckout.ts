import { notify } from '@/shared/steps/notify'
import { isAllowedCheckoutUrl } from './checkoutPage'
import { leaveFor } from './leaveFor'

/**
 * Leaves for the page that takes a payment. The promise ends once this page is seen again. It is false if the address
 * can't be trusted: the page wasn't left then, so nothing can have been paid.
 */
export async function openCheckout(address: string): Promise<boolean> {
  if (!isAllowedCheckoutUrl(address)) {
    console.error('Blocked potentially unsafe checkout URL:', address)
    notify('negative', 'Invalid checkout destination. Please contact support.')
    return false
  }
  await leaveFor(address)
  return true
}
