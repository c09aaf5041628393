import { recordsOf } from '@/shared/answers/rows'
import { percentOf, toNumber } from '@/shared/formats/formatters'
import type { InvestmentSeat, StaffInvestmentPlan } from '@/types/investment'

/** Colours for the seat holders, used in turn. */
const PALETTE = ['#58a6ff', '#3fb950', '#d29922', '#f85149', '#bc8cff', '#f0883e', '#79c0ff', '#56d364']

/** The percentage of a plan's seats, as a whole number. */
export const shareOf = (seats: number, { total_seats }: StaffInvestmentPlan) =>
  Math.round(percentOf(seats, total_seats))

export const holderName = ({ user, user_id }: Pick<InvestmentSeat, 'user' | 'user_id'>) =>
  user?.name || `User #${user_id ?? '—'}`

/** How a plan's seats are shared among their holders, with the unsold seats last. Refunded seats belong to nobody. */
export function seatShares(plan: StaffInvestmentPlan) {
  const { total_seats, filled_seats } = plan
  if (total_seats <= 0) return []
  const holders = recordsOf(plan.seats)
    .filter(({ status }) => status !== 'refunded')
    .map((seat, place) => ({
      key: String(seat.id),
      name: holderName(seat),
      seats: toNumber(seat.seat_count),
      percent: shareOf(seat.seat_count, plan),
      colour: PALETTE[place % PALETTE.length],
    }))
  const unsold = total_seats - (filled_seats ?? 0)
  const percent = shareOf(unsold, plan)
  return percent > 0
    ? [...holders, { key: 'unsold', name: 'Available', seats: unsold, percent, colour: undefined }]
    : holders
}
