import { botName } from '@/shared/formats/botName'
import { like, rowsLike, type ReportAnswer } from '../widgets/reportAnswer'

const ROW = {
  bot_id: 0,
  bot_name: '',
  total_pnl: 0,
  win_rate: 0,
  total_trades: 0,
  closed_trades: 0,
  profitable_trades: 0,
  loss_trades: 0,
  total_investment: 0,
  profit_factor: 0,
}

export type BotPerformanceRow = typeof ROW

export const readBotPerformance = ({ summary, chartData }: ReportAnswer) => {
  const rows = rowsLike(ROW, chartData.botPerformance).map((row) => ({
    ...row,
    bot_name: botName({ id: row.bot_id, name: row.bot_name }),
  }))
  return { summary: like({ total_bots: 0, total_pnl: 0, active_bots: 0 }, summary), rows, totals: totalsOf(rows) }
}

export type BotPerformance = ReturnType<typeof readBotPerformance>

/** The profit factor of gains without a loss. */
const ONLY_GAINS = 999

function factorOf(gain: number, loss: number): number {
  if (loss > 0) return gain / loss
  return gain > 0 ? ONLY_GAINS : 0
}

export const openTradesOf = ({ total_trades, closed_trades }: BotPerformanceRow) => total_trades - closed_trades

/** The profit factor of one bot. Only its net result is known, so this is either `ONLY_GAINS` or 0. */
export function botProfitFactor({
  total_pnl,
  profitable_trades: wins,
  loss_trades: losses,
}: BotPerformanceRow): number {
  if (!losses) return wins > 0 ? ONLY_GAINS : 0
  return factorOf(wins > 0 ? Math.max(0, total_pnl) / wins : 0, Math.max(0, -total_pnl) / losses)
}

/** Sums up all bots. In the profit factor each bot counts as one gain or as one loss. */
function totalsOf(rows: readonly BotPerformanceRow[]) {
  const sum = (amountOf: (row: BotPerformanceRow) => number) => rows.reduce((total, row) => total + amountOf(row), 0)
  const total_trades = sum((row) => row.total_trades)
  const closed_trades = sum((row) => row.closed_trades)
  const profitable_trades = sum((row) => row.profitable_trades)
  const total_pnl = sum((row) => row.total_pnl)
  return {
    total_trades,
    closed_trades,
    profitable_trades,
    loss_trades: sum((row) => row.loss_trades),
    total_pnl,
    total_investment: sum((row) => row.total_investment),
    win_rate: closed_trades > 0 ? (profitable_trades / closed_trades) * 100 : 0,
    avg_pnl_per_trade: total_trades > 0 ? total_pnl / total_trades : 0,
    profit_factor: factorOf(
      sum((row) => (row.profitable_trades > 0 ? Math.max(0, row.total_pnl) : 0)),
      sum((row) => (row.loss_trades > 0 ? Math.max(0, -row.total_pnl) : 0)),
    ),
  }
}

export const csvRows = (rows: readonly BotPerformanceRow[]) => [
  ['Bot Name', 'Total P&L', 'Win Rate %', 'Total Trades', 'Wins', 'Losses', 'Open', 'Investment', 'Profit Factor'],
  ...rows.map((row) => [
    row.bot_name,
    row.total_pnl,
    row.win_rate,
    row.total_trades,
    row.profitable_trades,
    row.loss_trades,
    openTradesOf(row),
    row.total_investment,
    botProfitFactor(row).toFixed(2),
  ]),
]
