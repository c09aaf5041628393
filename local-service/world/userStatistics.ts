import { contractName } from './contracts'
import { dayNumber, dayText, serverTimeText, shortDate, timeText, weekday } from './calendar'
import { monthLabel } from './calendarStats'
import { bucketOf, openedIn } from './figures'
import { groupBy } from './groupBy'
import type { Person } from './people'
import { pnlAt, priceAt, type Position } from './positions'
import type { World } from './world'

const WEEKDAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat']

const dayAndMonth = (day: number) => shortDate(day).slice(0, -5)

/** The user's results in the month of the latest trades, paper and live apart. */
export function userStatistics(world: World, positions: Position[], person: Person) {
  const latest = Math.max(...positions.map(({ openedAt }) => dayNumber(openedAt)), 0) || dayNumber(world.time())
  const first = latest - Number(dayText(latest).slice(8)) + 1
  const [month, year] = monthLabel(latest).split(' ')
  const recent = openedIn(positions, { from: first, to: latest })
  const paper = recent.filter(({ isLive }) => !isLive)
  const live = recent.filter(({ isLive }) => isLive)
  return {
    lastUpdated: serverTimeText(world.time()),
    includesPaperTrades: true,
    includesLiveTrades: live.length > 0,
    hasPaidPlan: (person.plan?.cost ?? 0) > 0,
    pnlPeriod: { month, year },
    paper: modeOf(world, paper),
    live: modeOf(world, live),
  }
}

function figuresOf(world: World, positions: Position[]) {
  const { totalPnL, totalTrades, positiveTradeCount, negativeTradeCount } = bucketOf(world, positions)
  return { totalPnl: totalPnL, totalTrades, profitableTrades: positiveTradeCount, lossTrades: negativeTradeCount }
}

const best = <Result extends { totalPnl: number }>(results: Result[]) =>
  results.filter(({ totalPnl }) => totalPnl > 0).sort((one, other) => other.totalPnl - one.totalPnl)[0]

function modeOf(world: World, positions: Position[]) {
  const { capital, totalPnLInPercentage, win_rate } = bucketOf(world, positions)
  const days = groupBy(positions, ({ openedAt }) => dayNumber(openedAt)).sort(([one], [other]) => other - one)
  const dayRows = days.map(([day, own]) => ({
    date: dayText(day),
    dayName: WEEKDAYS[weekday(day)] ?? '',
    displayDateShort: dayAndMonth(day),
    ...figuresOf(world, own),
  }))
  const trades = positions.map((position) => ({
    id: position.id,
    name: contractName(position.contract),
    totalPnl: pnlAt(position, world.prices, world.time()),
  }))
  const sumsBy = <Key>(keyOf: (position: Position) => Key) =>
    groupBy(positions, keyOf).map(([key, own]) => ({ key, totalPnl: bucketOf(world, own).totalPnL }))
  const market = best(sumsBy(({ contract }) => contract.index))
  const bot = best(sumsBy((position) => position.bot))
  return {
    summary: {
      ...figuresOf(world, positions),
      netProfitAndLossInPercentage: totalPnLInPercentage,
      winRate: win_rate,
      totalInvest: capital,
    },
    dailyPnlReport: dayRows,
    topPerformers: {
      day: best(dayRows),
      market: market && { key: market.key.key, name: market.key.name, totalPnl: market.totalPnl },
      bot: bot && { id: bot.key.id, name: bot.key.name, totalPnl: bot.totalPnl },
      trade: best(trades),
    },
    lastWeekdayTrades: (days[0]?.[1] ?? []).toReversed().map((position) => tradeOf(world, position)),
  }
}

function tradeOf(world: World, position: Position) {
  const { id, contract, bot, openedAt, openPrice, isSell } = position
  return {
    id,
    script: contractName(contract),
    botName: bot.name,
    name: isSell ? 'Sell' : 'Buy',
    openLtp: openPrice,
    closeLtp: priceAt(position, world.prices, world.time()),
    totalInvest: bucketOf(world, [position]).capital,
    createdAtShort: timeText(openedAt).replace(/:\d+ /, ' '),
    totalPnl: pnlAt(position, world.prices, world.time()),
  }
}
