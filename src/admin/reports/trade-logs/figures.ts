import type { Metric } from '@/admin/dashboards/widgets/MetricStrip.vue'
import { formatMoney, toNumber } from '@/shared/formats/formatters'
import { gradeOf, rateTone, signTone, toneOf, type Tone } from '@/shared/formats/tones'
import type { Column } from '@/ui/columns'
import type { LogContentInsights, MarketTypeBreakdown, TradeLogAnalysisReport } from '@/types/tradeLogReport'

/** Writes rupees with at most two decimals. */
export const amount = (value: unknown) => formatMoney(toNumber(value), { decimals: [0, 2] })
const percent = (value: unknown) => `${toNumber(value)}%`

const completenessTone = (value: unknown) =>
  gradeOf<Tone>(toNumber(value), [
    [90, 'profit'],
    [70, 'warn'],
    [-Infinity, 'loss'],
  ])
const alarming = (count: unknown) => (toNumber(count) > 0 ? 'loss' : undefined)

export function summaryOf({ log_analysis, profit_loss_summary, ...totals }: TradeLogAnalysisReport): Metric[] {
  const logs = log_analysis ?? {}
  const results = profit_loss_summary ?? {}
  const unlogged = toNumber(logs.closed_trades_without_close_log)
  return [
    {
      label: 'Total Trades',
      value: toNumber(totals.total_trades),
      lines: [
        [
          { text: `${totals.total_open_trades ?? 0} open`, tone: 'profit' },
          { text: `${totals.total_closed_trades ?? 0} closed`, tone: 'neutral' },
        ],
      ],
    },
    {
      label: 'Log Completeness',
      value: percent(logs.log_completeness_pct),
      tone: completenessTone(logs.log_completeness_pct),
      lines: [[`${toNumber(logs.with_both_logs)} with both · ${toNumber(logs.total_trades)} total`]],
    },
    {
      label: 'P&L Summary',
      value: amount(results.net_pnl),
      tone: toneOf(results.net_pnl),
      lines: [[`Win rate: ${percent(results.win_rate)} · ${toNumber(results.total_closed_trades)} closed`]],
    },
    {
      label: 'Loss Analysis',
      value: unlogged,
      tone: 'loss',
      hint: unlogged > 0 ? 'These trades are fully closed but missing exit event logging.' : undefined,
      lines: [['Closed trades without CLOSE log']],
    },
  ]
}

export function logMetrics({ log_analysis }: TradeLogAnalysisReport): Metric[] {
  const logs = log_analysis ?? {}
  const closed = toNumber(logs.closed_trades_without_close_log)
  const open = toNumber(logs.open_trades_without_open_log)
  return [
    { label: 'OPEN Log', value: toNumber(logs.with_open_log), tone: 'profit' },
    { label: 'CLOSE Log', value: toNumber(logs.with_close_log), tone: 'accent' },
    { label: 'Both Logs', value: toNumber(logs.with_both_logs) },
    { label: 'Without OPEN', value: toNumber(logs.without_open_log), tone: 'warn' },
    { label: 'Without CLOSE', value: toNumber(logs.without_close_log), tone: alarming(logs.without_close_log) },
    {
      label: 'Anomalies',
      value: closed + open,
      tone: 'loss',
      lines: [[`Closed w/o close: ${closed} · Open w/o open: ${open}`]],
    },
  ]
}

export function resultMetrics({ profit_loss_summary }: TradeLogAnalysisReport): Metric[] {
  const results = profit_loss_summary ?? {}
  return [
    { label: 'Total Profit', value: amount(results.total_profit), tone: 'profit' },
    { label: 'Total Loss', value: amount(results.total_loss), tone: 'loss' },
    { label: 'Net P&L', value: amount(results.net_pnl), tone: toneOf(results.net_pnl) },
    { label: 'Winning Trades', value: toNumber(results.profitable_trades) },
    { label: 'Losing Trades', value: toNumber(results.loss_trades) },
    { label: 'ROI', value: percent(results.roi_percent), tone: signTone(results.roi_percent) },
    { label: 'Avg Profit/Win', value: amount(results.average_profit_per_win), tone: 'profit' },
    { label: 'Avg Loss/Loss', value: amount(results.average_loss_per_loss), tone: 'loss' },
  ]
}

const count = { num: true, format: (value: unknown) => String(toNumber(value)) }

export const marketColumns: Column<MarketTypeBreakdown>[] = [
  { name: 'bot_type', label: 'Market' },
  { name: 'trade_count', label: 'Trades', ...count },
  { name: 'win_rate', label: 'Win Rate', num: true, format: percent, tone: rateTone },
  { name: 'profitable_count', label: 'Wins', ...count, tone: () => 'profit' },
  { name: 'loss_count', label: 'Losses', ...count, tone: () => 'loss' },
  { name: 'total_pnl', label: 'P&L', num: true, format: amount, tone: signTone, strong: true },
]

/** Lists how trades were entered. An average of 0 is shown, and a missing one is a dash. */
export function entryRows({ entry_market, entry_option_metrics }: LogContentInsights) {
  const market = entry_market ?? {}
  const option = entry_option_metrics ?? {}
  const strike = option.avg_strike_diff_points ?? null
  const expiry = option.avg_expiry_in_days ?? null
  return [
    { label: 'Avg Fluctuation Units', value: market.avg_fluctuation_units ?? '-' },
    { label: 'Avg Net Change', value: market.avg_net_change ?? '-' },
    {
      label: 'Strike Distance (avg)',
      value: strike === null ? '-' : `${strike} pts (${option.avg_strike_diff_pct ?? '-'}%)`,
    },
    {
      label: 'Expiry in Days (avg)',
      value:
        expiry === null
          ? '-'
          : `${expiry} (min ${option.min_expiry_in_days ?? '-'}, max ${option.max_expiry_in_days ?? '-'})`,
    },
  ]
}

export function closeMetrics({ close_analysis }: LogContentInsights): Metric[] {
  const closes = close_analysis ?? {}
  const market = (up: unknown, down: unknown) => [[`Up: ${toNumber(up)} · Down: ${toNumber(down)}`]]
  return [
    {
      label: 'Profit Closes',
      value: toNumber(closes.profit_closes),
      tone: 'profit',
      lines: market(closes.profit_closes_where_market_up, closes.profit_closes_where_market_down),
    },
    {
      label: 'Loss Closes',
      value: toNumber(closes.loss_closes),
      tone: 'loss',
      lines: market(closes.loss_closes_where_market_up, closes.loss_closes_where_market_down),
    },
  ]
}

/** The share of losses among the closes, in percent. Undefined if there were no closes. */
export function lossShare({ close_analysis }: LogContentInsights): string | undefined {
  const losses = toNumber(close_analysis?.loss_closes)
  const all = losses + toNumber(close_analysis?.profit_closes)
  return all > 0 ? `${((losses / all) * 100).toFixed(1)}%` : undefined
}

export function eventMetrics(insights: LogContentInsights): Metric[] {
  const events = insights.event_timeline ?? {}
  const types = insights.event_type_counts ?? {}
  return [
    { label: 'Half Profit Hit', value: events.hit_half_profit, tone: 'profit' as const },
    { label: 'Target Profit Hit', value: events.hit_target_profit, tone: 'profit' as const },
    { label: 'Bot Half Target', value: events.hit_bot_half_target, tone: 'accent' as const },
    { label: 'Bot Full Target', value: events.hit_bot_target, tone: 'accent' as const },
    { label: 'First Loss Reached', value: events.reached_first_loss, tone: 'loss' as const },
    { label: 'Losing Profit', value: events.losing_profit_events, tone: 'warn' as const },
    { label: 'Safe Mode Closes', value: events.safe_mode_closes, tone: 'neutral' as const },
    {
      label: 'Profit→Loss',
      value: insights.profit_to_loss_reversals?.trades_in_profit_then_closed_loss,
      tone: 'loss' as const,
    },
    { label: 'Breakeven Armed', value: types.BREAKEVEN_FLOOR_ARMED, tone: 'accent' as const },
    { label: 'Breakeven Prevented', value: types.BREAKEVEN_FLOOR_PREVENTED_CLOSE, tone: 'warn' as const },
    { label: 'Breakeven Close', value: types.BREAKEVEN_FLOOR_CLOSE, tone: 'accent' as const },
  ].map(({ value, ...metric }) => ({ ...metric, value: toNumber(value) }))
}
