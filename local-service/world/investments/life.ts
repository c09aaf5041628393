import type { InvestmentBotConfig } from '@/types/investment'
import { Args } from '../../http/args'
import { check, Refusal } from '../../http/refusal'
import { NEW_BOT, type BotRecord } from '../bots'
import { saveSettings } from '../botSettings'
import { dayNumber } from '../calendar'
import { sumOf } from '../figures'
import type { Person } from '../people'
import { pnlAt } from '../positions'
import { money } from '../random'
import { openPosition } from '../trading'
import type { World } from '../world'
import { batchSize, filledSeats, isHeld, orderedSeats, seatsOf } from './figures'
import type { PayoutRecord, PlanRecord, SeatOrder } from './records'

/** The share of each paid-out gain that the company keeps. */
const COMMISSION = 0.1
/** The most seats that can be bought at once. */
const MOST_SEATS = 30
/** Milliseconds for which seats are kept for a buyer who is paying. */
const HOLD = 15 * 60_000

type NewPlan = Pick<PlanRecord, 'name' | 'description' | 'isPaper' | 'seatCost' | 'totalSeats' | 'creatorId'> &
  Partial<PlanRecord>

export function addPlan(world: World, given: NewPlan): PlanRecord {
  const plan: PlanRecord = {
    status: 'draft',
    maxSeatsPerBot: null,
    seatMode: 'explicit',
    account: null,
    botConfig: {},
    createdAt: world.now(),
    ...given,
    id: world.nextId(),
    bots: [],
    deployedAt: null,
    paidUntil: null,
  }
  world.investments.plans.push(plan)
  return plan
}

export function duplicatePlan(world: World, source: PlanRecord, name: string, creator: Person): PlanRecord {
  return addPlan(world, { ...source, name, creatorId: creator.id, status: 'draft', createdAt: world.now() })
}

function refuseUnless(plan: PlanRecord, status: PlanRecord['status'], message: string): void {
  if (plan.status !== status) throw new Refusal(422, { message })
}

export function publishPlan(plan: PlanRecord): void {
  refuseUnless(plan, 'draft', 'Only a draft can be published.')
  plan.status = 'open'
}

/** Gives a user seats. They join those that the user has in the plan. */
export function grantSeats(world: World, plan: PlanRecord, userId: number, seatCount: number): void {
  const amountPaid = money(seatCount * plan.seatCost)
  const held = seatsOf(world, plan).find((seat) => seat.userId === userId && isHeld(seat))
  if (held) {
    held.seatCount += seatCount
    held.amountPaid = money(held.amountPaid + amountPaid)
    return
  }
  world.investments.seats.push({
    id: world.nextId(),
    planId: plan.id,
    userId,
    seatCount,
    amountPaid,
    status: 'pending',
    createdAt: world.now(),
    activatedAt: null,
  })
}

/** Buys seats. Those of a paper plan are granted at once; others are kept until they are paid for. */
export function buySeats(world: World, plan: PlanRecord, userId: number, seatCount: number): SeatOrder | null {
  const available = plan.totalSeats - filledSeats(world, plan) - orderedSeats(world, plan)
  refuseUnless(plan, 'open', 'Seats of this plan are not on sale.')
  check({
    seat_count:
      (!(Number.isInteger(seatCount) && seatCount > 0) && 'Choose at least one seat.') ||
      (seatCount > MOST_SEATS && `At most ${MOST_SEATS} seats can be bought at once.`) ||
      (seatCount > available && `Only ${Math.max(0, available)} seats are left.`),
  })
  if (plan.isPaper) {
    grantSeats(world, plan, userId, seatCount)
    return null
  }
  const order = {
    reference: `SEAT-${world.nextId()}`,
    planId: plan.id,
    userId,
    seatCount,
    heldUntil: world.now() + HOLD,
  }
  world.investments.orders.push(order)
  return order
}

/** Takes an order off the list. Null if it isn't there, or if its seats are no longer kept for the buyer. */
export function endOrder({ investments, now }: World, reference?: string): SeatOrder | null {
  const place = investments.orders.findIndex((order) => order.reference === reference)
  const [order] = place < 0 ? [] : investments.orders.splice(place, 1)
  return order && order.heldUntil > now() ? order : null
}

/** The user who trades for a plan: the owner of its account, or else its creator. */
const traderOf = (world: World, { account, creatorId }: PlanRecord) =>
  world.brokerAccounts.find(({ id }) => id === account?.brokerAccountId)?.userId ?? creatorId

function nameFor(world: World, userId: number, { name }: InvestmentBotConfig): string {
  const taken = new Set(world.botsOf(userId).map((bot) => bot.name))
  const wanted = String(name ?? '').trim() || 'Investment Bot'
  if (!taken.has(wanted)) return wanted
  for (let place = 2; ; place++) if (!taken.has(`${wanted} ${place}`)) return `${wanted} ${place}`
}

function createBatchBot(world: World, plan: PlanRecord, seats: number): BotRecord {
  const userId = traderOf(world, plan)
  const trader = world.person(userId)
  if (!trader) throw new Refusal(422, { message: 'The account of this plan has no owner.' })
  const bot: BotRecord = {
    ...NEW_BOT,
    id: world.nextId(),
    userId,
    name: '',
    maxBudgetForBotAction: money(seats * plan.seatCost),
    demate_accounts_model_id: plan.account?.brokerAccountId ?? null,
  }
  saveSettings(world, trader, bot, new Args({}, { ...plan.botConfig, name: nameFor(world, userId, plan.botConfig) }))
  bot.status = true
  bot.isLive = !plan.isPaper
  world.bots.push(bot)
  return bot
}

export function deployPlan(world: World, plan: PlanRecord, { fill = false, at = world.time() } = {}): void {
  refuseUnless(plan, 'open', 'Only an open plan can be deployed.')
  const unsold = plan.totalSeats - filledSeats(world, plan)
  if (unsold === plan.totalSeats && !fill) throw new Refusal(422, { message: 'Nobody holds a seat of this plan yet.' })
  if (fill && unsold > 0) grantSeats(world, plan, traderOf(world, plan), unsold)
  const size = batchSize(plan)
  for (let left = filledSeats(world, plan); left > 0; left -= size)
    plan.bots.push(createBatchBot(world, plan, Math.min(size, left)))
  plan.status = 'deployed'
  plan.deployedAt = at
  for (const seat of seatsOf(world, plan).filter(isHeld)) {
    seat.status = 'active'
    seat.activatedAt = at
  }
}

/** Opens a first trade for each of the plan's bots, which begin to trade at once. */
export function startTrading(world: World, plan: PlanRecord): void {
  for (const bot of plan.bots) openPosition(world, bot, world.time(), [])
}

export function cancelPlan(world: World, plan: PlanRecord): void {
  refuseUnless(plan, 'open', 'Only an open plan can be cancelled.')
  plan.status = 'cancelled'
  for (const seat of seatsOf(world, plan)) seat.status = 'refunded'
}

/** Shares out the results of all trades that the plan's bots have closed since the last payout. */
export function payOut(world: World, plan: PlanRecord, until = world.time()): PayoutRecord[] {
  refuseUnless(plan, 'deployed', 'Only a deployed plan has payouts.')
  const since = plan.paidUntil ?? -Infinity
  const closed = plan.bots
    .flatMap((bot) => world.positionsOfBot(bot))
    .flatMap((position) => {
      const { closedAt: at } = position
      return at !== null && at > since && at <= until ? [{ at, pnl: pnlAt(position, world.prices, at) }] : []
    })
  if (!closed.length) throw new Refusal(422, { message: 'No trade was closed since the last payout.' })
  const days = closed.map(({ at }) => dayNumber(at))
  const planPnl = sumOf(closed.map(({ pnl }) => pnl))
  const filled = filledSeats(world, plan)
  const payouts = seatsOf(world, plan)
    .filter(({ status }) => status === 'active')
    .map(({ userId, seatCount }): PayoutRecord => {
      const share = money((planPnl * seatCount) / filled)
      return {
        id: world.nextId(),
        planId: plan.id,
        userId,
        seatCount,
        from: Math.min(...days),
        to: Math.max(...days),
        planPnl,
        share,
        commission: money(Math.max(0, share) * COMMISSION),
        withdrawnAt: null,
      }
    })
  world.investments.payouts.push(...payouts)
  plan.paidUntil = until
  return payouts
}

export function withdraw(world: World, payout: PayoutRecord): void {
  if (payout.withdrawnAt !== null) throw new Refusal(422, { message: 'This payout was withdrawn already.' })
  payout.withdrawnAt = world.now()
}
