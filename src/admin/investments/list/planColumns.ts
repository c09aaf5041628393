import { money, toNumber } from '@/shared/formats/formatters'
import { wholeTone } from '@/shared/formats/tones'
import type { InvestmentPlanStats, StaffInvestmentPlan } from '@/types/investment'
import type { Column } from '@/ui/columns'

/** `figures` holds what is told beside the plans, by their ids. */
export const planColumns = (figures: () => Record<string, InvestmentPlanStats>): Column<StaffInvestmentPlan>[] => {
  const of = ({ id }: StaffInvestmentPlan) => figures()[id] ?? {}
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
      value: (plan) => `${of(plan).deployed_bots ?? 0}/${of(plan).total_bots ?? 1}`,
    },
    { name: 'total_budget', label: 'Budget', num: true, format: money.whole },
    { name: 'seat_cost', label: 'Seat Cost', num: true, decides: true, format: money.whole },
    {
      name: 'pnl',
      label: 'P&L',
      num: true,
      decides: true,
      value: (plan) => toNumber(of(plan).total_pnl),
      format: money.wholeAfter,
      tone: wholeTone,
    },
  ]
}
