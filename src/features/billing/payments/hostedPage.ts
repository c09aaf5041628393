import { openCheckout } from '@/shared/openCheckout'
import type { PaymentWay } from './payment'

/** The provider's own page takes the payment. */
export const hostedPage: PaymentWay = {
  async begin({ checkout_url: address }, { refresh }) {
    if (!address) return false
    if (await openCheckout(address)) void refresh()
    return true
  },
}
