import type { Metric } from '@/admin/dashboards/widgets/MetricStrip.vue'
import { reportMarkets, reportTotals, type Report } from '@/admin/dashboards/widgets/tradeReport'
import type { DataViewScope } from '@/features/reports/widgets/dataViewScope'
import { recordsOf } from '@/shared/answers/rows'
import { formatNumber, formatRate, money, toNumber } from '@/shared/formats/formatters'
import { formatDay, toDate } from '@/shared/formats/times'
import { wholeSignTone } from '@/shared/formats/tones'
import { bandSums } from './bands'

/** Writes an amount in whole rupees; a missing one is 0. */
export const rupees = (value: unknown) => money.whole(toNumber(value))
export const count = (value: unknown) => formatNumber(toNumber(value))

export function summaryOf(report: Report): Metric[] {
  const totals = reportTotals(report)
  const { crossed, missed } = bandSums(report)
  const summary = report?.summary
  const wonAndLost = [
    { text: `Profit ${count(totals.profit_trades)}`, tone: 'profit' as const },
    '·',
    { text: `Loss ${count(totals.loss_trades)}`, tone: 'loss' as const },
  ]
  return [
    { label: 'Win Rate', value: formatRate(totals.win_rate) },
    {
      label: 'Total Net Profit',
      value: rupees(totals.total_net_pnl),
      tone: wholeSignTone(totals.total_net_pnl),
      lines: [wonAndLost, [`Win Rate ${formatRate(totals.win_rate)}`]],
    },
    {
      label: 'Total Trades',
      value: count(totals.total_trades),
      lines: [
        wonAndLost,
        [
          { text: `Crossed ${count(crossed)}`, tone: 'profit' },
          '·',
          { text: `Flag Miss ${count(missed)}`, tone: 'warn' },
        ],
      ],
    },
    {
      label: 'Never Came in Profit',
      value: count(summary?.never_come_in_profit),
      lines: [[`${formatRate(summary?.never_come_in_profit_rate)} of total trades`]],
    },
    {
      label: 'Profit Crossed, Log Missing',
      value: count(summary?.profit_crossed_log_miss_count),
      lines: [[`${formatRate(summary?.profit_crossed_log_miss_rate)} of total trades`]],
    },
  ]
}

export const marketMetrics = (report: Report): Metric[] =>
  reportMarkets(report).map(({ label, total_pnl, win_rate, total_trades, profit_trades, loss_trades }) => ({
    label,
    value: rupees(total_pnl),
    tone: wholeSignTone(total_pnl),
    lines: [
      [`Win ${formatRate(win_rate)}`],
      [`Trades ${count(total_trades)}`, '·', `Wins ${count(profit_trades)}`, '·', `Losses ${count(loss_trades)}`],
    ],
  }))

/** Tells which days the report covers. */
export function coverageText(report: Report): string {
  const { tradeDateFilter } = report?.chartData ?? {}
  const days = recordsOf(report?.chartData?.sevenDayTimeline)
  if (tradeDateFilter?.from)
    return `Trades created ${tradeDateFilter.from} to ${tradeDateFilter.to || tradeDateFilter.from}`
  const first = days[0]?.date
  const last = days.at(-1)?.date
  return first && last ? `Report generated • ${first} to ${last}` : 'Report generated for available trading data'
}

/** Names the chosen period. On a day without trades, today's figures are those of the last day that had some. */
function modeText(report: Report, scope: DataViewScope, now: Date): string {
  if (scope !== 'today') return 'Overall'
  const latest = recordsOf(report?.chartData?.sevenDayTimeline).at(-1)?.date
  if (!latest || !toDate(latest) || latest === now.toISOString().slice(0, 10)) return 'Today'
  return `Last: ${formatDay(latest)}`
}

interface Chosen {
  scope: DataViewScope
  user: string
  bot: string
}

/** Tells what the figures are restricted to. */
export function filterText(report: Report, { scope, user, bot }: Chosen, now = new Date()): string {
  const { from, to } = report?.chartData?.tradeDateFilter ?? {}
  const dates = from && `Trades created: ${from}${to && to !== from ? `–${to}` : ''}`
  return [`Mode: ${modeText(report, scope, now)}`, user, bot, dates].filter(Boolean).join(' • ')
}
