import { formatMoney, formatNumber, toNumber } from '@/shared/formats/formatters'
import { formatTime, shortAge, TIME_FORMS, toDate } from '@/shared/formats/times'
import { rateTone, signTone, type Tone } from '@/shared/formats/tones'
import type { UserTradeReport } from '@/types/userView'

/** Writes a number with at most three decimals. A text is shown as it came. */
export const countText = (value: unknown) =>
  typeof value === 'string' ? value : formatNumber(value, { decimals: [0, 3], missing: '0' })

export const rupees = (value: unknown) => `₹${countText(value)}`
export const signedRupees = (value: unknown) => formatMoney(toNumber(value), { decimals: [0, 3], sign: 'always' })
const percent = (value: unknown) => `${countText(value)}%`

export const timeText = (time?: string | null) =>
  formatTime(time || null, TIME_FORMS.dateTime, { own: true, missing: 'N/A' })

/** Tells an age in its largest whole unit, as "3h ago", and after a week the day. */
export function ageText(time?: string | null, missing = 'N/A', now?: number): string {
  const date = toDate(time || null)
  if (!date) return missing
  return shortAge(date, '0m ago', now) ?? formatTime(date, TIME_FORMS.day, { own: true })
}

const PREVIEW = 80
export const preview = (text?: string | null) =>
  text && text.length > PREVIEW ? `${text.slice(0, PREVIEW)}...` : (text ?? '')

export interface Figure {
  label: string
  value: string
  tone?: Tone
}

/** The figures in a report on a user's trades. */
export const figuresOf = (report: UserTradeReport) =>
  ({
    trades: { label: 'Total Trades', value: countText(report.totalTrades) },
    profitTrades: { label: 'Profit Trades', value: countText(report.profitTrades), tone: 'profit' },
    lossTrades: { label: 'Loss Trades', value: countText(report.lossTrades), tone: 'loss' },
    profit: { label: 'Total Profit', value: rupees(report.totalProfit), tone: 'profit' },
    loss: { label: 'Total Loss', value: rupees(report.totalLoss), tone: 'loss' },
    pnl: { label: 'Net P&L', value: signedRupees(report.totalPnl), tone: signTone(report.totalPnl) },
    average: { label: 'Avg P&L / Trade', value: rupees(report.averagePnlPerTrade) },
    winRate: { label: 'Win Rate', value: percent(report.winRate), tone: rateTone(report.winRate) },
    brokerage: { label: 'Brokerage', value: rupees(report.totalBrokerage) },
  }) satisfies Record<string, Figure>
