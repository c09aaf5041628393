import type { StrategyDashboardData, StrategyPerformance } from '@/types/strategyDashboard'
import type { BotRecord } from './bots'
import { openedIn, sumOf } from './figures'
import { groupBy } from './groupBy'
import { INDICES } from './indices'
import { brokenEven, outcomesOf, totalsOf } from './marketTrades'
import type { Period } from './periods'
import { investedIn, type Position } from './positions'
import { money } from './random'
import { STRATEGIES } from './strategies'
import type { World } from './world'

/** The totals of trades, with the number of users whose trades they are. */
function resultsOf(world: World, positions: Position[], bots: BotRecord[]) {
  const outcomes = outcomesOf(world, positions)
  const totals = totalsOf(outcomes)
  return {
    totalTrades: totals.total_trades,
    profitTrades: totals.profit_trades,
    lossTrades: totals.loss_trades,
    breakevenTrades: brokenEven(outcomes),
    winRate: totals.win_rate,
    totalProfit: totals.total_profit,
    totalLoss: totals.total_loss,
    totalPnl: totals.total_net_pnl,
    totalBots: bots.length,
    totalUsers: new Set(bots.map(({ userId }) => userId)).size,
  }
}

const byMarket = (positions: Position[]) =>
  groupBy(positions, ({ contract }) => contract.index).sort(([, one], [, other]) => other.length - one.length)

/** The results of the strategies in a period, the one with the most trades first. */
export function strategyDashboard(world: World, period: Period): StrategyDashboardData {
  const traded = openedIn([...world.positions.values()], period)
  const all = STRATEGIES.map(({ id, name }) => {
    const positions = traded.filter(({ bot }) => bot.strategies_id === id)
    const bots = world.bots.filter(({ strategies_id }) => strategies_id === id)
    const results = resultsOf(world, positions, bots)
    const told: StrategyPerformance = {
      id,
      name,
      ...results,
      avgPnlPerTrade: positions.length ? money(results.totalPnl / positions.length) : 0,
      marketBreakdown: byMarket(positions).map(([index, own]) => {
        const { totalTrades, profitTrades, lossTrades, totalPnl } = resultsOf(world, own, [])
        return {
          marketId: INDICES.indexOf(index) + 1,
          marketName: index.name,
          totalTrades,
          profitTrades,
          lossTrades,
          totalPnl,
        }
      }),
    }
    return { told, positions, bots }
  })
  const active = all.filter(({ positions }) => positions.length)
  const inactive = all.filter(({ positions }) => !positions.length)
  const positions = active.flatMap((one) => one.positions)
  const strategies = active.map(({ told }) => told).sort((one, other) => other.totalTrades - one.totalTrades)

  return {
    strategies,
    inactiveStrategies: inactive.map(({ told }) => told),
    summary: {
      totalInvest: sumOf(positions.map(investedIn)),
      totalStrategies: active.length,
      inactiveStrategies: inactive.length,
      ...resultsOf(
        world,
        positions,
        active.flatMap(({ bots }) => bots),
      ),
    },
    chartData: {
      pnlByStrategy: strategies.map(({ name, totalPnl }) => ({ x: name, y: totalPnl })),
      winRateByStrategy: strategies.map(({ name, winRate }) => ({ x: name, y: winRate })),
      marketDistribution: byMarket(positions).map(([index, own]) => ({ x: index.name, y: own.length })),
    },
  }
}
