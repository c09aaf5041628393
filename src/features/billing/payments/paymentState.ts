import { answerData, remoteCall } from '@/app/remoteCall'
import type { ZelvoPaymentStatus } from '@/types/billing'
import { fetchPlans } from '../plans/fetchPlans'
import { fetchReceipts } from '../receipts/fetchReceipts'
import { hasArrived, type PaymentUnderWay } from './underWay'

/** The statuses of a receipt whose payment has failed. Any other status may still become "paid". */
export const FAILED = ['refused', 'failed', 'declined', 'cancelled', 'expired']

const AWAITING = 'Your bank has yet to confirm the payment.'
const PAID = 'Your payment went through. Your plan is about to change.'

/**
 * Finds out what has become of a card's charge, and tells it in the form of Zelvo's payments. The receipt is believed
 * only about a failure: a success counts once the user's plan shows it.
 */
async function stateOfCharge(payment: PaymentUnderWay): Promise<ZelvoPaymentStatus> {
  const [plans, receipts] = await Promise.all([fetchPlans(), fetchReceipts()])
  const status = receipts.find(({ id }) => String(id) === payment.reference)?.status ?? ''
  if (FAILED.includes(status)) return { status, message: 'Your card payment failed. Please try again.' }
  const isPaid = payment.isPaid || status === 'paid'
  // If the receipt still waits, another payment has brought the plan.
  if (hasArrived({ ...payment, isPaid }, plans) && (isPaid || !status)) return { granted: true, status: 'paid' }
  return { status: 'awaiting', message: isPaid ? PAID : AWAITING }
}

async function stateOfOrder(order: string): Promise<ZelvoPaymentStatus> {
  return answerData(await remoteCall('users', 'syncZelvoPlanPayment', { order })) ?? {}
}

/** Finds out what has become of a payment. */
export const paymentState = (payment: PaymentUnderWay): Promise<ZelvoPaymentStatus> =>
  payment.by === 'card' ? stateOfCharge(payment) : stateOfOrder(payment.reference)
