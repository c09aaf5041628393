import type { InvestmentSummary } from '@/types/investment'
import { bucketOf, isOpen, sumOf } from '../figures'
import { money } from '../random'
import type { World } from '../world'
import { toSeat } from './answers'
import { batchSize, countSeats, filledSeats, isHeld, isPending, seatsOf, sharesOf } from './figures'
import type { PlanRecord } from './records'

/** A bot's budget in rupees: the price of its batch of seats. */
function budgetOf(world: World, plan: PlanRecord, batch: number): number {
  const seats = Math.min(batchSize(plan), filledSeats(world, plan) - batch * batchSize(plan))
  return money(Math.max(0, seats) * plan.seatCost)
}

/** A holder's share of the plan's results, from 0 to 1. */
function shareOf(world: World, plan: PlanRecord, userId: number): number {
  const own = seatsOf(world, plan).filter((seat) => seat.userId === userId && seat.status === 'active')
  return countSeats(own) / Math.max(1, filledSeats(world, plan))
}

/** All investments of a user. The totals are the sums of the figures by plan and by bot. */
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
