import type { CardPaymentAnswer } from '@/types/billing'
import type { PaymentMethods } from '@/types/remote/payments'
import type { UpiReturnPaths } from '@/types/remote/paths/payments'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound, Refusal } from '../http/refusal'
import type { Serves } from '../http/serves'
import type { Payment } from '../world/billing/billing'
import { claimPayment, pendingRequestOf } from '../world/billing/claims'
import { awaitPayment, openPayment, settlePayment } from '../world/billing/payments'
import { planWith } from '../world/plans'

/** Milliseconds that a bank takes if it doesn't answer at once. */
const BANK_TIME = 10_000

/** The outcome of a charge, by the beginning of its token. */
const OUTCOMES: Partial<
  Record<string, (call: Call, payment: Payment) => CardPaymentAnswer | Promise<CardPaymentAnswer>>
> = {
  succeeded({ world }, payment) {
    settlePayment(world, payment)
    return { status: 'succeeded' }
  },
  pending({ world }, payment) {
    awaitPayment(world, payment, BANK_TIME)
    return { status: 'pending', message: 'Your bank is checking the payment.' }
  },
  requires_action({ args, origin }, { reference: order }) {
    const return_to = new URL(args.text('return_url') ?? '/', origin).pathname
    return {
      status: 'requires_action',
      redirect_url: `${origin}/auth/cards/bank?${new URLSearchParams({ order, return_to })}`,
    }
  },
  /** Takes the money, but loses the answer. */
  silent({ world }, payment) {
    settlePayment(world, payment)
    return new Promise(() => undefined)
  },
}

async function processTagadapayPlanPayment(call: Call) {
  const { world, user, args } = call
  const payment = world.billing.payments.find(
    ({ id, userId }) => id === args.number('invoice_id') && userId === user.id,
  )
  if (!payment) throw notFound('Payment')
  check({ invoice_id: payment.status === 'paid' && 'This is paid already.' })
  const outcome = OUTCOMES[args.text('tagada_token')?.split(':')[0] ?? '']
  return { data: outcome ? await outcome(call, payment) : { status: 'refused', message: 'Your card was declined.' } }
}

/** Payments whose return link was followed. */
const followed = new WeakSet<Payment>()

function submitUpiPaymentClaim({ world, user, args }: Call) {
  const plan = planWith(world, args.number('plan_id'))
  if (!plan) throw notFound('Plan')
  const paymentReference = args.text('payment_reference') ?? ''
  check({
    payment_reference: paymentReference.length < 6 && 'The reference has at least 6 characters.',
    plan_id: Boolean(pendingRequestOf(world, user.id)?.payment) && 'Another payment of yours is still being verified.',
  })
  const isMeant = ({ id, userId, provider, status, ...payment }: Payment) =>
    userId === user.id &&
    (args.has('invoice_id') ? id === args.number('invoice_id') : provider === 'upi' && payment.plan.id === plan.id) &&
    status !== 'paid'
  const meant = world.billing.payments.filter(isMeant)
  // A payer who comes from a return link names no invoice, and may have begun another payment since.
  const payment =
    meant.findLast((one) => followed.has(one)) ?? meant.at(-1) ?? openPayment(world, user, { plan, provider: 'upi' })
  claimPayment(world, user, { payment, paymentReference, userNote: args.text('user_note') })
  return { data: {} }
}

/** Tells which UPI payment a return link belongs to. Each link works once. */
export const upiReturnPaths: ServesPaths<keyof UpiReturnPaths> = {
  'GET /upi/return/:reference': ({ world, user, at }) => {
    const payment = world.billing.payments.find(
      ({ reference, userId }) => reference === at.reference && userId === user.id,
    )
    if (!payment) throw notFound('Payment')
    if (followed.has(payment)) throw new Refusal(410, { message: 'This link was used before.' })
    followed.add(payment)
    const { plan, amount, reference: transaction_ref, status } = payment
    return {
      data: {
        upi_id: world.providers.upi.upi_id,
        payee_name: world.providers.upi.payee_name,
        plan_id: plan.id,
        plan_name: plan.name,
        amount,
        transaction_ref,
        pending_claim_exists: status === 'pending',
        verification_minutes_min: 15,
        verification_minutes_max: 30,
      },
    }
  },
}

export const paymentMethods: Serves<'users', keyof PaymentMethods> = {
  processTagadapayPlanPayment: { flat: processTagadapayPlanPayment },
  submitUpiPaymentClaim: { flat: submitUpiPaymentClaim },
}
