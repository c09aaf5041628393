import { h } from 'vue'
import { toNumber } from '@/shared/formats/formatters'
import { failureStatus, logFailure } from '@/shared/answers/failures'
import { notify } from '@/shared/steps/notify'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import type { UpiPaymentRequest, UpiReturnDetails } from '@/types/billing'
import { dropQuery } from '../payments/pageQuery'
import type { PaymentWay } from '../payments/payment'
import { isKept, keepPayment, showPayments, type PaymentUnderWay } from '../payments/underWay'
import { requestedPayment } from './requestedPayment'
import { isFollowed, returnDetails } from './returnDetails'
import UpiPaymentDialog from './UpiPaymentDialog.vue'

const USED = 'This UPI return link was already used. If you paid, submit your UTR from the plan card.'
const NOT_LOADED = 'We could not load your UPI payment details. If you paid, submit your UTR from the plan card.'

const requestOf = (details: UpiReturnDetails): UpiPaymentRequest => ({
  ...details,
  plan_name: details.plan_name || 'Plan',
  amount: toNumber(details.amount),
})

/** Keeps a payment before the payer goes to a UPI app: a phone may load this page anew meanwhile. */
function keep(payment: PaymentUnderWay): void {
  keepPayment(payment)
  showPayments()
}

/** UPI: the payer pays in another app and then submits the bank's reference here. */
export const upiPayment: PaymentWay = {
  begin({ mode, payment: request }, desk) {
    if (mode !== 'upi' || !request) return false
    keep(requestedPayment(request, desk.catalogue.value))
    desk.show((end) => h(UpiPaymentDialog, { request, desk, onHide: end }))
    return true
  },

  async resume(query, desk) {
    const reference = query.get('upi_return')
    if (!reference) return
    dropQuery('upi_return')
    const isNew = !isFollowed(reference)
    const sameSession = sessionGuard()
    try {
      const details = await returnDetails(reference, desk.catalogue.value)
      if (!details || !sameSession()) return
      const request = requestOf(details)
      const isClaimed = Boolean(details.pending_claim_exists)
      const payment = requestedPayment(request, desk.catalogue.value)
      // A payment that was begun in this client is kept already, with more details than the link gives.
      if (isNew && !isClaimed && !isKept(payment)) keep(payment)
      desk.show((end) => h(UpiPaymentDialog, { request, desk, isReturn: true, isClaimed, onHide: end }))
    } catch (error) {
      if (!sameSession()) return
      logFailure(error)
      notify('info', failureStatus(error) === 410 ? USED : NOT_LOADED, { timeout: 9_000 })
    }
  },
}
