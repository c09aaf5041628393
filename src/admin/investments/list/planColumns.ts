import { money, toNumber } from '@/shared/formats/formatters'
import { wholeTone } from '@/shared/formats/tones'
import type { InvestmentPlanStats, StaffInvestmentPlan } from '@/types/investment'
import type { Column } from '@/ui/columns'

/** `stats` gives the figures that the service sends beside the plans, by plan id. */
export const planColumns = (stats: () => Record<string, InvestmentPlanStats>): Column<StaffInvestmentPlan>[] => {
  const statsOf = ({ id }: StaffInvestmentPlan) => stats()[id] ?? {}
  return [
    { name: 'id', label: 'ID', num: true, align: 'left', sortable: true, phone: false },
    { name: 'name', label: 'Name', sortable: true, isTitle: true },
    { name: 'status', label: 'Status', sortable: true, decides: true },
    {
      name: 'seats',
      label: 'Seats',
      num: true,
      value: ({ filled_seats, total_seats }) => `${filled_seats ?? 0}/${total_seats ?? 0}`,
    },
    {
      name: 'bots',
      label: 'Bots',
      num: true,
      value: (plan) => `${statsOf(plan).deployed_bots ?? 0}/${statsOf(plan).total_bots ?? 1}`,
    },
    { name: 'total_budget', label: 'Budget', num: true, format: money.whole },
    { name: 'seat_cost', label: 'Seat Cost', num: true, decides: true, format: money.whole },
    {
      name: 'pnl',
      label: 'P&L',
      num: true,
      decides: true,
      value: (plan) => toNumber(statsOf(plan).total_pnl),
      format: money.wholeAfter,
      tone: wholeTone,
    },
  ]
}
