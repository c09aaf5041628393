import { formatNumber, money, toNumber } from '@/shared/formats/formatters'
import { wholeSignTone } from '@/shared/formats/tones'
import type { InvestmentStats } from '@/types/investment'

/** Writes whole rupees with their sign: ₹+1,500, ₹-2,301. */
const signedMoney = (value: unknown) => `₹${formatNumber(toNumber(value), { decimals: 0, sign: 'aboveZero' })}`

const TILES: { icon: string; label: string; key: keyof InvestmentStats; format?: (value: unknown) => string }[] = [
  { icon: 'savings', label: 'Total Plans', key: 'total_plans' },
  { icon: 'edit_note', label: 'Draft', key: 'draft_plans' },
  { icon: 'check_circle', label: 'Open', key: 'open_plans' },
  { icon: 'rocket_launch', label: 'Deployed', key: 'deployed_plans' },
  { icon: 'block', label: 'Closed', key: 'closed_plans' },
  { icon: 'cancel', label: 'Cancelled', key: 'cancelled_plans' },
  { icon: 'workspace_premium', label: 'Active Seats', key: 'total_active_seats' },
  { icon: 'people', label: 'Investors', key: 'total_users_invested' },
  { icon: 'payments', label: 'Total Invested', key: 'total_invested', format: money.wholeAfter },
  { icon: 'trending_up', label: 'Total P&L', key: 'total_pnl', format: signedMoney },
  { icon: 'hourglass_empty', label: 'Pending Payouts', key: 'pending_payouts', format: money.wholeAfter },
  { icon: 'check_circle', label: 'Paid Payouts', key: 'paid_payouts', format: money.wholeAfter },
  { icon: 'account_balance', label: 'Admin Commission', key: 'total_commission', format: money.wholeAfter },
]

/** The tiles of the statistics. A figure that the answer lacks is shown as missing. */
export const tilesOf = (stats: Partial<InvestmentStats>) =>
  TILES.map(({ key, format, ...tile }) => {
    const value = stats[key]
    return {
      ...tile,
      value: value === undefined || !format ? value : format(value),
      tone: key === 'total_pnl' && value !== undefined ? wholeSignTone(value) : undefined,
    }
  })
