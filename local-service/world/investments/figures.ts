import type { InvestmentStats, InvestmentSummary } from '@/types/investment'
import type { BotRecord } from '../bots'
import { bucketOf, isOpen, sumOf } from '../figures'
import { money } from '../random'
import type { World } from '../world'
import { toSeat } from './answers'
import type { PayoutRecord, PlanRecord, SeatRecord } from './records'

export const isHeld = ({ status }: SeatRecord) => status !== 'refunded'
export const isPending = ({ withdrawnAt }: PayoutRecord) => withdrawnAt === null
const sharesOf = (payouts: PayoutRecord[]) => sumOf(payouts.map(({ share }) => share))

const countSeats = (seats: { seatCount: number }[]) => seats.reduce((sum, { seatCount }) => sum + seatCount, 0)

export const seatsOf = ({ investments }: World, plan: PlanRecord) =>
  investments.seats.filter(({ planId }) => planId === plan.id)

export const payoutsOf = ({ investments }: World, plan: PlanRecord) =>
  investments.payouts.filter(({ planId }) => planId === plan.id)

export const filledSeats = (world: World, plan: PlanRecord) => countSeats(seatsOf(world, plan).filter(isHeld))

/** Those that somebody is paying for at the moment. */
export const orderedSeats = ({ investments, now }: World, plan: PlanRecord) =>
  countSeats(investments.orders.filter(({ planId, heldUntil }) => planId === plan.id && heldUntil > now()))

const pnlOf = (world: World, bot: BotRecord) => bucketOf(world, world.positionsOfBot(bot)).totalPnL

export const planPnl = (world: World, plan: PlanRecord) => sumOf(plan.bots.map((bot) => pnlOf(world, bot)))

export const batchSize = ({ maxSeatsPerBot, totalSeats }: PlanRecord) => Math.max(1, maxSeatsPerBot ?? totalSeats)

/** What each of a plan's bots trades with: the price of its batch of seats. */
function budgetOf(world: World, plan: PlanRecord, batch: number): number {
  const seats = Math.min(batchSize(plan), filledSeats(world, plan) - batch * batchSize(plan))
  return money(Math.max(0, seats) * plan.seatCost)
}

/** A holder's part of all that a plan makes. */
function shareOf(world: World, plan: PlanRecord, userId: number): number {
  const own = seatsOf(world, plan).filter((seat) => seat.userId === userId && seat.status === 'active')
  return countSeats(own) / Math.max(1, filledSeats(world, plan))
}

/** Everything that somebody has invested. The totals are the sums of what is told of each plan and each bot. */
export function summaryOf(world: World, userId: number): Required<InvestmentSummary> {
  const seats = world.investments.seats.filter((seat) => seat.userId === userId)
  const plans = world.investments.plans.filter(({ id }) => seats.some(({ planId }) => planId === id))
  const pending = world.investments.payouts.filter((payout) => payout.userId === userId && isPending(payout))
  const bots = plans.flatMap((plan) =>
    plan.bots.map((bot, batch) => {
      const positions = world.positionsOfBot(bot)
      const figures = bucketOf(world, positions)
      return {
        id: bot.id,
        plan,
        figures,
        closed: bucketOf(
          world,
          positions.filter((position) => !isOpen(position)),
        ),
        budget: budgetOf(world, plan, batch),
        share: money(figures.totalPnL * shareOf(world, plan, userId)),
      }
    }),
  )
  const byBot = (tell: (bot: (typeof bots)[number]) => number) =>
    Object.fromEntries(bots.map((bot) => [String(bot.id), tell(bot)]))

  return {
    seats: seats.map((seat) => toSeat(world, seat)),
    stats: {
      total_seats: countSeats(seats.filter(isHeld)),
      net_pnl: sumOf(bots.map(({ share }) => share)),
      pending_payouts: sharesOf(pending),
    },
    plan_stats: Object.fromEntries(
      plans.map((plan) => [
        String(plan.id),
        {
          total_pnl: sumOf(bots.filter((bot) => bot.plan === plan).map(({ share }) => share)),
          pending_payouts: sharesOf(pending.filter(({ planId }) => planId === plan.id)),
        },
      ]),
    ),
    bot_pnls: byBot(({ figures }) => figures.totalPnL),
    bot_investments: byBot(({ budget }) => budget),
    bot_trade_counts: byBot(({ figures }) => figures.totalTrades),
    bot_profit_trades: byBot(({ closed }) => closed.positiveTradeCount),
    bot_loss_trades: byBot(({ closed }) => closed.negativeTradeCount),
    bot_open_trades: byBot(({ figures, closed }) => figures.totalTrades - closed.totalTrades),
    bot_user_pnls: byBot(({ share }) => share),
  }
}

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
