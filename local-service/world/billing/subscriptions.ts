import type { PlanTerm } from '@/types/plan'
import { closeLiveOrders, removeBot } from '../botSettings'
import type { Person } from '../people'
import { planOf, type Plan } from '../plans'
import { removePosition } from '../trading'
import type { World } from '../world'
import { daysOf } from './terms'

const DAY = 86_400_000
/** Milliseconds that a new payer waits for live trading. */
const COOLING_OFF = DAY

const isPaid = (plan: Plan | null) => Boolean(plan?.cost)

/**
 * The time at which a plan begins that is paid for now. A renewal begins at the end of the time that is paid already.
 */
export function beginOf(world: World, person: Person, plan: Plan): number {
  const held = person.plan?.id === plan.id ? world.billing.subscriptions.get(person.id) : undefined
  return Math.max(world.now(), held?.expiresAt ?? 0)
}

/** Puts a user on a plan. A user who leaves a free plan loses all paper trades, and the bots without any other. */
export function grantPlan(world: World, person: Person, plan: Plan, term?: PlanTerm): void {
  const { subscriptions } = world.billing
  const now = world.now()
  const begin = beginOf(world, person, plan)
  if (isPaid(plan) && !isPaid(person.plan)) clearPaperTrading(world, person)
  if (plan.isLiveAllowed && !person.plan?.isLiveAllowed) person.coolingOffUntil = now + COOLING_OFF
  person.plan = plan
  if (!plan.isLiveAllowed) endLiveTrading(world, person)
  if (!isPaid(plan)) {
    subscriptions.delete(person.id)
    return
  }
  const days = daysOf(plan, term)
  subscriptions.set(person.id, {
    plan,
    termLabel: term?.label ?? null,
    expiresAt: days === null ? null : begin + days * DAY,
  })
}

function clearPaperTrading(world: World, person: Person): void {
  for (const bot of world.botsOf(person.id)) {
    for (const trade of world.positionsOfBot(bot)) if (!trade.isLive) removePosition(world, trade)
    if (!world.positionsOfBot(bot).length) removeBot(world, bot)
  }
}

/** Puts a user back on paper trading, at once. */
export function cancelPlan(world: World, person: Person): void {
  const free = planOf(world, null)
  if (free) grantPlan(world, person, free)
}

function endLiveTrading(world: World, person: Person): void {
  for (const bot of world.botsOf(person.id)) {
    if (bot.isLive) closeLiveOrders(world, bot)
    bot.isLive = false
  }
}
