import type { BotRecord } from './bots'
import { positionsByBot } from './botRecord'
import { bucketsOf, sumOf } from './figures'
import type { Position } from './positions'
import { profitFactorOf } from './tradingDays'
import type { World } from './world'

/** The bots' results side by side, including bots without a trade. */
export function botPerformance(world: World, positions: Position[], bots: BotRecord[]) {
  const byBot = positionsByBot(positions)
  const rows = bots.map((bot) => {
    const { net, booked } = bucketsOf(world, byBot.get(bot) ?? [])
    return {
      bot_id: bot.id,
      bot_name: bot.name,
      total_pnl: net.totalPnL,
      win_rate: booked.win_rate,
      total_trades: net.totalTrades,
      closed_trades: booked.totalTrades,
      profitable_trades: booked.positiveTradeCount,
      loss_trades: booked.negativeTradeCount,
      total_investment: net.capital,
      profit_factor: profitFactorOf([net.totalPnL]),
    }
  })
  return {
    summary: {
      total_bots: rows.length,
      total_pnl: sumOf(rows.map(({ total_pnl }) => total_pnl)),
      active_bots: bots.filter(({ status }) => status).length,
    },
    chartData: { botPerformance: rows },
  }
}
