import { toNumber } from '@/shared/formats/formatters'
import type { MarketOverviewRow, MarketTradeReport, ReportTotals } from '@/types/marketTradeReport'
import { rowsOf } from '@/shared/answers/rows'

/** The trade report; null until the first answer. */
export type Report = MarketTradeReport | null

export const sumOf = (amounts: readonly unknown[]) =>
  amounts.reduce<number>((total, amount) => total + toNumber(amount), 0)

/**
 * Reads the headline figures. Those of the timeline, even a zero, go before those of the summary. A loss keeps its
 * sign.
 */
export function reportTotals(report: Report): ReportTotals {
  const { summary } = report ?? {}
  const timeline = report?.chartData?.timelineSummary
  const figure = (name: keyof ReportTotals) => toNumber(timeline?.[name] ?? summary?.[name])
  return {
    total_trades: figure('total_trades'),
    profit_trades: toNumber(timeline?.profit_trades ?? summary?.profit_trades ?? summary?.profitable_trades),
    loss_trades: toNumber(timeline?.loss_trades ?? summary?.loss_trades ?? summary?.losing_trades),
    win_rate: figure('win_rate'),
    total_net_pnl: figure('total_net_pnl'),
    total_profit: figure('total_profit'),
    total_loss: figure('total_loss'),
  }
}

const NONE = { total_trades: 0, profit_trades: 0, loss_trades: 0, total_profit: 0, total_loss: 0, total_pnl: 0 }

const USUAL_MARKETS: MarketOverviewRow[] = [
  { key: 'bank_nifty', label: 'Bank Nifty', win_rate: 0, ...NONE },
  { key: 'nifty', label: 'Nifty', win_rate: 0, ...NONE },
  { key: 'sensex', label: 'Sensex', win_rate: 0, ...NONE },
]

/** The markets of a report, or the usual ones if it lists none. "fusion", several markets together, is left out. */
export function reportMarkets(report: Report): MarketOverviewRow[] {
  const listed = rowsOf(report?.chartData?.marketOverview)
  return (listed.length ? listed : USUAL_MARKETS).filter(({ key }) => key !== 'fusion')
}

/** Sums up the days of a report. */
export function daySums(report: Report) {
  const { cePeDistribution7d, pnlChartsIgnoresDateMode } = report?.chartData ?? {}
  const splits = rowsOf(cePeDistribution7d)
  const results = rowsOf(pnlChartsIgnoresDateMode?.dailyPnl).map(({ pnl }) => toNumber(pnl))
  return {
    profitDays: results.filter((pnl) => pnl > 0).length,
    lossDays: results.filter((pnl) => pnl < 0).length,
    closingTotal: toNumber(rowsOf(pnlChartsIgnoresDateMode?.cumulativePnl).at(-1)?.cumulative_pnl),
    ceTotal: sumOf(splits.map(({ ce_trades }) => ce_trades)),
    peTotal: sumOf(splits.map(({ pe_trades }) => pe_trades)),
    includesToday: pnlChartsIgnoresDateMode?.includes_live_today === true,
  }
}
