import type { Person } from '../people'
import type { World } from '../world'
import type { Payment, UpgradeRequest } from './billing'
import { awaitPayment } from './payments'

interface Claim {
  payment: Payment
  paymentReference: string
  userNote: string | null
}

/** The request of a user on which staff have yet to decide. A claim to have paid goes before a mere wish for a plan. */
export function pendingRequestOf({ billing }: World, userId: number): UpgradeRequest | undefined {
  const pending = billing.requests.filter((request) => request.userId === userId && request.status === 'pending')
  return pending.find(({ payment }) => payment) ?? pending[0]
}

/** Takes a user's claim to have paid by UPI. Staff look for the money and decide. */
export function claimPayment(world: World, person: Person, claim: Claim): UpgradeRequest {
  awaitPayment(world, claim.payment)
  const request: UpgradeRequest = {
    ...claim,
    plan: claim.payment.plan,
    id: world.nextId(),
    userId: person.id,
    currentPlan: person.plan,
    status: 'pending',
    paymentMethod: 'upi',
    adminNote: null,
    createdAt: world.now(),
    decidedAt: null,
    decidedBy: null,
  }
  world.billing.requests.push(request)
  return request
}
