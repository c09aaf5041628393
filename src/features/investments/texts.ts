import { formatMoney, formatNumber, formatPercent, money, toNumber } from '@/shared/formats/formatters'
import { toneOf, wholeTone, type Tone } from '@/shared/formats/tones'
import type { TimeLike } from '@/shared/formats/times'
import { formatTime } from '@/shared/formats/times'
import type { InvestmentPlan } from '@/types/investment'

export const RISK =
  'Trading involves risk. Past performance does not guarantee future results. Only invest what you can afford to lose.'

/** Writes an amount as ₹1,250, also a loss: its colour tells that it is one. */
export const size = (amount: unknown) => formatMoney(toNumber(amount), { decimals: 0, sign: 'never' })

/** Writes a gain as +₹1,250, and a loss without a sign: its colour tells that it is one. */
export const gain = (amount: unknown) => (wholeTone(amount) === 'loss' ? '' : '+') + size(amount)

/** Writes a payout that is yet to come. Losses are shared out too, and must not look like money to get. */
export const payout = (amount: unknown): { value: string; tone?: Tone } =>
  wholeTone(amount) === 'loss' ? { value: `${size(amount)} loss`, tone: 'loss' } : { value: size(amount) }

/** Colours an amount that is written with paise. What rounds to 0 is neutral. */
export const exactTone = (amount: unknown): Tone => toneOf(formatNumber(amount))

/** Writes the result of an investment in percent of it. Without an investment it is 0%. */
export const rateOf = (pnl: number, invested: number) =>
  invested ? formatPercent((pnl / invested) * 100, { decimals: 1 }) : '0%'

/** Writes a time as 05 Mar 2026. */
export const dayOf = (time: TimeLike) =>
  formatTime(time, { day: '2-digit', month: 'short', year: 'numeric' }, { missing: 'N/A' })

/** Writes what a number of seats costs. Without a price for one seat there is none for several. */
export const costOf = (seats: number, { seat_cost }: InvestmentPlan) => money.whole(seats * toNumber(seat_cost, NaN))

export const seatsText = (count: number) => `${count} ${count === 1 ? 'seat' : 'seats'}`

export const SEAT_TONES: Partial<Record<string, Tone>> = { active: 'profit', pending: 'warn' }
