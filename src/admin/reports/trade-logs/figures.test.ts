import { expect, it } from 'vitest'
import type { LogContentInsights, TradeLogAnalysisReport } from '@/types/tradeLogReport'
import { entryRows, eventMetrics, logMetrics, lossShare, resultMetrics, summaryOf } from './figures'

const report = (rest: Partial<TradeLogAnalysisReport>): TradeLogAnalysisReport => ({
  total_trades: 0,
  total_open_trades: 0,
  total_closed_trades: 0,
  ...rest,
})
const metric = (metrics: ReturnType<typeof summaryOf>, name: string) => metrics.find(({ label }) => label === name)

it.each([
  [90, 'profit'],
  ['89.9', 'warn'],
  [69.9, 'loss'],
  [null, 'loss'],
])('grades a completeness of %s as %s', (log_completeness_pct, tone) => {
  const metrics = summaryOf(report({ log_analysis: { log_completeness_pct } }))
  expect(metric(metrics, 'Log Completeness')?.tone).toBe(tone)
})

it('adds anomalies up, and explains lost logs only where there are some', () => {
  const some = report({
    log_analysis: { closed_trades_without_close_log: '2', open_trades_without_open_log: 3, without_close_log: 5 },
  })
  expect(metric(logMetrics(some), 'Anomalies')).toMatchObject({
    value: 5,
    lines: [['Closed w/o close: 2 · Open w/o open: 3']],
  })
  expect(metric(summaryOf(some), 'Loss Analysis')?.hint).toBeTruthy()
  expect(metric(summaryOf(report({})), 'Loss Analysis')?.hint).toBeUndefined()
})

it('colours a return of 0, but not a result of 0', () => {
  const metrics = resultMetrics(report({ profit_loss_summary: { net_pnl: 0, roi_percent: 0, total_loss: -250 } }))
  expect(metric(metrics, 'Net P&L')?.tone).toBe('neutral')
  expect(metric(metrics, 'ROI')?.tone).toBe('profit')
  expect(metric(metrics, 'Total Loss')?.value).toBe('-₹250')
})

it.each<[LogContentInsights, string | undefined]>([
  [{ close_analysis: { profit_closes: 3, loss_closes: '1' } }, '25.0%'],
  [{ close_analysis: { profit_closes: 0, loss_closes: 2 } }, '100.0%'],
  [{ close_analysis: { profit_closes: 0, loss_closes: 0 } }, undefined],
  [{}, undefined],
])('tells the share of losses among %j as %s', (insights, share) => {
  expect(lossShare(insights)).toBe(share)
})

it('tells an average of 0 from a missing one', () => {
  const rows = entryRows({
    entry_market: { avg_net_change: 0, avg_fluctuation_units: null },
    entry_option_metrics: { avg_strike_diff_points: null, avg_expiry_in_days: 3, max_expiry_in_days: 6 },
  })
  expect(rows.map(({ value }) => value)).toEqual(['-', 0, '-', '3 (min -, max 6)'])
  expect(eventMetrics({}).map(({ value }) => value)).toEqual(Array(11).fill(0))
})
