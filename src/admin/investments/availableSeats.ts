import type { StaffInvestmentPlan } from '@/types/investment'

/** How many seats nobody has bought yet. */
export const availableSeats = ({ available_seats, total_seats, filled_seats }: StaffInvestmentPlan) =>
  available_seats ?? (total_seats && total_seats - (filled_seats ?? 0))
