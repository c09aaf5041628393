import { money, toNumber } from '@/shared/formats/formatters'
import { wholeTone } from '@/shared/formats/tones'
import type { InvestmentPlanDetailStats, StaffInvestmentPlan } from '@/types/investment'
import { accountName } from '../accountName'
import { availableSeats } from '../availableSeats'
import { dateOf } from '../dates'

interface OverviewRow {
  label: string
  value?: string | number | null
  /** The path that the value leads to. */
  to?: string
}

export function overviewRows(plan: StaffInvestmentPlan, stats?: InvestmentPlanDetailStats | null) {
  const { total_seats, filled_seats, admin_account: account, creator } = plan
  const rows: OverviewRow[] = [
    { label: 'Total Budget', value: money.whole(plan.total_budget) },
    { label: 'Seat Cost', value: money.whole(plan.seat_cost) },
    { label: 'Total Seats', value: total_seats },
    { label: 'Filled Seats', value: filled_seats },
    { label: 'Available Seats', value: availableSeats(plan) },
    { label: 'Type', value: plan.is_paper ? 'Paper Trading' : 'Live Trading' },
    { label: 'Max Seats / Bot', value: plan.max_seats_per_bot ?? total_seats },
    { label: 'Seat Mode', value: plan.seat_count_mode === 'explicit' ? 'Explicit Count' : 'Budget Derived' },
  ]
  if (stats) rows.push({ label: 'Bots', value: `${stats.deployed_bots ?? 0} / ${stats.total_bots ?? 1} deployed` })
  rows.push(
    { label: 'Created', value: dateOf(plan.created_at) },
    { label: 'Auto Cancel', value: dateOf(plan.auto_cancel_at) },
    { label: 'Deployed At', value: dateOf(plan.deployed_at) },
    { label: 'Last Payout', value: dateOf(plan.last_payout_at) },
  )
  if (account) rows.push({ label: 'Admin Account', value: accountName(account) })
  if (creator) rows.push({ label: 'Created By', value: creator.name, to: `/admin/users/${creator.id}` })
  return rows
}

export const statsRows = ({ total_pnl, pending_payouts, next_payout_date }: InvestmentPlanDetailStats) => [
  { label: 'Total P&L', value: money.wholeAfter(total_pnl), tone: wholeTone(total_pnl) },
  { label: 'Pending Payouts', value: toNumber(pending_payouts) },
  { label: 'Next Payout', value: dateOf(next_payout_date) },
]
