import type {
  ChannelBreakdown,
  GeoStats,
  OnboardingStats,
  RecentUserRow,
  Share,
  TodaysMarket,
  TodayReport,
  TopPerformer,
  TradeSummary,
} from '@/types/platform'
import { brokenEven, outcomesOf, totalsOf, type Outcome } from './marketTrades'
import { dayNumber } from './calendar'
import { contractName } from './contracts'
import { bucketOf, isOpen, openedIn, percentOf, sumOf } from './figures'
import { breakdownOf, todaysBots } from './fleet'
import { groupBy } from './groupBy'
import { isLeft, standingOf } from './onboarding'
import { isStaff, type Person } from './people'
import { placeOf } from './places'
import { FLAT_FEE, type Position } from './positions'
import { money } from './random'
import { isInactive, toUserRow, type UserRow } from './userRecord'
import type { World } from './world'

export const everybody = (world: World) => [...world.people, ...world.crowd()]

/** Whether the person joined within the last seven days, today included. */
export const isNew = (world: World, { created_at }: Person) =>
  dayNumber(Date.parse(created_at ?? '')) > dayNumber(world.now()) - 7

export const rowsOf = (world: World) => everybody(world).map((person) => toUserRow(world, person))

/** Totals of the trades that the staff's lists show. */
export function summaryOf(world: World): TradeSummary {
  const users = rowsOf(world)
  const count = (isCounted: (user: UserRow) => boolean) => users.filter(isCounted).length
  const inactive = count(({ person }) => isInactive(person, world.now()))
  const positions = [...world.positions.values()]
  const outcomes = outcomesOf(world, positions)
  const trades = totalsOf(outcomes)
  const breakdown = breakdownOf(world)
  return {
    totalUsers: users.length,
    activeUsers: users.length - inactive,
    inactiveUsers: inactive,
    activeBotUsers: count(({ figures }) => figures.bots.active > 0),
    paidPlanUsers: count(({ person }) => (person.plan?.cost ?? 0) > 0),
    newUsers7d: count(({ person }) => isNew(world, person)),
    totalBots: breakdown.activeBots,
    totalTrades: trades.total_trades,
    profitTrades: trades.profit_trades,
    lossTrades: trades.loss_trades,
    breakevenTrades: brokenEven(outcomes),
    openTradesCount: positions.filter(isOpen).length,
    totalPnl: trades.total_net_pnl,
    totalProfit: trades.total_profit,
    totalLoss: Math.abs(trades.total_loss),
    totalBrokerage: trades.total_trades * FLAT_FEE,
    averagePnlPerTrade: trades.total_trades ? money(trades.total_net_pnl / trades.total_trades) : 0,
    winRate: trades.win_rate,
    isMarketOpen: true,
    botBreakdown: breakdown,
    topUser: best(
      outcomes,
      ({ bot }) => bot.userId,
      ({ bot }) => world.person(bot.userId)?.name,
    ),
    topBot: best(
      outcomes,
      ({ bot }) => bot,
      ({ bot }) => bot.name,
    ),
    topDerivative: best(
      outcomes,
      ({ contract }) => contract.id,
      ({ contract }) => contractName(contract),
    ),
    topMarket: best(
      outcomes,
      ({ contract }) => contract.index,
      ({ contract }) => contract.index.name,
    ),
  }
}

/** The group of trades with the best result. */
function best<Key>(
  outcomes: Outcome[],
  keyOf: (position: Position) => Key,
  nameOf: (position: Position) => string | undefined,
): TopPerformer | null {
  const groups = groupBy(outcomes, ({ position }) => keyOf(position)).map(([, own]) => ({
    first: own[0],
    totalTrades: own.length,
    totalPnl: sumOf(own.map(({ pnl }) => pnl)),
  }))
  const [top] = groups.sort((one, other) => other.totalPnl - one.totalPnl)
  if (!top?.first) return null
  const { first, ...totals } = top
  return { name: nameOf(first.position) ?? '', ...totals }
}

function todaysMarkets(outcomes: Outcome[]): Record<string, TodaysMarket> {
  const markets = groupBy(outcomes, ({ position }) => position.contract.index)
  return Object.fromEntries(
    markets.map(([{ key, name }, own]) => {
      const { total_trades, profit_trades, loss_trades, win_rate, total_net_pnl } = totalsOf(own)
      return [
        key,
        {
          name,
          total: total_trades,
          profit: profit_trades,
          loss: loss_trades,
          winRate: win_rate,
          totalPnl: total_net_pnl,
        },
      ]
    }),
  )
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
  const outcomes = outcomesOf(world, positions)
  const trades = totalsOf(outcomes)
  const worst = traders.filter(({ totalPnl }) => totalPnl < 0).sort((one, other) => one.totalPnl - other.totalPnl)
  return {
    trades: {
      total: trades.total_trades,
      profit: trades.profit_trades,
      loss: trades.loss_trades,
      breakeven: brokenEven(outcomes),
      totalPnl: trades.total_net_pnl,
    },
    bots: todaysBots(world),
    markets: todaysMarkets(outcomes),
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

/** How many items share each label, the largest group first. */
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
    id,
    name,
    email,
    created_at,
    last_login_at,
    locked,
    telegram_id,
    google_id,
    country,
    status: approval,
    has_bots: figures.bots.total > 0,
    onboarding_total: standingOf(world, id).steps.length,
    onboarding_progress_percentage: progress,
  }
}
