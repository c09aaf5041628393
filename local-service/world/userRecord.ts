import type { UserRecord } from '@/types/user'
import { dayNumber } from './calendar'
import { isOfCrowd, stepsDoneInCrowd } from './crowd'
import { bucketOf, isOpen, openedIn } from './figures'
import { standingOf } from './onboarding'
import type { Person } from './people'
import { between, chance, money } from './random'
import type { World } from './world'

export interface Figures {
  bots: { total: number; active: number; live: number }
  trades: { total: number; profit: number; loss: number; pnl: number; today: number; live: number }
}

/** What a list of users is narrowed and ordered by. The record that travels is made for those who are shown. */
export interface UserRow {
  person: Person
  figures: Figures
  /** Of the onboarding, in percent. */
  progress: number
}

const DAY = 86_400_000
const WEEK = 7 * DAY
const madeUp = new WeakMap<Person, Figures>()

/** Whether only figures are known of somebody. */
export const isMadeUp = ({ known }: World, { id }: Person) => isOfCrowd(id) && !known.has(id)

export function toUserRow(world: World, person: Person): UserRow {
  const progress = standingOf(world, person.id).percent
  if (!isMadeUp(world, person)) return { person, figures: figuresOf(world, person), progress }
  const figures = madeUp.get(person) ?? madeUpFigures(world, person)
  madeUp.set(person, figures)
  return { person, figures, progress }
}

export const isInactive = ({ last_login_at }: Person, now: number) =>
  last_login_at !== null && Date.parse(last_login_at) < now - WEEK

export function toUserRecord(world: World, { person, figures: { bots, trades }, progress }: UserRow): UserRecord {
  const { id, name, email, role, channel, country, locked, is_beta, telegram_id, created_at, last_login_at, plan } =
    person
  return {
    ...{ id, name, email, role, channel, country, locked, is_beta, telegram_id, created_at, last_login_at },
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

function figuresOf(world: World, { id }: Person): Figures {
  const bots = world.botsOf(id)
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

/** Until somebody looks closer, the figures of the many only have to fit together. */
function madeUpFigures({ seed, now }: World, { id, plan, created_at }: Person): Figures {
  const draw = (what: number) => chance(seed, id, 100 + what)
  const done = stepsDoneInCrowd(seed, id)
  const total = done > 1 ? 1 + Math.floor(draw(1) * Math.min(4, plan?.maxBotLimit ?? 4)) : 0
  const active = done > 2 ? Math.ceil(draw(2) * total) : 0
  const days = (now() - Date.parse(created_at)) / DAY
  const trades = done > 3 ? Math.ceil(draw(3) ** 3 * Math.min(900, days * 12)) : 0
  const profit = Math.round(trades * between(draw(4), 0.3, 0.75))
  return {
    bots: { total, active, live: plan?.isLiveAllowed ? Math.floor(draw(5) * (active + 1)) : 0 },
    trades: {
      total: trades,
      profit,
      loss: trades - profit,
      pnl: money((profit - trades * 0.52) * between(draw(6), 80, 600)),
      // Today's trades are those that every dashboard counts.
      today: 0,
      live: 0,
    },
  }
}
