import { compactSteps, formatMoney, formatNumber, formatPercent, toNumber } from '@/shared/formats/formatters'
import { gradeOf, toneOf, type Tone } from '@/shared/formats/tones'
import { formatTime } from '@/shared/formats/times'
import type { Trade } from '@/types/trade'
import { formatOpenHoldingTime } from '../widgets/tradeFigures'
import type { Position } from './positions'

export const amount = (value: unknown) => formatMoney(toNumber(value), { minusPlace: 'after' })
export const signedAmount = (value: unknown) => formatMoney(toNumber(value), { sign: 'always', minusPlace: 'after' })

const returnPercent = ({ pnl, invested }: Position) =>
  invested > 0 ? formatPercent((pnl / invested) * 100, { sign: 'always' }) : '—'

/** A price of 0 counts as missing: a contract that is held is worth something. */
const currentPrice = ({ currentLtp, maxPrice, openLtp }: Trade) =>
  amount([currentLtp, maxPrice, openLtp].find((price) => toNumber(price) !== 0))

const holdingTone = ({ holdingInMinutes }: Trade): Tone =>
  gradeOf<Tone>(toNumber(holdingInMinutes), [
    [120, 'warn'],
    [30, 'accent'],
    [Number.MIN_VALUE, 'info'],
  ]) ?? 'neutral'

const CLOCK = { hour: '2-digit', minute: '2-digit', hour12: false } as const

function openTime({ openAtTime, openAt }: Trade): string {
  if (openAtTime) return openAtTime
  return formatTime(openAt, CLOCK, { missing: '--:--' })
}

/** The texts of a position's row, on wide and on narrow screens. */
export const textsOf = (position: Position) => ({
  name: position.trade.derivativeName || '—',
  tone: toneOf(position.pnl),
  pnl: signedAmount(position.pnl),
  share: returnPercent(position),
  invested: amount(position.trade.totalInvest),
  current: currentPrice(position.trade),
  holding: formatOpenHoldingTime(position.trade.holdingInMinutes),
  holdingTone: holdingTone(position.trade),
  openedAt: openTime(position.trade),
  side: position.trade.isSell ? 'SELL' : 'BUY',
  mode: position.trade.isLive ? 'LIVE' : 'PAPER',
})

export const headlineMoney = (value: number) => formatNumber(value, { sign: 'always', decimals: 0 })
export const shortHeadlineMoney = (value: number) =>
  formatNumber(value, { sign: 'always', decimals: 0, steps: compactSteps({ L: 2, K: 1 }) })

export const cardMoney = (value: unknown) =>
  formatMoney(toNumber(value), { sign: 'always', steps: compactSteps({ L: 2, K: 2 }) })
export const cardPercent = (value: unknown) => formatPercent(toNumber(value), { sign: 'always' })
