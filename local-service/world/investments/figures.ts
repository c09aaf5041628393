import type { InvestmentStats } from '@/types/investment'
import type { BotRecord } from '../bots'
import { bucketOf, sumOf } from '../figures'
import type { World } from '../world'
import type { PayoutRecord, PlanRecord, SeatRecord } from './records'

export const isHeld = ({ status }: SeatRecord) => status !== 'refunded'
export const isPending = ({ withdrawnAt }: PayoutRecord) => withdrawnAt === null
export const sharesOf = (payouts: PayoutRecord[]) => sumOf(payouts.map(({ share }) => share))

export const countSeats = (seats: { seatCount: number }[]) => seats.reduce((sum, { seatCount }) => sum + seatCount, 0)

export const seatsOf = ({ investments }: World, plan: PlanRecord) =>
  investments.seats.filter(({ planId }) => planId === plan.id)

export const payoutsOf = ({ investments }: World, plan: PlanRecord) =>
  investments.payouts.filter(({ planId }) => planId === plan.id)

export const filledSeats = (world: World, plan: PlanRecord) => countSeats(seatsOf(world, plan).filter(isHeld))

/** The number of seats for which somebody is paying at the moment. */
export const orderedSeats = ({ investments, now }: World, plan: PlanRecord) =>
  countSeats(investments.orders.filter(({ planId, heldUntil }) => planId === plan.id && heldUntil > now()))

const pnlOf = (world: World, bot: BotRecord) => bucketOf(world, world.positionsOfBot(bot)).totalPnL

export const planPnl = (world: World, plan: PlanRecord) => sumOf(plan.bots.map((bot) => pnlOf(world, bot)))

export const batchSize = ({ maxSeatsPerBot, totalSeats }: PlanRecord) => Math.max(1, maxSeatsPerBot ?? totalSeats)

export function investmentStats(world: World): InvestmentStats {
  const { plans, seats, payouts } = world.investments
  const held = seats.filter(isHeld)
  const count = (status: PlanRecord['status']) => plans.filter((plan) => plan.status === status).length
  return {
    total_plans: plans.length,
    draft_plans: count('draft'),
    open_plans: count('open'),
    deployed_plans: count('deployed'),
    closed_plans: count('closed'),
    cancelled_plans: count('cancelled'),
    total_active_seats: countSeats(seats.filter(({ status }) => status === 'active')),
    total_users_invested: new Set(held.map(({ userId }) => userId)).size,
    total_invested: sumOf(held.map(({ amountPaid }) => amountPaid)),
    total_pnl: sumOf(plans.map((plan) => planPnl(world, plan))),
    pending_payouts: sharesOf(payouts.filter(isPending)),
    paid_payouts: sharesOf(payouts.filter((payout) => !isPending(payout))),
    total_commission: sumOf(payouts.map(({ commission }) => commission)),
  }
}
