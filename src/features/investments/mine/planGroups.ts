import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { InvestmentPlan, InvestmentSeat, MyPlanStats } from '@/types/investment'

interface InvestedBot {
  id: number
  name?: string
  isOn: boolean
  isLive: boolean
}

/** Everything that a user holds in one plan. */
export interface PlanGroup {
  id: number
  name: string
  status: string
  isPaper: boolean
  seats: number
  invested: number
  /** How much of what was invested has come back. */
  refunded: number
  pnl: number
  pendingPayouts: number
  bots: InvestedBot[]
}

/** Puts a user's seats together by plan. Seats of every status count, also refunded ones. */
export function planGroups(seats: InvestmentSeat[], stats: Partial<Record<string, MyPlanStats>>): PlanGroup[] {
  const groups = new Map<number, PlanGroup>()
  for (const { investment_plan_id: id, investment_plan: plan, seat_count, amount_paid, status } of seats) {
    const group = groups.get(id) ?? {
      id,
      name: plan?.name ?? `Plan #${id}`,
      status: plan?.status ?? 'unknown',
      isPaper: plan?.is_paper ?? false,
      seats: 0,
      invested: 0,
      refunded: 0,
      pnl: stats[id]?.total_pnl ?? 0,
      pendingPayouts: stats[id]?.pending_payouts ?? 0,
      bots: botsOf(plan),
    }
    group.seats += toNumber(seat_count)
    group.invested += toNumber(amount_paid)
    if (status === 'refunded') group.refunded += toNumber(amount_paid)
    groups.set(id, group)
  }
  return [...groups.values()]
}

function botsOf(plan?: InvestmentPlan | null): InvestedBot[] {
  const bots = new Map<number, InvestedBot>()
  for (const { bot } of recordsOf(plan?.plan_bots)) {
    if (!bot || bots.has(bot.id)) continue
    bots.set(bot.id, { id: bot.id, name: bot.name, isOn: bot.status === true, isLive: bot.isLive === true })
  }
  return [...bots.values()]
}
