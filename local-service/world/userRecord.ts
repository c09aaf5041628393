import type { UserRecord } from '@/types/user'
import type { BotRecord } from './bots'
import { dayNumber } from './calendar'
import { bucketOf, isOpen, openedIn } from './figures'
import { standingOf } from './onboarding'
import type { Person } from './people'
import type { World } from './world'

export interface Figures {
  bots: { total: number; active: number; live: number }
  trades: { total: number; profit: number; loss: number; pnl: number; today: number; live: number }
}

/**
 * The figures by which a list of users is filtered and ordered. The record that travels is made only for the rows of
 * the page.
 */
export interface UserRow {
  person: Person
  figures: Figures
  /** Progress of the onboarding, in percent. */
  progress: number
}

const DAY = 86_400_000
const WEEK = 7 * DAY
/** The figures of a user without bots, who has no trades either. Thousands share this record. */
const NONE: Figures = {
  bots: { total: 0, active: 0, live: 0 },
  trades: { total: 0, profit: 0, loss: 0, pnl: 0, today: 0, live: 0 },
}

export function toUserRow(world: World, person: Person): UserRow {
  const bots = world.botsOf(person.id)
  const progress = standingOf(world, person.id, bots).percent
  return { person, figures: bots.length ? figuresOf(world, person, bots) : NONE, progress }
}

export const isInactive = ({ last_login_at }: Person, now: number) =>
  last_login_at !== null && Date.parse(last_login_at) < now - WEEK

export function toUserRecord(world: World, { person, figures: { bots, trades }, progress }: UserRow): UserRecord {
  const { id, name, email, role, channel, country, locked, is_beta, telegram_id, created_at, last_login_at, plan } =
    person
  return {
    id,
    name,
    email,
    role,
    channel,
    country,
    locked,
    is_beta,
    telegram_id,
    created_at,
    last_login_at,
    inactiveForWeek: isInactive(person, world.now()),
    status: person.approval,
    subscription: { plan: plan && { id: plan.id, name: plan.name, cost: plan.cost } },
    onboardingProgress: progress,
    tradeStats: {
      totalTrades: trades.total,
      profitTrades: trades.profit,
      lossTrades: trades.loss,
      totalPnL: trades.pnl,
    },
    botStats: { totalBots: bots.total, activeBots: bots.active },
  }
}

function figuresOf(world: World, { id }: Person, bots: readonly BotRecord[]): Figures {
  const positions = world.positionsOf(id)
  const today = dayNumber(world.time())
  const { totalTrades, positiveTradeCount, negativeTradeCount, totalPnL } = bucketOf(world, positions)
  return {
    bots: {
      total: bots.length,
      active: bots.filter(({ status }) => status).length,
      live: bots.filter(({ isLive }) => isLive).length,
    },
    trades: {
      total: totalTrades,
      profit: positiveTradeCount,
      loss: negativeTradeCount,
      pnl: totalPnL,
      today: openedIn(positions, { from: today, to: today }).length,
      live: positions.filter((position) => position.isLive && isOpen(position)).length,
    },
  }
}
