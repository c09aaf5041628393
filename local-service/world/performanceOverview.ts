import { bucketsOf, percentOf } from './figures'
import type { Position } from './positions'
import { tradingDaysOf } from './tradingDays'
import type { World } from './world'

/** The result of all trades, closed and open. */
export function performanceOverview(world: World, positions: Position[]) {
  const { net, booked, unbooked } = bucketsOf(world, positions)
  const wins = booked.positiveTradeCount
  const losses = booked.negativeTradeCount
  return {
    summary: {
      total_trades: net.totalTrades,
      closed_trades: booked.totalTrades,
      open_trades: unbooked.totalTrades,
      profitable_trades: wins,
      loss_trades: losses,
      booked_pnl: booked.totalPnL,
      unbooked_pnl: unbooked.totalPnL,
      total_pnl: net.totalPnL,
      win_rate: percentOf(wins, booked.totalTrades),
      total_investment: net.capital,
    },
    chartData: {
      pnlBreakdown: [
        { name: 'Booked P&L', value: booked.totalPnL },
        { name: 'Unbooked P&L', value: unbooked.totalPnL },
      ],
      winRateDistribution: [
        { name: 'Profitable', value: wins },
        { name: 'Loss', value: losses },
        { name: 'Breakeven', value: booked.totalTrades - wins - losses },
      ],
      dailyPnlTrend: tradingDaysOf(world, positions).map(({ date, pnl }) => ({ date, pnl })),
    },
  }
}
