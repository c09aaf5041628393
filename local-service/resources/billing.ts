import type { CheckoutStart, PaymentProviderKey, PlanCatalogue, PlanOnOffer, PlanSubscription } from '@/types/billing'
import type { BillingMethods } from '@/types/remote/billing'
import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import type { Payment, PaymentStatus, Subscription } from '../world/billing/billing'
import { pendingRequestOf } from '../world/billing/claims'
import { openPayment } from '../world/billing/payments'
import { cancelPlan } from '../world/billing/subscriptions'
import { providersOf, RUPEES_PER_DOLLAR } from '../world/billing/terms'
import { dayNumber } from '../world/calendar'
import { termsOf, type Plan } from '../world/plans'
import type { World } from '../world/world'

const DAY = 86_400_000
const GRACE = 3 * DAY

/** The payment providers that take a payment for the plan at present. */
const providersOn = ({ providers }: World, plan: Plan) =>
  providersOf(plan).filter((key) => key !== 'upi' || providers.upi.enabled)

const onOffer = (world: World, plan: Plan): PlanOnOffer => ({
  id: plan.id,
  name: plan.name,
  cost: plan.cost,
  validityInDays: plan.validityInDays,
  maxBotLimit: plan.maxBotLimit,
  isLiveAllowed: plan.isLiveAllowed,
  status: plan.status,
  terms: termsOf(plan),
  payment_providers: providersOn(world, plan).map((key) => ({ key })),
})

function toSubscription({ expiresAt, termLabel }: Subscription, now: number): PlanSubscription {
  const terms = { term_label: termLabel, is_lifetime: expiresAt === null }
  if (expiresAt === null) return { ...terms, status: 'active' }
  const isOver = expiresAt < now
  return {
    ...terms,
    status: isOver ? 'grace' : 'active',
    grace_ends_at: isOver ? new Date(expiresAt + GRACE).toISOString() : null,
    expires_at: new Date(expiresAt).toISOString(),
    days_left: Math.max(0, dayNumber(expiresAt) - dayNumber(now)),
  }
}

function getAvailablePlans({ world, user }: Call): { data: PlanCatalogue } {
  const subscription = world.billing.subscriptions.get(user.id)
  const request = pendingRequestOf(world, user.id)
  return {
    data: {
      plans: world.plans.filter(({ status }) => status).map((plan) => onOffer(world, plan)),
      currentPlan: user.plan && onOffer(world, user.plan),
      subscription: subscription ? toSubscription(subscription, world.now()) : null,
      pending_request: request
        ? {
            payment_method: request.paymentMethod,
            requested_plan_name: request.plan.name,
            payment_reference: request.paymentReference,
          }
        : null,
      can_cancel_paid_subscription: Boolean(subscription?.expiresAt),
      display_pricing: { usd_inr_rate: RUPEES_PER_DOLLAR },
    },
  }
}

const UPI_APPS = [
  ['gpay', 'Google Pay'],
  ['phonepe', 'PhonePe'],
  ['paytm', 'Paytm'],
  ['bhim', 'BHIM'],
  ['cred', 'CRED'],
  ['amazonpay', 'Amazon Pay'],
] as const

function upiRequest(payment: Payment, { world }: Call): CheckoutStart {
  const { plan, term, amount, reference } = payment
  const { upi_id, payee_name } = world.providers.upi
  const values = { pa: upi_id, pn: payee_name, am: amount.toFixed(2), cu: 'INR', tn: reference }
  // Payment apps show a plus sign as it is.
  const query = new URLSearchParams(values).toString().replaceAll('+', '%20')
  return {
    mode: 'upi',
    payment: {
      upi_id,
      payee_name,
      plan_id: plan.id,
      plan_term_id: term?.id ?? null,
      invoice_id: payment.id,
      plan_name: plan.name,
      term_label: term?.label,
      amount,
      transaction_ref: reference,
      apps: UPI_APPS.map(([key, label]) => ({ key, label, url: `upi://pay?${query}` })),
      qr_data: `upi://pay?${query}`,
      verification_minutes_min: 15,
      verification_minutes_max: 30,
    },
  }
}

const cardIntent = ({ id, plan, term, amount }: Payment): CheckoutStart => ({
  mode: 's2s',
  payment: {
    plan_id: plan.id,
    plan_term_id: term?.id ?? null,
    invoice_id: id,
    variant_id: `variant-${plan.id}`,
    plan_name: plan.name,
    term_label: term?.label,
    amount: amount * 100,
    environment: 'development',
  },
})

const hostedPage = ({ reference }: Payment, { origin }: Call): CheckoutStart => ({
  checkout_url: `${origin}/auth/pay?${new URLSearchParams({ order: reference })}`,
})

const STARTS: Record<PaymentProviderKey, (payment: Payment, call: Call) => CheckoutStart> = {
  tagadapay: cardIntent,
  upi: upiRequest,
  zelvo: hostedPage,
  creem: hostedPage,
}

function startPlanCheckout(call: Call<'plan_id' | 'plan_term_id' | 'provider'>) {
  const { world, user, args } = call
  const plan = world.plans.find(({ id, status }) => status && id === args.number('plan_id'))
  if (!plan) throw notFound('Plan')
  const term = termsOf(plan).find(({ id }) => id === args.number('plan_term_id'))
  const provider = providersOn(world, plan).find((key) => key === args.text('provider'))
  check({
    plan_term_id: args.has('plan_term_id') && !term && 'This billing period is no longer offered.',
    provider: !provider && 'This plan can’t be paid for that way.',
  })
  if (!provider) throw notFound('Provider')
  return { data: STARTS[provider](openPayment(world, user, { plan, term, provider }), call) }
}

const ZELVO_STATES: Record<PaymentStatus, { status: string; message: string }> = {
  open: { status: 'awaiting', message: 'We have not heard of your payment yet.' },
  pending: { status: 'awaiting', message: 'Your bank has yet to confirm the payment.' },
  paid: { status: 'paid', message: 'Your payment has arrived.' },
  refused: { status: 'failed', message: 'Your bank refused the payment. No money was deducted.' },
  cancelled: { status: 'cancelled', message: 'The payment was cancelled.' },
  expired: { status: 'expired', message: 'The time to pay is over. No money was deducted.' },
}

function syncZelvoPlanPayment({ world, user, args }: Call<'order'>) {
  const payment = world.billing.payments.find(
    ({ reference, userId }) => reference === args.text('order') && userId === user.id,
  )
  if (!payment) return { data: { granted: false, status: 'not_found', message: 'There is no such payment.' } }
  return { data: { granted: payment.status === 'paid', ...ZELVO_STATES[payment.status] } }
}

function cancelPaidPlanSubscription({ world, user, args }: Call<'reason'>) {
  check({
    reason: !args.text('reason') && 'The reason is required.',
    plan: !world.billing.subscriptions.get(user.id)?.expiresAt && 'You have no subscription to cancel.',
  })
  cancelPlan(world, user)
  return { data: { message: 'Your subscription is cancelled. You are on the paper plan now.' } }
}

export const billingMethods: Serves<'users', keyof BillingMethods> = {
  getAvailablePlans: { flat: getAvailablePlans },
  startPlanCheckout: { flat: startPlanCheckout },
  syncZelvoPlanPayment: { flat: syncZelvoPlanPayment },
  cancelPaidPlanSubscription: { flat: cancelPaidPlanSubscription },
}
