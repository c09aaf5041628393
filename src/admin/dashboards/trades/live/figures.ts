import { toNumber } from '@/shared/formats/formatters'
import { formatDay, TIME_FORMS } from '@/shared/formats/times'
import type { ReportTotals } from '@/types/marketTradeReport'
import { daySums, reportMarkets, reportTotals, sumOf, type Report } from '../../widgets/tradeReport'
import type { TradeTotals } from '../totals'
import { rowsOf } from '@/shared/answers/rows'

const rounded = (amount: number) => Math.round(amount * 100) / 100
export const shortDay = (date: string) => (date ? formatDay(date, TIME_FORMS.shortDay) : '')

interface LiveTradeTotals
  extends ReportTotals, Pick<TradeTotals, 'best_trade_pnl' | 'worst_trade_pnl' | 'target_profit_crossed'> {}

function liveTotalsOf(report: Report): LiveTradeTotals {
  const { summary } = report ?? {}
  return {
    ...reportTotals(report),
    best_trade_pnl: toNumber(summary?.best_trade_pnl),
    worst_trade_pnl: toNumber(summary?.worst_trade_pnl),
    target_profit_crossed: toNumber(summary?.target_profit_crossed),
  }
}

/** Divides the gains by the losses; 99 stands for gains without losses. */
function pnlRatioOf(total_profit: number, total_loss: number): number {
  if (total_loss) return total_profit / Math.abs(total_loss)
  return total_profit > 0 ? 99 : 0
}

/**
 * Works out the live dashboard's figures from a report. Unlike the trade dashboard's, its averages count open trades
 * too.
 */
export function liveFiguresOf(report: Report) {
  const totals = liveTotalsOf(report)
  const { pnlChartsIgnoresDateMode, sevenDayTimeline } = report?.chartData ?? {}
  const days = rowsOf(pnlChartsIgnoresDateMode?.dailyPnl)
  const trades = sumOf(days.map(({ trade_count }) => trade_count))
  const first = days[0]?.date
  const last = days.at(-1)?.date
  return {
    ...totals,
    averagePnl: totals.total_trades ? totals.total_net_pnl / totals.total_trades : 0,
    pnlRatio: pnlRatioOf(totals.total_profit, totals.total_loss),
    markets: reportMarkets(report),
    ...daySums(report),
    days: days.length,
    totalInvested: sumOf(days.map(({ investment }) => investment)),
    dailyAverages: days
      .filter(({ trade_count }) => toNumber(trade_count) > 0)
      .map(({ date, pnl, trade_count }) => ({
        day: shortDay(date),
        average: rounded(toNumber(pnl) / toNumber(trade_count)),
      })),
    overallAverage: trades ? rounded(sumOf(days.map(({ pnl }) => pnl)) / trades) : 0,
    dailyWinRates: rowsOf(sevenDayTimeline).map(({ date, win_rate }) => ({
      day: typeof date === 'string' ? shortDay(date) : '',
      rate: toNumber(win_rate),
    })),
    coveredDays: first && last ? `${first} to ${last}` : null,
  }
}

export type LiveFigures = ReturnType<typeof liveFiguresOf>
