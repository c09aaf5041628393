import { tradeNetPnl } from '@/features/trades/widgets/tradeFigures'
import { formatMoney, formatNumber, formatPercent, money, percentOf, toNumber } from '@/shared/formats/formatters'
import { formatTime, TIME_FORMS } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import { winRateOf } from '@/shared/formats/winRate'
import type { MarketHoliday } from '@/types/market'
import type { PnlBucket } from '@/types/snapshot'
import type { Trade } from '@/types/trade'

/** An index's level and change, as the second dashboard writes them. */
export const indexLevel = (value: unknown) => formatNumber(value, { decimals: 2, sign: 'never' })
export const indexChange = (value: unknown) => formatNumber(value, { decimals: 2, sign: 'aboveZero' })

/** Amounts and percentages, as the second dashboard writes them. A missing one counts as 0. */
export const signedAmount = (value: unknown) => formatMoney(toNumber(value), { sign: 'aboveZero' })
export const compactAmount = (value: unknown) => money.compact(toNumber(value))
export const signedCompact = (value: unknown) => money.signedCompact(toNumber(value))
export const signedPercent = (value: unknown) => formatPercent(toNumber(value), { sign: 'aboveZero' })

export const pnlOf = (trade: Trade) => tradeNetPnl(trade, { textCounts: true })

export function pnlPercentOf(trade: Trade): number {
  const invested = toNumber(trade.totalInvest)
  return percentOf(pnlOf(trade), invested)
}

export const quantityOf = ({ lotSize, unit }: Trade) => toNumber(lotSize) * toNumber(unit)

export function timeLabel({ isOrderClosed, closedAtTime, openAtTime, openAt }: Trade): string {
  return (isOrderClosed && closedAtTime) || openAtTime || formatTime(openAt, TIME_FORMS.time)
}

/** In days. */
const HOLIDAY_NOTICE = 5

/** Finds the next holiday; undefined until it is near. */
export function nextHoliday(holidays: readonly MarketHoliday[]): MarketHoliday | undefined {
  const [next] = holidays
    .map((holiday) => ({ ...holiday, days_away: toNumber(holiday.days_away, Infinity) }))
    .sort((one, other) => one.days_away - other.days_away)
  return next && next.days_away <= HOLIDAY_NOTICE ? next : undefined
}

/** Grades the win rate. A high one counts as good only once something was won. */
export function winTone(bucket: Partial<PnlBucket>): Tone {
  const rate = winRateOf(bucket)
  if (rate >= 50) return toNumber(bucket.positiveTradeCount) > 0 ? 'profit' : 'neutral'
  return rate > 0 ? 'loss' : 'neutral'
}
