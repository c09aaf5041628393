import { isOpen, percentOf } from './figures'
import type { Position } from './positions'
import { tradingDaysOf } from './tradingDays'
import type { World } from './world'

/** The amounts that closed trades have invested and returned, day by day. */
export function capitalGrowth(world: World, positions: Position[]) {
  const days = tradingDaysOf(
    world,
    positions.filter((position) => !isOpen(position)),
  )
  const { cumulative_investment: invested = 0, cumulative_pnl: returns = 0 } = days.at(-1) ?? {}
  return {
    summary: {
      total_investment: invested,
      total_returns: returns,
      return_percentage: percentOf(returns, invested),
      peak_investment: invested,
    },
    chartData: {
      capitalInvested: days.map(({ date, investment, cumulative_investment }) => ({
        date,
        investment,
        cumulative_investment,
      })),
      returnsPercentage: days.map(({ date, cumulative_pnl, cumulative_investment }) => ({
        date,
        return_percentage: percentOf(cumulative_pnl, cumulative_investment),
      })),
    },
  }
}
