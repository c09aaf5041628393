import { planWith } from '../plans'
import type { World } from '../world'
import type { UpgradeRequest } from './billing'
import { openPayment } from './payments'

interface Earlier extends Partial<Pick<UpgradeRequest, 'status' | 'userNote' | 'adminNote'>> {
  userId: number
  planId: number
  hoursAgo: number
  /** The reference of a payment by UPI. A request without one is only a wish. */
  reference?: string
}

const HOUR = 3_600_000

const EARLIER: readonly Earlier[] = [
  { userId: 23, planId: 3, hoursAgo: 210, reference: '607112845530', status: 'approved' },
  {
    userId: 25,
    planId: 3,
    hoursAgo: 74,
    reference: '607000000000',
    status: 'rejected',
    adminNote: 'No payment with this reference has arrived. Please send us the number from your bank.',
  },
  { userId: 24, planId: 2, hoursAgo: 26, userNote: 'My friend told me that you can start the plan before I pay.' },
  { userId: 22, planId: 3, hoursAgo: 3, reference: '607391120457' },
  { userId: 21, planId: 3, hoursAgo: 1, reference: '607398841206', userNote: 'Paid from my wife’s account.' },
]

/** Adds earlier requests. Some wait for staff, others have been decided. */
export function addEarlierRequests(world: World): void {
  for (const { userId, planId, hoursAgo, reference = null, ...given } of EARLIER) {
    const person = world.person(userId)
    const plan = planWith(world, planId)
    if (!person || !plan) continue
    const createdAt = world.now() - hoursAgo * HOUR
    const { status = 'pending' } = given
    const decidedAt = status === 'pending' ? null : createdAt + HOUR / 2
    const payment = reference === null ? null : openPayment(world, person, { plan, provider: 'upi' })
    if (payment) {
      const became = { pending: 'pending', approved: 'paid', rejected: 'refused' } as const
      payment.status = became[status]
      payment.startedAt = createdAt
      payment.endedAt = decidedAt
      if (status === 'approved') payment.validFrom = decidedAt
    }
    world.billing.requests.push({
      id: world.nextId(),
      userId,
      currentPlan: status === 'approved' ? planWith(world, 2) : person.plan,
      plan,
      payment,
      status,
      paymentMethod: payment && 'upi',
      paymentReference: reference,
      userNote: null,
      adminNote: null,
      createdAt,
      decidedAt,
      decidedBy: decidedAt === null ? null : 'Arjun Menon',
      ...given,
    })
  }
}
