import type { MarketTradeReport, NeverInProfitTrade } from '@/types/marketTradeReport'
import { marketOf, toReported } from './marketTrades'
import { contractName } from './contracts'
import { groupBy } from './groupBy'
import { FLAT_FEE, investedIn, priceAt } from './positions'
import type { Attempt } from './profitTargets'
import { money } from './random'
import type { World } from './world'

/** Bars of the chart. Each begins at its share of the least profit that a bot takes, which is the cost of a trade. */
const BAR_RATIOS = [
  [0.75, '75–100%'],
  [0.5, '50–75%'],
  [0.25, '25–50%'],
  [0, '0–25%'],
] as const

const LISTED = 10
const LISTED_TRADES = 100

const barRatio = ({ best }: Attempt) => Math.max(0, money((best + FLAT_FEE) / FLAT_FEE))

const average = (amounts: number[]) => money(amounts.reduce((sum, amount) => sum + amount, 0) / (amounts.length || 1))

/** Charts of the trades that never showed a profit. */
export function missedProfit(world: World, trades: Attempt[]): MarketTradeReport['chartData'] {
  const grouped = <Key>(keyOf: (trade: Attempt) => Key) =>
    groupBy(trades, keyOf)
      .sort(([, one], [, other]) => other.length - one.length)
      .slice(0, LISTED)

  return {
    neverComeInProfitTrades: trades.slice(0, LISTED_TRADES).map((trade) => toNeverInProfit(world, trade)),
    botBreakdown: grouped(({ position }) => position.bot).map(([{ id, name }, some]) => ({
      bot_id: id,
      bot_name: name,
      value: some.length,
      avg_max_registered_profit: average(some.map(({ best }) => best)),
      avg_closed_pnl: average(some.map(({ pnl }) => pnl)),
    })),
    derivativeBreakdown: grouped(({ position }) => position.contract.id).map(([id, some]) => ({
      derivative_id: id,
      derivative_name: some[0] && contractName(some[0].position.contract),
      value: some.length,
      avg_open_ltp: average(some.map(({ position }) => position.openPrice)),
      avg_close_ltp: average(some.map(({ position }) => priceAt(position, world.prices, world.time()))),
    })),
    marketTypeContribution: grouped(({ position }) => marketOf(position).label).map(([name, some]) => ({
      name,
      value: some.length,
    })),
    barRatioDistribution: trades.length
      ? BAR_RATIOS.map(([from, name], place) => {
          const to = BAR_RATIOS[place - 1]?.[0] ?? Infinity
          return { name, value: trades.filter((trade) => barRatio(trade) >= from && barRatio(trade) < to).length }
        })
      : [],
  }
}

function toNeverInProfit(world: World, trade: Attempt): NeverInProfitTrade {
  const { trade_id, derivative_name, bot_name, user_name } = toReported(world, trade)
  return {
    trade_id,
    derivative_name,
    bot_name,
    user_name,
    total_invest: investedIn(trade.position),
    max_registered_profit: trade.best,
    target_profit: trade.target,
    bar_ratio: trade.isMissed ? null : barRatio(trade),
    closed_pnl: trade.pnl,
  }
}
