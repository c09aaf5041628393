import { h } from 'vue'
import { notify } from '@/shared/notify'
import { dropQuery } from '../payments/pageQuery'
import type { PaymentWay } from '../payments/payment'
import { CANCELLED } from './useVerification'
import VerificationDialog from './VerificationDialog.vue'

/** Paid on Zelvo's own page, which sends the payer back here; then the service tells whether the money has arrived. */
export const zelvoPayment: PaymentWay = {
  resume(query, { show, refresh }) {
    const order = query.get('order')
    if (query.get('provider') !== 'zelvo' || !order) return
    dropQuery('provider', 'order', 'checkout')
    if (query.get('checkout') === 'cancelled') notify('info', CANCELLED)
    else show((end) => h(VerificationDialog, { order, refresh, onEnd: end }))
  },
}
