import type {
  InvestmentAdminAccount,
  InvestmentPayout,
  InvestmentPlan,
  InvestmentPlanDetailStats,
  InvestmentPlanStats,
  InvestmentSeat,
  StaffInvestmentPlan,
} from '@/types/investment'
import { toBot } from '../botRecord'
import { dayNumber, dayText, isoText, startOfDay, weekday } from '../calendar'
import { EVER } from '../periods'
import { money } from '../random'
import type { World } from '../world'
import { batchSize, filledSeats, isPending, orderedSeats, payoutsOf, planPnl, seatsOf } from './figures'
import type { InvestmentAccount, PayoutRecord, PlanRecord, SeatRecord } from './records'

/** Milliseconds after which an open plan stops waiting for buyers. */
const SALE = 60 * 86_400_000

const timeOr = (time: number | null) => (time === null ? null : isoText(time))
const ownerOf = (world: World, userId: number) => {
  const name = world.person(userId)?.name
  return name ? { name } : null
}

export function toPlan(world: World, plan: PlanRecord): InvestmentPlan {
  const { id, name, description, status, isPaper, seatCost, totalSeats, maxSeatsPerBot, bots, botConfig } = plan
  return {
    id,
    name,
    description,
    status,
    is_paper: isPaper,
    total_budget: money(seatCost * totalSeats),
    seat_cost: seatCost,
    total_seats: totalSeats,
    filled_seats: filledSeats(world, plan),
    pending_seats_count: orderedSeats(world, plan),
    max_seats_per_bot: maxSeatsPerBot,
    plan_bots: bots.map((bot, batch) => ({
      id: bot.id,
      bot_id: bot.id,
      bot_batch_index: batch,
      bot: world.bots.includes(bot) ? toBot(world, bot, world.positionsOfBot(bot), EVER) : null,
    })),
    bot_config: botConfig,
  }
}

export function toSeat(world: World, seat: SeatRecord): InvestmentSeat {
  const plan = world.investments.plans.find(({ id }) => id === seat.planId)
  return {
    id: seat.id,
    user_id: seat.userId,
    user: ownerOf(world, seat.userId),
    investment_plan_id: seat.planId,
    investment_plan: plan ? toPlan(world, plan) : null,
    seat_count: seat.seatCount,
    amount_paid: seat.amountPaid,
    status: seat.status,
    is_paper: plan?.isPaper ?? false,
    activated_at: timeOr(seat.activatedAt),
    created_at: isoText(seat.createdAt),
  }
}

export function toPayout(world: World, payout: PayoutRecord): InvestmentPayout {
  const plan = world.investments.plans.find(({ id }) => id === payout.planId)
  return {
    id: payout.id,
    user_id: payout.userId,
    user: ownerOf(world, payout.userId),
    investment_plan_id: payout.planId,
    investment_plan: plan ? { name: plan.name } : null,
    week_start: dayText(payout.from),
    week_end: dayText(payout.to),
    user_seat_count: payout.seatCount,
    total_plan_pnl: payout.planPnl,
    user_share: payout.share,
    admin_commission: payout.commission,
    net_user_share: money(payout.share - payout.commission),
    status: payout.withdrawnAt === null ? 'pending' : 'withdrawn',
    withdrawn_at: timeOr(payout.withdrawnAt),
  }
}

export const toAccount = (account: InvestmentAccount): InvestmentAdminAccount => ({
  id: account.id,
  label: account.label,
  demate_name: account.demateName,
  demate_accounts_model_id: account.brokerAccountId,
  is_active: account.isActive,
  created_at: isoText(account.createdAt),
})

/** The plan's record in the staff's list. The view of a single plan adds holders and payouts. */
export function toStaffPlan(world: World, plan: PlanRecord): StaffInvestmentPlan {
  const creator = world.person(plan.creatorId)
  const told = toPlan(world, plan)
  return {
    ...told,
    available_seats: Math.max(0, plan.totalSeats - (told.filled_seats ?? 0)),
    seat_count_mode: plan.seatMode,
    created_at: isoText(plan.createdAt),
    auto_cancel_at: plan.status === 'open' ? isoText(plan.createdAt + SALE) : null,
    deployed_at: timeOr(plan.deployedAt),
    last_payout_at: payoutsOf(world, plan).length ? timeOr(plan.paidUntil) : null,
    admin_account: plan.account && toAccount(plan.account),
    creator: creator ? { id: creator.id, name: creator.name } : null,
  }
}

export const toWholePlan = (world: World, plan: PlanRecord): StaffInvestmentPlan => ({
  ...toStaffPlan(world, plan),
  seats: seatsOf(world, plan).map((seat) => ({ ...toSeat(world, seat), investment_plan: undefined })),
  payouts: payoutsOf(world, plan)
    .sort((one, other) => other.to - one.to || one.id - other.id)
    .map((payout) => toPayout(world, payout)),
})

export const toPlanStats = (world: World, plan: PlanRecord): InvestmentPlanStats => ({
  deployed_bots: plan.bots.length,
  total_bots: plan.bots.length || Math.ceil(plan.totalSeats / batchSize(plan)),
  total_pnl: planPnl(world, plan),
  bot_ids: plan.bots.map(({ id }) => id),
})

export function toDetailStats(world: World, plan: PlanRecord): InvestmentPlanDetailStats {
  const today = dayNumber(world.time())
  const saturday = today + ((6 - weekday(today) + 7) % 7 || 7)
  return {
    ...toPlanStats(world, plan),
    pending_payouts: payoutsOf(world, plan).filter(isPending).length,
    next_payout_date: plan.status === 'deployed' ? isoText(startOfDay(saturday)) : null,
  }
}
