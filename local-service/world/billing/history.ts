import { isOfCrowd } from '../crowd'
import { termsOf } from '../plans'
import type { Person } from '../people'
import { chance, pick } from '../random'
import type { World } from '../world'
import type { Payment } from './billing'
import { daysOf, providersOf } from './terms'

const DAY = 86_400_000

/** Adds the past payments of everybody who is on a paid plan at the start. */
export function addPaidPlans(world: World, people: readonly Person[]): void {
  const { payments, subscriptions } = world.billing
  const paid = people.flatMap((person) => {
    const own = paymentsOf(world, person)
    const last = own.at(-1)
    if (last) {
      const { plan, term, startedAt } = last
      const expiresAt = startedAt + (daysOf(plan, term) ?? 0) * DAY
      subscriptions.set(person.id, {
        plan,
        termLabel: term?.label ?? null,
        expiresAt,
      })
    }
    return own
  })
  payments.push(...paid)
  payments.sort((one, other) => one.startedAt - other.startedAt)
}

/** The payments of one person, each following the last, up to the one whose time still runs. */
function paymentsOf(world: World, { id: userId, plan, created_at }: Person): Payment[] {
  if (!plan?.cost) return []
  const draw = (what: number) => chance(world.seed, userId, 200 + what)
  const now = world.now()
  const created = Math.min(Date.parse(created_at), now - DAY)
  const isKnown = !isOfCrowd(userId)
  const term = termsOf(plan)[isKnown || draw(0) < 0.8 ? 0 : 1]
  const length = Math.max(1, daysOf(plan, term) ?? 0) * DAY
  const provider = pick(draw(2), providersOf(plan))
  const payments: Payment[] = []
  for (let at = created + (isKnown ? 0 : draw(1) ** 3) * (now - DAY - created); at < now; at += length) {
    const id = 500_000 + userId * 100 + payments.length
    payments.push({
      id,
      userId,
      plan,
      term,
      amount: Number(term?.cost ?? plan.cost),
      provider,
      reference: `OB-${id}`,
      status: 'paid',
      startedAt: at,
      endedAt: at + 60_000,
      validFrom: at,
    })
  }
  return payments
}
