import { dayNumber, dayText } from './calendar'
import { bucketOf, sumOf } from './figures'
import { groupBy } from './groupBy'
import type { Position } from './positions'
import { money } from './random'
import type { World } from './world'

export interface TradingDay {
  date: string
  pnl: number
  trade_count: number
  investment: number
  /** The result of this day and all days before it. */
  cumulative_pnl: number
  cumulative_investment: number
}

/** The days that have trades, oldest first. A trade belongs to the day on which it was opened. */
export function tradingDaysOf(world: World, positions: Position[]): TradingDay[] {
  let pnl = 0
  let investment = 0
  return groupBy(positions, ({ openedAt }) => dayNumber(openedAt))
    .sort(([one], [other]) => one - other)
    .map(([day, opened]) => {
      const { totalPnL, totalTrades, capital } = bucketOf(world, opened)
      pnl = money(pnl + totalPnL)
      investment = money(investment + capital)
      return {
        date: dayText(day),
        pnl: totalPnL,
        trade_count: totalTrades,
        investment: capital,
        cumulative_pnl: pnl,
        cumulative_investment: investment,
      }
    })
}

/** Gains divided by losses; 999 if there are only gains, and 0 if there are neither. */
export function profitFactorOf(results: number[]): number {
  const gains = sumOf(results.filter((pnl) => pnl > 0))
  const losses = -sumOf(results.filter((pnl) => pnl < 0))
  if (losses > 0) return money(gains / losses)
  return gains > 0 ? 999 : 0
}
