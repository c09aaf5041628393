import { formatMoney, formatPercent, toNumber } from '@/shared/formats/formatters'
import { TIME_FORMS, formatTime } from '@/shared/formats/times'
import type { Numeric } from '@/types/api'
import type { Trade } from '@/types/trade'
import type { TradeLog } from '@/types/tradeLog'
import { formatOpenHoldingTime } from '../widgets/tradeFigures'

export const rupees = (value: unknown) => formatMoney(toNumber(value), { decimals: 0, sign: 'never' })
export const signedRupees = (value: unknown) => formatMoney(toNumber(value), { decimals: 0, sign: 'always' })
export const percent = (value: number) => formatPercent(value, { sign: 'always' })
export const price = (value: unknown) => `₹${toNumber(value).toFixed(2)}`

/** A price of 0 counts as missing: a contract that is held is worth something. */
export const currentPrice = ({ currentLtp, maxPrice, openLtp }: Trade) =>
  price([currentLtp, maxPrice].find((one) => toNumber(one)) ?? openLtp)

/** Writes how long a trade was held. From an hour on, seconds are left out. */
export function holding(minutes?: Numeric): string {
  const held = toNumber(minutes)
  return formatOpenHoldingTime(held < 60 ? held : Math.floor(held))
}

const { day, month } = TIME_FORMS.day

export function logTime({ createdAtTime, createdAtDate, createdAt, time }: TradeLog): string {
  if (createdAtTime && createdAtDate) return `${createdAtTime} - ${createdAtDate}`
  return createdAt ? formatTime(createdAt, { day, month, ...TIME_FORMS.clock }) : time || '—'
}
