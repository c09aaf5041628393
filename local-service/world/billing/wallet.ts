import { gradeOf } from '@/shared/formats/tones'
import type { PerTrade, WalletBalances, WalletMovement } from '@/types/wallet'
import { dayNumber, dayText, isoText } from '../calendar'
import { sumOf } from '../figures'
import { groupBy } from '../groupBy'
import { toPayout } from '../investments/answers'
import type { Person } from '../people'
import type { Plan } from '../plans'
import { pnlAt, type Position } from '../positions'
import type { World } from '../world'

/**
 * The fees of a closed trade, by the price of the plan: a dearer plan has lower fees. Trading on paper alone is free.
 */
const FEES: readonly (readonly [from: number, fees: PerTrade])[] = [
  [20_000, { profit: 2, loss: 1 }],
  [2_000, { profit: 3, loss: 1.5 }],
  [1, { profit: 5, loss: 2 }],
]
const NO_FEES: PerTrade = { profit: 0, loss: 0 }
const feesOf = (plan: Plan | null) => gradeOf(plan?.cost, FEES) ?? NO_FEES

/** The referrer's share of the fees. */
const SHARE = 0.2
const rewardsOf = (plan: Plan | null): PerTrade => {
  const { profit, loss } = feesOf(plan)
  return { profit: profit * SHARE, loss: loss * SHARE }
}

/** The id of the user who referred another one, by the other's id. */
const REFERRERS: Partial<Record<number, number>> = { 11: 13, 22: 11, 23: 11, 26: 11 }

/** The rupees of brokerage that a plan includes; null without a paid plan. */
const poolOf = (plan: Plan | null) => (plan?.cost ? plan.cost * 2 : null)

const RECENT = 8
const DAYS = 30

interface Charge {
  position: Position
  at: number
  amount: number
}

/** A charge for each trade that was closed under a paid plan, latest first. `ratesOf` gives the fees under a plan. */
function chargesOf(world: World, userId: number, ratesOf: (plan: Plan) => PerTrade): Charge[] {
  const paid = world.billing.payments.filter((payment) => payment.userId === userId && payment.status === 'paid')
  return world
    .positionsOf(userId)
    .flatMap((position) => {
      const { closedAt: at } = position
      const payment = at === null ? undefined : paid.findLast(({ endedAt }) => endedAt !== null && endedAt <= at)
      if (at === null || !payment) return []
      const { profit, loss } = ratesOf(payment.plan)
      return { position, at, amount: pnlAt(position, world.prices, at) > 0 ? profit : loss }
    })
    .sort((one, other) => other.at - one.at)
}

const total = (charges: Charge[]) => sumOf(charges.map(({ amount }) => amount))

const recent = (charges: Charge[]): WalletMovement[] =>
  charges.slice(0, RECENT).map(({ position, at, amount }) => ({ id: position.id, created_at: isoText(at), amount }))

function feesByDay(world: World, charges: Charge[]) {
  const first = dayNumber(world.time()) - DAYS + 1
  const days = groupBy(charges, ({ at }) => dayNumber(at))
  return [...days]
    .filter(([day]) => day >= first)
    .sort(([one], [other]) => one - other)
    .map(([day, ofDay]) => ({ date: dayText(day), total: total(ofDay) }))
}

/** The user's withdrawn payouts of investment plans, after the commission. Paper plans move no money. */
function withdrawnPayouts(world: World, userId: number): WalletBalances['investment_payouts'] {
  const simulated = new Set(world.investments.plans.filter(({ isPaper }) => isPaper).map(({ id }) => id))
  const withdrawn = world.investments.payouts
    .filter((payout) => payout.userId === userId && !simulated.has(payout.planId))
    .map((payout) => toPayout(world, payout))
    .flatMap(({ id, investment_plan, withdrawn_at, net_user_share }) =>
      withdrawn_at
        ? [{ id, plan_name: investment_plan?.name ?? '', withdrawn_at, net_user_share: Number(net_user_share) }]
        : [],
    )
    .sort((one, other) => Date.parse(other.withdrawn_at) - Date.parse(one.withdrawn_at))
  return {
    total_withdrawn: sumOf(withdrawn.map(({ net_user_share }) => net_user_share)),
    recent: withdrawn.slice(0, RECENT),
  }
}

export function walletOf(world: World, user: Person): WalletBalances {
  const { plan } = user
  const charges = chargesOf(world, user.id, feesOf)
  const referred = world.people.filter(({ id }) => REFERRERS[id] === user.id)
  const rewards = referred
    .flatMap((person) => chargesOf(world, person.id, rewardsOf))
    .sort((one, other) => other.at - one.at)
  const referrer = world.person(REFERRERS[user.id])
  const usage = total(charges)
  const earned = total(rewards)
  const pool = poolOf(plan)
  const left = Math.max(0, (pool ?? 0) - usage)
  return {
    main_wallet: { balance: left + (world.walletCredits.get(user.id) ?? 0), usage },
    reward_balance: earned,
    reward_stats: { lifetime_earned: earned },
    referral_program: {
      referred_users_count: referred.length,
      has_referrer: Boolean(referrer),
      referrer_display: referrer?.name ?? '',
    },
    plan: { name: plan?.name ?? '' },
    usage_allowance: pool,
    usage_remaining: pool && left,
    wallet_rules: {
      tier: plan?.name.toLowerCase() ?? 'free',
      fees: feesOf(plan),
      rewards_to_referrer: rewardsOf(plan),
    },
    balance_deductions: recent(charges),
    reward_list: recent(rewards),
    investment_payouts: withdrawnPayouts(world, user.id),
    daily_trade_fees: feesByDay(world, charges),
  }
}
