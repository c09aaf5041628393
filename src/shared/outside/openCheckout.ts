import { notify } from '@/shared/steps/notify'
import { isAllowedCheckoutUrl, leaveFor } from './checkoutPage'

/**
 * Leaves for the page that takes a payment, unless its address can't be trusted. The promise ends once this page is
 * seen again, and tells whether it was left.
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
