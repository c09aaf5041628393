import { money, toNumber } from '@/shared/formats/formatters'
import type { InvestmentBotConfig, InvestmentPlan } from '@/types/investment'

export function overviewRows(plan: InvestmentPlan, available: number) {
  const bots = plan.plan_bots?.length ?? 0
  const rows: { label: string; value?: string | number | null; marked?: boolean }[] = [
    { label: 'Plan Name', value: plan.name },
    { label: 'Total Budget', value: money.whole(plan.total_budget) },
    { label: 'Seat Cost', value: money.whole(plan.seat_cost) },
    { label: 'Total Seats', value: plan.total_seats },
    { label: 'Filled Seats', value: plan.filled_seats },
    { label: 'Available', value: available, marked: true },
    { label: 'Max Seats / Bot', value: plan.max_seats_per_bot ?? plan.total_seats },
  ]
  if (bots) rows.push({ label: 'Deployed Bots', value: bots })
  return rows
}

export const configRows = ({ name, maxBudgetPerScript, allowedLot }: InvestmentBotConfig) => [
  { label: 'Bot Name', value: name || 'N/A' },
  { label: 'Max Budget Per Script', value: money.whole(toNumber(maxBudgetPerScript)) },
  { label: 'Allowed Lot', value: allowedLot ?? 'N/A' },
]
