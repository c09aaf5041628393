import { toNumber } from '@/shared/formats/formatters'
import type { InvestmentPlan, InvestmentSeat } from '@/types/investment'

/** The most seats that one purchase may buy. */
const MOST_AT_ONCE = 30

export interface SeatCounts {
  total: number
  filled: number
  /** The user's own seats, which are among the filled ones. Refunded seats don't count: they are for sale again. */
  own: number
  /** Seats that are neither sold nor held by somebody who is paying. */
  available: number
  /** How many seats one purchase may buy now. */
  most: number
}

export function countSeats(plan: InvestmentPlan | null, seat: InvestmentSeat | null): SeatCounts {
  const total = toNumber(plan?.total_seats)
  const filled = toNumber(plan?.filled_seats)
  const available = Math.max(0, total - filled - toNumber(plan?.pending_seats_count))
  const own = seat?.status === 'refunded' ? 0 : toNumber(seat?.seat_count)
  return { total, filled, own, available, most: Math.min(available, MOST_AT_ONCE) }
}

const KINDS = {
  filled: { name: 'Filled', icon: 'person' },
  own: { name: 'Your seat', icon: 'verified' },
  available: { name: 'Available', icon: 'add' },
}

/** Tells what a seat of the map is. The user's own seats are drawn as the last of the filled ones. */
export function seatAt(number: number, { filled, own }: Pick<SeatCounts, 'filled' | 'own'>) {
  const kind = number > filled ? 'available' : number > filled - own ? 'own' : 'filled'
  return { number, kind, ...KINDS[kind] } as const
}
