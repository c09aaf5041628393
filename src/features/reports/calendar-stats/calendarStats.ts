import { isRecord } from '@/shared/answers/rows'
import { compactSteps, formatMoney, formatPercent, toNumber } from '@/shared/formats/formatters'
import { signTone, toneOf } from '@/shared/formats/tones'
import type { ChartProps } from '@/ui/chart/chart'
import { alongDays } from '../widgets/alongDays'
import { shortMoney, signedMoney } from '../widgets/amounts'
import { like, rowsLike, type ReportAnswer } from '../widgets/reportAnswer'
import type { ReportCard } from '../widgets/reportCard'

const SUMMARY = { total_pnl: 0, total_trades: 0, profitable_days: 0, loss_days: 0, active_days: 0 }
const MONTHS = { month_label: '', prev_month: '', next_month: '' }

function readCell(given: unknown) {
  if (!isRecord(given)) return null
  const { day, trade_count: trades } = like({ day: 0, trade_count: 0 }, given)
  const pnl = toNumber(given.pnl, NaN)
  return { day, trades, pnl: Number.isNaN(pnl) ? null : pnl, isToday: given.is_today === true }
}

export const readCalendarStats = ({ summary, weeks, chartData, ...answer }: ReportAnswer) => ({
  summary: like(SUMMARY, summary),
  months: like(MONTHS, answer),
  weeks: (Array.isArray(weeks) ? weeks : []).filter(Array.isArray).map((week) => week.map(readCell)),
  days: rowsLike({ date: '', pnl: 0 }, chartData.dailyPnl),
  runningDays: rowsLike({ date: '', cumulative_pnl: 0 }, chartData.cumulativePnl),
})

export type CalendarStats = ReturnType<typeof readCalendarStats>
export type CalendarDayCell = NonNullable<ReturnType<typeof readCell>>

/** Returns the month that lies `steps` months after another. Both are written as 2026-03. */
export function monthAfter(month: string, steps = 1): string {
  const [year = 0, number = 0] = month.split('-').map(Number)
  return new Date(Date.UTC(year, number - 1 + steps)).toISOString().slice(0, 7)
}

/** Returns the month of a time as 2026-03, in the device's time zone. */
export const monthOf = (time: Date) => `${time.getFullYear()}-${String(time.getMonth() + 1).padStart(2, '0')}`

/** Finds the month in a date from the address, whatever follows it. */
export const monthIn = (date: unknown) => (typeof date === 'string' ? /^\d{4}-\d{2}/.exec(date)?.[0] : undefined)

const DAY_STEPS = compactSteps({ L: 1, K: 1 })

/** Writes the result of a day as +₹1.5K, short enough for a calendar on a phone. */
export const dayAmount = (pnl: number) =>
  formatMoney(pnl, { steps: DAY_STEPS, decimals: 0, minusPlace: 'after', sign: 'always' })

export function figuresOf({ summary }: CalendarStats) {
  const { total_pnl, total_trades, profitable_days, loss_days, active_days } = summary
  if (active_days <= 0) return []
  return [
    { label: 'Month P&L:', value: signedMoney(total_pnl), tone: signTone(total_pnl) },
    { label: 'Trades:', value: total_trades },
    { label: 'Days:', value: `${profitable_days}W / ${loss_days}L` },
  ]
}

export function cardsOf({ summary }: CalendarStats): ReportCard[] {
  const { total_pnl, total_trades, profitable_days, loss_days, active_days } = summary
  const perActiveDay = (amount: number) => (active_days ? amount / active_days : 0)
  const cards: ReportCard[] = [
    {
      label: 'Month P&L',
      value: signedMoney(total_pnl),
      tone: toneOf(total_pnl),
      edge: toneOf(total_pnl),
      notes: [{ text: `${profitable_days} profitable / ${loss_days} loss days` }],
    },
    { label: 'Total Trades', value: total_trades, notes: [{ text: `${active_days} active days` }] },
    {
      label: 'Profitable Days',
      value: `${profitable_days} / ${active_days}`,
      tone: 'profit',
      notes: [{ text: `${formatPercent(perActiveDay(profitable_days * 100), { decimals: 0 })} win rate` }],
    },
  ]
  if (total_pnl === 0) return cards
  const average: ReportCard = {
    label: 'Avg P&L / Day',
    value: shortMoney(perActiveDay(total_pnl)),
    tone: toneOf(total_pnl),
    notes: [{ text: 'Per active trading day' }],
  }
  return [...cards, average]
}

export const dailyBars = ({ days }: CalendarStats): ChartProps => ({
  ...alongDays(days, 'daily-pnl'),
  kind: 'bar',
  series: [
    {
      name: 'P&L',
      data: days.map(({ pnl }) => pnl),
      color: signTone,
      format: signedMoney,
    },
  ],
  axes: [{ format: shortMoney }],
  barWidth: 70,
})

export const cumulativeArea = ({ runningDays }: CalendarStats): ChartProps => ({
  ...alongDays(runningDays, 'cumulative-pnl'),
  kind: 'area',
  series: [
    {
      name: 'Cumulative',
      data: runningDays.map(({ cumulative_pnl }) => cumulative_pnl),
      color: signTone(runningDays.at(-1)?.cumulative_pnl),
    },
  ],
  format: signedMoney,
})
