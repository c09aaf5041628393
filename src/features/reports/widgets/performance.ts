import { formatMoney, formatNumber, formatPercent, toNumber } from '@/shared/formats/formatters'
import { gradeOf, toneOf, type Tone } from '@/shared/formats/tones'
import type { ChartProps } from '@/ui/chart/chart'
import { alongDays } from './alongDays'
import { shortMoney } from './amounts'
import { like, rowsLike, type ReportAnswer } from './reportAnswer'
import type { ReportCard } from './reportCard'

const SUMMARY = {
  total_trades: 0,
  closed_trades: 0,
  open_trades: 0,
  profitable_trades: 0,
  loss_trades: 0,
  booked_pnl: 0,
  unbooked_pnl: 0,
  total_pnl: 0,
  win_rate: 0,
  total_investment: 0,
}
const PART = { name: '', value: 0 }

export const readPerformance = ({ summary, chartData }: ReportAnswer) => ({
  summary: like(SUMMARY, summary),
  breakdown: rowsLike(PART, chartData.pnlBreakdown),
  outcomes: rowsLike(PART, chartData.winRateDistribution),
  days: rowsLike({ date: '', pnl: 0 }, chartData.dailyPnlTrend),
})

export type Performance = ReturnType<typeof readPerformance>

/** Writes an amount as ₹-1.50K or -₹250.00: only shortened amounts have the minus behind the rupee sign. */
export const compactRupee = (value: unknown) =>
  Math.abs(toNumber(value)) < 1000 ? formatMoney(value, { missing: '0.00' }) : shortMoney(value)

export const signedCompact = (value: unknown) => (toNumber(value) < 0 ? '' : '+') + compactRupee(toNumber(value))

/** Divides the gains of the good days by the losses of the bad ones. 999 stands for gains without a loss. */
export function profitFactorOf(days: readonly { pnl: number }[]): number {
  const sumOf = (amounts: number[]) => amounts.reduce((sum, amount) => sum + amount, 0)
  const gains = sumOf(days.map(({ pnl }) => Math.max(0, pnl)))
  const losses = sumOf(days.map(({ pnl }) => Math.max(0, -pnl)))
  if (losses > 0) return gains / losses
  return gains > 0 ? 999 : 0
}

type Grade = readonly [caption: string, tone: Tone]

const WIN_RATES: readonly (readonly [number, Grade])[] = [
  [60, ['Strong', 'profit']],
  [50, ['Above midpoint', 'warn']],
  [40, ['Mid', 'warn']],
  [-Infinity, ['Below midpoint', 'loss']],
]

const PROFIT_FACTORS: readonly (readonly [number, Grade])[] = [
  [2, ['Strong edge', 'profit']],
  [1.5, ['Healthy', 'warn']],
  [1, ['Around breakeven', 'neutral']],
  [-Infinity, ['Net losing', 'loss']],
]

/** Returns the return on the invested capital, in percent. The bar is full at a third of the capital. */
export function returnOf({ summary }: Performance) {
  const { total_pnl, total_investment } = summary
  if (total_investment <= 0) return { text: '', bar: 0 }
  const share = (total_pnl / total_investment) * 100
  return { text: `${formatPercent(share, { decimals: 2 })} on capital`, bar: Math.abs(share) * 3 }
}

export function figuresOf({ summary }: Performance) {
  const { total_trades, total_pnl, win_rate, closed_trades, open_trades } = summary
  if (total_trades <= 0) return []
  const tone: Tone | undefined = win_rate >= 60 ? 'profit' : win_rate < 40 ? 'loss' : undefined
  return [
    { label: 'Total P&L:', value: signedCompact(total_pnl), tone: toneOf(total_pnl) },
    { label: 'Trades:', value: total_trades },
    { label: 'Win rate:', value: formatPercent(win_rate, { decimals: 1 }), tone },
    { label: 'Closed/Open:', value: `${closed_trades}/${open_trades}` },
  ]
}

export function metricsOf({ summary, days }: Performance): ReportCard[] {
  const { booked_pnl, unbooked_pnl, win_rate, total_pnl, total_trades } = summary
  const perTrade = total_trades > 0 ? total_pnl / total_trades : 0
  const factor = profitFactorOf(days)
  const [winCaption, winTone] = gradeOf(win_rate, WIN_RATES) ?? ['', 'neutral']
  const [factorCaption, factorTone] = gradeOf(factor, PROFIT_FACTORS) ?? ['', 'neutral']
  const result = (amount: number) => ({ value: signedCompact(amount), tone: toneOf(amount) })
  return [
    {
      label: 'Booked P&L',
      ...result(booked_pnl),
      edge: toneOf(booked_pnl),
      notes: [
        { text: `+${summary.profitable_trades}`, tone: 'profit' },
        { text: '/' },
        { text: `-${summary.loss_trades}`, tone: 'loss' },
        { text: `${summary.closed_trades} closed`, ownLine: true },
      ],
    },
    {
      label: 'Unbooked P&L',
      ...result(unbooked_pnl),
      edge: toneOf(unbooked_pnl),
      notes: [{ text: `${summary.open_trades} open positions` }],
    },
    {
      label: 'Win rate',
      value: formatPercent(win_rate, { decimals: 1 }),
      tone: winTone,
      notes: [{ text: winCaption }],
      meter: { value: win_rate, tone: winTone },
    },
    {
      label: 'Profit factor',
      hint: 'Gross profit divided by gross loss on closed trades.',
      value: formatNumber(factor, { decimals: 2 }),
      tone: factorTone,
      notes: [{ text: factorCaption }, { text: 'By day', ownLine: true }],
    },
    { label: 'Avg trade P&L', ...result(perTrade), notes: [{ text: 'Per trade, all statuses' }] },
  ]
}

export const dailyArea = ({ days }: Performance): ChartProps => ({
  ...alongDays(days, 'performance-daily-pnl'),
  kind: 'area',
  series: [{ name: 'Daily P&L', data: days.map(({ pnl }) => pnl), points: true }],
  format: compactRupee,
})

const partsOf = (parts: readonly { name: string; value: number }[]) => ({
  categories: parts.map(({ name }) => name),
  series: [{ name: 'P&L', data: parts.map(({ value }) => value) }],
})

export const breakdownDonut = ({ breakdown, summary }: Performance): ChartProps => ({
  ...partsOf(breakdown),
  kind: 'donut',
  palette: ['profit', 'warn'],
  valueLabels: 'share',
  format: compactRupee,
  middle: { label: 'Total P&L', value: compactRupee(summary.total_pnl) },
})

export const breakdownAmounts = ({ breakdown }: Performance, format: (value: number) => string): ChartProps => ({
  ...partsOf(breakdown),
  kind: 'donut',
  palette: ['accent', 'warn'],
  valueLabels: true,
  format,
})

const OUTCOMES: readonly Tone[] = ['profit', 'loss', 'neutral']

export const outcomeBars = ({ outcomes }: Performance): ChartProps => ({
  kind: 'bar',
  categories: outcomes.map(({ name }) => name),
  series: [
    {
      name: 'Trades',
      data: outcomes.map(({ value }) => value),
      color: (_, place) => OUTCOMES[place % OUTCOMES.length] ?? 'neutral',
    },
  ],
  axes: [{ whole: true }],
  legend: false,
})
