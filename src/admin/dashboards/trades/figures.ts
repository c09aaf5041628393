import { toNumber } from '@/shared/formats/formatters'
import type { DayPnl, MarketOverviewRow } from '@/types/marketTradeReport'
import type { CumulativePnlRow } from '@/types/report'
import { daySums, sumOf, type Report } from '../widgets/tradeReport'
import { totalsOf } from './totals'
import { rowsOf } from '@/shared/answers/rows'

export interface MarketRow extends MarketOverviewRow {
  open_trades: number
}

/** Leaves out the days without trades. If no day has any, all of them stay. */
export function tradedDays<Day>(days: readonly Day[], hasTrades: (day: Day) => boolean): readonly Day[] {
  const traded = days.filter(hasTrades)
  return traded.length ? traded : days
}

const ratio = (part: number, whole: number) => (whole ? part / whole : 0)

/** Works out the trade dashboard's figures from a report. */
export function figuresOf(report: Report) {
  const totals = totalsOf(report)
  const sums = daySums(report)
  const { sevenDayTimeline, marketOverview, pnlChartsIgnoresDateMode } = report?.chartData ?? {}
  const timeline = rowsOf(sevenDayTimeline)
  const days = rowsOf(pnlChartsIgnoresDateMode?.dailyPnl)
  const equity = rowsOf(pnlChartsIgnoresDateMode?.cumulativePnl)
  const closedTrades = totals.profit_trades + totals.loss_trades
  const activeDays = timeline.filter(({ total_trades }) => toNumber(total_trades) > 0).length
  const invested = sumOf(timeline.map(({ total_invested }) => total_invested))
  return {
    ...totals,
    ...sums,
    closedTrades,
    averagePerTrade: ratio(totals.net_pnl, closedTrades),
    profitFactor: profitFactorOf(totals),
    activeDays,
    invested,
    investedPerDay: ratio(invested, activeDays),
    markets: marketRows(rowsOf(marketOverview)),
    maxDrawdown: maxDrawdownOf(equity),
    ceShare: ratio(sums.ceTotal * 100, sums.ceTotal + sums.peTotal),
    ...dayFigures(days),
    averageWin: ratio(totals.total_profit, totals.profit_trades),
    averageLoss: ratio(totals.total_loss, totals.loss_trades),
  }
}

export type TradeFigures = ReturnType<typeof figuresOf>

/** Divides the gains by the losses. Gains without losses make the factor infinite. */
function profitFactorOf({ total_profit, total_loss }: { total_profit: number; total_loss: number }): number {
  if (total_loss > 0) return total_profit / total_loss
  return total_profit > 0 ? Infinity : 0
}

function marketRows(rows: readonly MarketOverviewRow[]): MarketRow[] {
  return rows
    .filter(({ key, total_trades }) => key !== 'fusion' || toNumber(total_trades) > 0)
    .map((row) => {
      const settled = toNumber(row.profit_trades) + toNumber(row.loss_trades)
      return { ...row, open_trades: Math.max(0, toNumber(row.total_trades) - settled) }
    })
}

/** Finds the deepest fall of the running P&L below its highest point until then, in rupees. */
function maxDrawdownOf(days: readonly CumulativePnlRow[]): number {
  let peak = -Infinity
  let deepest = 0
  for (const { cumulative_pnl } of days) {
    const sum = toNumber(cumulative_pnl)
    peak = Math.max(peak, sum)
    deepest = Math.max(deepest, peak - sum)
  }
  return deepest
}

function dayFigures(days: readonly DayPnl[]) {
  const results = days.map(({ pnl }) => toNumber(pnl))
  const traded = days.filter(({ trade_count }) => toNumber(trade_count) > 0).map(({ pnl }) => toNumber(pnl))
  return {
    averagePerDay: ratio(sumOf(traded), traded.length),
    bestDay: results.length ? Math.max(...results) : 0,
    worstDay: results.length ? Math.min(...results) : 0,
    winStreak: longestStreak(traded),
    lossStreak: longestStreak(traded.map((pnl) => -pnl)),
  }
}

/** Counts the most days above zero in a row. A day that ends at zero neither adds to them nor ends them. */
function longestStreak(results: readonly number[]): number {
  let streak = 0
  let longest = 0
  for (const result of results) {
    if (result > 0) streak += 1
    if (result < 0) streak = 0
    longest = Math.max(longest, streak)
  }
  return longest
}
