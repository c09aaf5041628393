import type { Bot, BotListStats } from '@/types/bot'
import type { BotRecord } from './bots'
import { dateText, dayNumber, serverTimeText } from './calendar'
import { bucketOf, isOpen, openedIn, percentOf } from './figures'
import { indexOf } from './indices'
import { EVER, isWithin, type Period } from './periods'
import { pnlAt, type Position } from './positions'
import { todaysExtremes } from './runningPnl'
import { STRATEGIES } from './strategies'
import { canAffordTrades } from './tradePlans'
import type { World } from './world'

/** Sorts positions by their bots, once for a whole list. */
export function positionsByBot(positions: Position[]): Map<BotRecord, Position[]> {
  const byBot = new Map<BotRecord, Position[]>()
  for (const position of positions) {
    const own = byBot.get(position.bot)
    if (own) own.push(position)
    else byBot.set(position.bot, [position])
  }
  return byBot
}

/** The record of a bot with its figures of a period. */
export function toBot(world: World, bot: BotRecord, own: Position[], period: Period) {
  const owner = world.person(bot.userId)
  return {
    ...bot,
    botTypeName: indexOf(bot.botTypeKey).name,
    strategyName: STRATEGIES.find(({ id }) => id === bot.strategies_id)?.name ?? null,
    can_edit_strategies: true,
    userName: owner?.name,
    userEmail: owner?.email,
    userLocked: owner?.locked,
    userStatus: owner?.status,
    errors: canAffordTrades(world, bot) ? [] : ['HasLowBotBudget'],
    ...figures(world, bot, own, period),
  } satisfies Bot
}

function figures(world: World, bot: BotRecord, own: Position[], period: Period) {
  const today = dayNumber(world.time())
  const todays = openedIn(own, { from: today, to: today })
  const inPeriod = openedIn(own, period)
  const net = bucketOf(world, inPeriod)
  const open = bucketOf(world, inPeriod.filter(isOpen))
  const day = bucketOf(world, todays)
  const ever = period === EVER ? net : bucketOf(world, own)
  const scripts = resultsByScript(world, inPeriod)
  const run = todaysExtremes(world, bot, todays)
  // Earlier days count with their results, today with the highest and the lowest result so far.
  const before = isWithin(period, today) ? net.totalPnL - day.totalPnL : net.totalPnL
  const ran = isWithin(period, today) ? run : { best: 0, bestAt: null, worst: 0, worstAt: null }
  const maxProfit = before + ran.best
  const minProfit = before + ran.worst
  const first = inPeriod[0]?.openedAt
  const last = inPeriod.at(-1)?.openedAt
  return {
    tradeProfitAndLossRation: net.win_rate,
    totalInvest: net.capital,
    tradeCount: net.totalTrades,
    profitTradeCount: net.positiveTradeCount,
    lossTradeCount: net.negativeTradeCount,
    netProfitAndLoss: net.totalPnL,
    netProfitAndLossInPercentage: net.totalPnLInPercentage,
    profitScriptsCount: scripts.filter((pnl) => pnl > 0).length,
    lossScriptsCount: scripts.filter((pnl) => pnl < 0).length,
    openTradeCount: open.totalTrades,
    openProfitTradeCount: open.positiveTradeCount,
    openLossTradeCount: open.negativeTradeCount,
    todayPeakBudget: day.peakBudget,
    pnlPercentageOnPeakBudget: percentOf(net.totalPnL, day.peakBudget),
    maxProfit,
    maxProfitAt: ran.bestAt === null ? null : serverTimeText(ran.bestAt),
    maxProfitInPercentage: percentOf(maxProfit, net.capital),
    minProfit,
    minProfitAt: ran.worstAt === null ? null : serverTimeText(ran.worstAt),
    minProfitInPercentage: percentOf(minProfit, net.capital),
    safeStats: {
      todayTrades: day.totalTrades,
      todayProfitTrades: day.positiveTradeCount,
      todayLossTrades: day.negativeTradeCount,
      todayInvest: day.capital,
      overallTrades: ever.totalTrades,
      overallProfitTrades: ever.positiveTradeCount,
      overallLossTrades: ever.negativeTradeCount,
      overallProfitAndLoss: ever.totalPnL,
      overallPeakBudget: ever.peakBudget,
    },
    dataPeriodFrom: first === undefined ? null : dateText(first),
    dataPeriodTo: last === undefined ? null : dateText(last),
    dataPeriodDays: first === undefined || last === undefined ? null : dayNumber(last) - dayNumber(first) + 1,
    dataPeriodLabel: period.label ?? null,
  }
}

function resultsByScript(world: World, positions: Position[]): number[] {
  const time = world.time()
  const results = new Map<number, number>()
  for (const position of positions) {
    const { id } = position.contract
    results.set(id, (results.get(id) ?? 0) + pnlAt(position, world.prices, time))
  }
  return [...results.values()]
}

export function listStats(bots: Bot[]): BotListStats {
  const activeCount = bots.filter((bot) => bot.status).length
  return {
    activeCount,
    inactiveCount: bots.length - activeCount,
    liveCount: bots.filter((bot) => bot.isLive).length,
    totalPnl: Math.round(bots.reduce((sum, bot) => sum + Number(bot.netProfitAndLoss), 0) * 100) / 100,
    totalBots: bots.length,
  }
}
