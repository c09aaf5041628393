import { isAllowedCheckoutUrl, leaveFor } from '@/shared/checkoutPage'
import { notify } from '@/shared/notify'
import type { PaymentWay } from './payment'

/** The provider's own page takes the payment. */
export const hostedPage: PaymentWay = {
  async begin({ checkout_url: address }, { refresh }) {
    if (!address) return false
    if (!isAllowedCheckoutUrl(address)) {
      console.error('Blocked potentially unsafe checkout URL:', address)
      notify('negative', 'Invalid checkout destination. Please contact support.')
      return true
    }
    await leaveFor(address)
    void refresh()
    return true
  },
}
