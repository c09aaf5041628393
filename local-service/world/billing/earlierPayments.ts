import { termsOf } from '../plans'
import { turn } from '../random'
import type { World } from '../world'
import { openPayment } from './payments'
import { daysOf, providersOf } from './terms'

const DAY = 86_400_000
const PERIODS = 3

/** Who has a paid plan has paid for it, one period after the other, and is somewhere in the last of them. */
export function addEarlierPayments(world: World): void {
  for (const person of world.people) {
    const { id, plan } = person
    if (!plan?.cost) continue
    const [term] = termsOf(plan)
    const length = (daysOf(plan, term) ?? 0) * DAY
    const lastAt = world.now() - (2 + (id % 20)) * DAY
    for (let before = PERIODS - 1; before >= 0; before--) {
      const paidAt = lastAt - before * length
      const payment = openPayment(world, person, { plan, term, provider: turn(id + before, providersOf(plan)) })
      Object.assign(payment, { status: 'paid', startedAt: paidAt, endedAt: paidAt })
    }
    world.billing.subscriptions.set(id, {
      plan,
      termLabel: term?.label ?? null,
      startedAt: lastAt - (PERIODS - 1) * length,
      expiresAt: lastAt + length,
    })
  }
}
