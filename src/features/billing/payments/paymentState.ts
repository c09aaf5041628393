import { answerData, remoteCall } from '@/app/remoteCall'
import type { ZelvoPaymentStatus } from '@/types/billing'
import { fetchPlans } from '../plans/fetchPlans'
import { fetchReceipts } from '../receipts/fetchReceipts'
import { hasArrived, type PaymentUnderWay } from './underWay'

/** How a receipt tells that its payment has failed. Any other text may still become "paid". */
const FAILED = ['refused', 'failed', 'declined', 'cancelled', 'expired']

const AWAITING = { status: 'awaiting', message: 'Your bank has yet to confirm the payment.' }

/** A charge is told of by its receipt, in the same form. */
async function stateOfCharge(invoice: string): Promise<ZelvoPaymentStatus> {
  const status = (await fetchReceipts()).find(({ id }) => String(id) === invoice)?.status ?? ''
  if (status === 'paid') return { granted: true, status }
  if (FAILED.includes(status)) return { status, message: 'Your card payment failed. Please try again.' }
  return AWAITING
}

async function stateOfOrder(order: string): Promise<ZelvoPaymentStatus> {
  return answerData<ZelvoPaymentStatus | null>(await remoteCall('users', 'syncZelvoPlanPayment', { order })) ?? {}
}

/** What has become of a payment by now. */
export async function paymentState(payment: PaymentUnderWay): Promise<ZelvoPaymentStatus> {
  const { by, reference, expected } = payment
  if (expected) return hasArrived(payment, await fetchPlans()) ? { granted: true, status: 'paid' } : AWAITING
  return by === 'card' ? stateOfCharge(reference) : stateOfOrder(reference)
}
