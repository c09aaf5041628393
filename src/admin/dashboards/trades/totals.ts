import { toNumber } from '@/shared/formats/formatters'
import type { ReportTotals, TargetTotals, TradeExtremes } from '@/types/marketTradeReport'
import type { Report } from '../widgets/tradeReport'

export interface TradeTotals extends Omit<ReportTotals, 'total_net_pnl'>, TargetTotals, TradeExtremes {
  net_pnl: number
  /** Trades that neither won nor lost: they are open, or ended at zero. */
  open_trades: number
}

/**
 * Reads the headline figures. Those of the timeline, even a zero, go before those of the summary. `total_loss` has no
 * sign.
 */
export function totalsOf(report: Report): TradeTotals {
  const { summary } = report ?? {}
  const timeline = report?.chartData?.timelineSummary
  const profit_trades = toNumber(timeline?.profit_trades ?? summary?.profit_trades ?? summary?.profitable_trades)
  const loss_trades = toNumber(timeline?.loss_trades ?? summary?.loss_trades ?? summary?.losing_trades)
  const total_trades = toNumber(timeline?.total_trades ?? summary?.total_trades ?? profit_trades + loss_trades)
  const figure = (name: keyof ReportTotals) => toNumber(timeline?.[name] ?? summary?.[name])
  const ofSummary = (name: keyof (TargetTotals & TradeExtremes)) => toNumber(summary?.[name])
  return {
    total_trades,
    profit_trades,
    loss_trades,
    open_trades: Math.max(0, total_trades - profit_trades - loss_trades),
    win_rate: figure('win_rate'),
    net_pnl: figure('total_net_pnl'),
    total_profit: figure('total_profit'),
    total_loss: Math.abs(figure('total_loss')),
    best_trade_pnl: ofSummary('best_trade_pnl'),
    worst_trade_pnl: ofSummary('worst_trade_pnl'),
    target_profit_crossed: ofSummary('target_profit_crossed'),
    target_half_profit_crossed: ofSummary('target_half_profit_crossed'),
    target_quarter_profit_crossed: ofSummary('target_quarter_profit_crossed'),
    target_profit_crossed_but_closed_loss: ofSummary('target_profit_crossed_but_closed_loss'),
    never_come_in_profit: ofSummary('never_come_in_profit'),
    never_come_in_profit_rate: ofSummary('never_come_in_profit_rate'),
    profit_crossed_log_miss_count: ofSummary('profit_crossed_log_miss_count'),
    profit_crossed_log_miss_rate: ofSummary('profit_crossed_log_miss_rate'),
    trade_closed_with_safe_mode: ofSummary('trade_closed_with_safe_mode'),
  }
}
