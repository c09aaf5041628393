import type {
  ChannelBreakdown,
  GeoStats,
  OnboardingStats,
  RecentUserRow,
  Share,
  TodayReport,
  TradeSummary,
} from '@/types/platform'
import { dayNumber } from './calendar'
import { bucketOf, openedIn, percentOf } from './figures'
import { groupBy } from './groupBy'
import { isLeft, standingOf } from './onboarding'
import { isStaff, type Person } from './people'
import { placeOf } from './places'
import { money } from './random'
import { isInactive, toUserRow, type UserRow } from './userRecord'
import type { World } from './world'

export const everybody = (world: World) => [...world.people, ...world.crowd()]
export const rowsOf = (world: World) => everybody(world).map((person) => toUserRow(world, person))

/** Trades are those that the staff's lists show. */
export function summaryOf(world: World): TradeSummary {
  const users = rowsOf(world)
  const count = (isCounted: (user: UserRow) => boolean) => users.filter(isCounted).length
  const inactive = count(({ person }) => isInactive(person, world.now()))
  const trades = bucketOf(world, [...world.positions.values()])
  return {
    totalUsers: users.length,
    activeUsers: users.length - inactive,
    inactiveUsers: inactive,
    activeBotUsers: count(({ figures }) => figures.bots.active > 0),
    paidPlanUsers: count(({ person }) => (person.plan?.cost ?? 0) > 0),
    totalBots: users.reduce((sum, { figures }) => sum + figures.bots.active, 0),
    totalTrades: trades.totalTrades,
    profitTrades: trades.positiveTradeCount,
    lossTrades: trades.negativeTradeCount,
    totalPnl: trades.totalPnL,
    averagePnlPerTrade: trades.totalTrades ? money(trades.totalPnL / trades.totalTrades) : 0,
    winRate: trades.win_rate,
  }
}

const LEADERS = 5

export function todayOf(world: World): TodayReport {
  const today = dayNumber(world.time())
  const positions = openedIn([...world.positions.values()], { from: today, to: today })
  const traders = groupBy(positions, ({ bot }) => bot.userId).map(([userId, own]) => {
    const { totalTrades, totalPnL: totalPnl } = bucketOf(world, own)
    return { userId, name: world.person(userId)?.name ?? '', totalTrades, totalPnl }
  })
  const best = traders.filter(({ totalPnl }) => totalPnl > 0).sort((one, other) => other.totalPnl - one.totalPnl)
  const worst = traders.filter(({ totalPnl }) => totalPnl < 0).sort((one, other) => one.totalPnl - other.totalPnl)
  return {
    users: {
      total: traders.length,
      inProfit: best.length,
      inLoss: worst.length,
      winRate: percentOf(best.length, traders.length),
    },
    topProfitUsers: best.slice(0, LEADERS),
    topLossUsers: worst.slice(0, LEADERS),
  }
}

export function onboardingOf(world: World): OnboardingStats {
  const standings = everybody(world)
    .filter((person) => !isStaff(person))
    .map(({ id }) => standingOf(world, id))
  const completed = standings.filter(({ left }) => !left.length).length
  const steps = standings[0]?.steps.map(({ step: { name } }, place) => {
    const pending = standings.filter(({ steps }) => isLeft(steps[place]?.status ?? 'pending')).length
    return { name, pending, completed: standings.length - pending }
  })
  return {
    completionRate: percentOf(completed, standings.length),
    totalCompleted: completed,
    totalPending: standings.length - completed,
    steps: steps ?? [],
  }
}

/** Parts of the whole, the largest first. */
function sharesOf<Item>(items: readonly Item[], labelOf: (item: Item) => string): Share[] {
  return groupBy(items, labelOf)
    .map(([label, { length }]) => ({ label, count: length, percentage: percentOf(length, items.length) }))
    .sort((one, other) => other.count - one.count)
}

const CHANNELS: Record<Person['channel'], string> = { email: 'Email', google: 'Gmail', telegram: 'Telegram' }

export function channelsOf(world: World): ChannelBreakdown {
  const people = everybody(world)
  return { channels: sharesOf(people, ({ channel }) => CHANNELS[channel]), total: people.length }
}

const PLACES = 10

export function geographyOf(world: World): GeoStats {
  const places = rowsOf(world)
    .filter(({ figures }) => figures.bots.active > 0)
    .map(({ person }) => placeOf(world.seed, person.id))
  return {
    cities: sharesOf(places, ({ city }) => city).slice(0, PLACES),
    states: sharesOf(places, ({ state }) => state).slice(0, PLACES),
    total: places.length,
  }
}

export function toRecentUser(world: World, person: Person): RecentUserRow {
  const { id, name, email, created_at, locked, telegram_id, google_id, country, last_login_at, approval } = person
  const { figures, progress } = toUserRow(world, person)
  return {
    ...{ id, name, email, created_at, last_login_at, locked, telegram_id, google_id, country, status: approval },
    has_bots: figures.bots.total > 0,
    onboarding_total: standingOf(world, id).steps.length,
    onboarding_progress_percentage: progress,
  }
}
