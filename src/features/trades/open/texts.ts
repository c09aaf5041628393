import { compactSteps, formatMoney, formatNumber, formatPercent, toNumber } from '@/shared/formatters'
import { gradeOf, type Tone } from '@/shared/tones'
import { formatTime } from '@/shared/times'
import type { Trade } from '@/types/trade'
import type { Position } from './positions'

export const amount = (value: unknown) => formatMoney(toNumber(value), { minusPlace: 'after' })
export const signedAmount = (value: unknown) => formatMoney(toNumber(value), { sign: 'always', minusPlace: 'after' })

export const returnPercent = ({ pnl, invested }: Position) =>
  invested > 0 ? formatPercent((pnl / invested) * 100, { sign: 'always' }) : '—'

/** The first price that is one: a contract that is held is worth something. */
export const currentPrice = ({ currentLtp, maxPrice, openLtp }: Trade) =>
  amount([currentLtp, maxPrice, openLtp].find((price) => toNumber(price) !== 0))

export const holdingTone = ({ holdingInMinutes }: Trade): Tone =>
  gradeOf<Tone>(toNumber(holdingInMinutes), [
    [120, 'warn'],
    [30, 'accent'],
    [Number.MIN_VALUE, 'info'],
  ]) ?? 'neutral'

const CLOCK = { hour: '2-digit', minute: '2-digit', hour12: false } as const

export function openTime({ openAtTime, openAt }: Trade): string {
  if (openAtTime) return openAtTime
  return formatTime(openAt, CLOCK, { missing: '--:--' })
}

export const headlineMoney = (value: number) => formatNumber(value, { sign: 'always', decimals: 0 })
export const shortHeadlineMoney = (value: number) =>
  formatNumber(value, { sign: 'always', decimals: 0, steps: compactSteps({ L: 2, K: 1 }) })

export const cardMoney = (value: unknown) =>
  formatMoney(toNumber(value), { sign: 'always', steps: compactSteps({ L: 2, K: 2 }) })
export const cardPercent = (value: unknown) => formatPercent(toNumber(value), { sign: 'always' })
