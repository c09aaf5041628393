import { formatMoney, formatNumber, formatPercent, money, toNumber } from '@/shared/formats/formatters'
import { toneOf, wholeTone, type Tone } from '@/shared/formats/tones'
import type { TimeLike } from '@/shared/formats/times'
import { formatTime } from '@/shared/formats/times'
import type { InvestmentPlan } from '@/types/investment'

export const RISK =
  'Trading involves risk. Past performance does not guarantee future results. Only invest what you can afford to lose.'

/** ₹1,250 for a loss of that size too: its colour tells it. */
export const size = (amount: unknown) => formatMoney(toNumber(amount), { decimals: 0, sign: 'never' })

/** +₹1,250; a loss is written without a sign, its colour tells it. */
export const gain = (amount: unknown) => (wholeTone(amount) === 'loss' ? '' : '+') + size(amount)

/** The colour of a payout that is yet to come. Losses are shared out too: theirs must not look like money to get. */
export const payoutTone = (amount: unknown): Tone | undefined => (wholeTone(amount) === 'loss' ? 'loss' : undefined)

/** The colour beside an amount with paise: one that is written as none has none. */
export const exactTone = (amount: unknown): Tone => toneOf(formatNumber(amount))

/** What came of an investment; nothing of none. */
export const rateOf = (pnl: number, invested: number) =>
  invested ? formatPercent((pnl / invested) * 100, { decimals: 1 }) : '0%'

/** 05 Mar 2026 */
export const dayOf = (time: TimeLike) =>
  formatTime(time, { day: '2-digit', month: 'short', year: 'numeric' }, { missing: 'N/A' })

/** What so many seats cost. Without a price for one there is none for several. */
export const costOf = (seats: number, { seat_cost }: InvestmentPlan) => money.whole(seats * toNumber(seat_cost, NaN))

export const seatsText = (count: number) => `${count} seat${count > 1 ? 's' : ''}`

export const SEAT_TONES: Partial<Record<string, Tone>> = { active: 'profit', pending: 'warn' }
