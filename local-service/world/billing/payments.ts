import type { PaymentProviderKey } from '@/types/billing'
import type { PlanTerm } from '@/types/plan'
import { notify } from '../notices'
import type { Person } from '../people'
import type { Plan } from '../plans'
import type { World } from '../world'
import type { Payment, UpgradeRequest } from './billing'
import { beginOf, grantPlan } from './subscriptions'

interface Order {
  plan: Plan
  term?: PlanTerm
  provider: PaymentProviderKey
}

export function openPayment(world: World, person: Person, { plan, term, provider }: Order): Payment {
  const id = world.nextId()
  const payment: Payment = {
    id,
    userId: person.id,
    plan,
    term,
    amount: Number(term?.cost ?? plan.cost),
    provider,
    reference: `OB-${id}`,
    status: 'open',
    startedAt: world.now(),
    endedAt: null,
    validFrom: null,
  }
  world.billing.payments.push(payment)
  return payment
}

/** Confirms a payment and gives the payer the plan. However often it is confirmed, a payment counts once. */
export function settlePayment(world: World, payment: Payment): void {
  const person = world.person(payment.userId)
  if (payment.status === 'paid' || !person) return
  const validFrom = beginOf(world, person, payment.plan)
  Object.assign(payment, { status: 'paid', endedAt: world.now(), validFrom } satisfies Partial<Payment>)
  grantPlan(world, person, payment.plan, payment.term)
  endWish(world, payment)
}

/** Approves the payer's open wishes for the paid plan: nobody has to grant it any more. */
function endWish({ billing, now }: World, { userId, plan }: Payment): void {
  for (const request of billing.requests) {
    const isWish = request.status === 'pending' && request.payment === null
    if (!isWish || request.userId !== userId || request.plan.id !== plan.id) continue
    request.status = 'approved'
    request.decidedAt = now()
  }
}

/** Waits for the payer's bank, which confirms the payment in `wait` milliseconds; without a time it never does. */
export function awaitPayment(world: World, payment: Payment, wait?: number): void {
  if (payment.status === 'paid') return
  Object.assign(payment, { status: 'pending', endedAt: null } satisfies Partial<Payment>)
  if (wait !== undefined) world.billing.awaited.set(payment, world.now() + wait)
}

export function failPayment(world: World, payment: Payment, status: 'refused' | 'cancelled' | 'expired'): void {
  if (payment.status === 'paid') return
  Object.assign(payment, { status, endedAt: world.now() } satisfies Partial<Payment>)
}

const DECISIONS = {
  approved: ({ name }: Plan) => ({
    title: `Your ${name} plan is active`,
    message: 'Its limits apply to your bots now.',
  }),
  rejected: ({ name }: Plan) => ({
    title: `Your request for ${name} was declined`,
    message: 'Ask support if you have paid.',
  }),
}

function tellDecision(world: World, userId: number, text: { title: string; message: string }): void {
  notify(world, userId, { ...text, channel_type: 'announcement', channel_name: 'Announcements' })
}

/** Settles the payments that banks have confirmed by now, and notifies their payers. */
export function confirmAwaited(world: World): void {
  const { awaited } = world.billing
  for (const [payment, at] of awaited) {
    if (at > world.now()) continue
    awaited.delete(payment)
    settlePayment(world, payment)
    tellDecision(world, payment.userId, DECISIONS.approved(payment.plan))
  }
}

/** Carries out the staff's decision on a request. Approving a claim confirms its payment. */
export function decideRequest(
  world: World,
  request: UpgradeRequest,
  { status, by, note }: { status: 'approved' | 'rejected'; by: Person; note: string | null },
): void {
  if (request.status !== 'pending') return
  request.status = status
  request.adminNote = note
  request.decidedAt = world.now()
  request.decidedBy = by.name
  const { payment, plan, userId } = request
  const person = world.person(userId)
  if (status === 'rejected') {
    if (payment) failPayment(world, payment, 'refused')
  } else if (payment) settlePayment(world, payment)
  else if (person) grantPlan(world, person, plan)
  tellDecision(world, userId, DECISIONS[status](plan))
}
