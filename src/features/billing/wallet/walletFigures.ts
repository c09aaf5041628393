import { money } from '@/shared/formats/formatters'
import { formatTime } from '@/shared/formats/times'
import { signTone, toneOf, type Tone } from '@/shared/formats/tones'
import type { WalletBalances, WalletMovement } from '@/types/wallet'

/** As in "05 Mar, 09:05 pm". */
const WHEN = { day: '2-digit', month: 'short', hour: '2-digit', minute: '2-digit', hour12: true } as const

export function figuresOf(wallet: WalletBalances) {
  const { main_wallet, reward_balance, reward_stats, referral_program, investment_payouts } = wallet
  const figure = (label: string, amount: number, caption: string, tone?: Tone) => ({
    label,
    value: money.wallet(amount),
    caption,
    tone,
  })
  const signedUp = `${referral_program.referred_users_count} signed up with your code`
  const payouts = investment_payouts.total_withdrawn
  return [
    figure('Main balance', main_wallet.balance, 'Available for fees & plan charges'),
    figure('Brokerage used (lifetime)', main_wallet.usage, 'Matched to your plan fee tier', 'neutral'),
    figure('Reward wallet', reward_balance, 'Transfer to main from Plans page', 'profit'),
    figure('Referral rewards (lifetime)', reward_stats.lifetime_earned, signedUp, 'profit'),
    figure('Investment P&L', payouts, 'From investment plan payouts', payouts ? toneOf(payouts) : undefined),
  ]
}

interface ShownMovement {
  id: number | string
  name?: string
  when: string
  amount: string
  tone: Tone
}

interface MovementList {
  title: string
  emptyText: string
  rows: ShownMovement[]
}

export const shownMovements = (
  rows: WalletMovement[],
  sign: string,
  tone: Tone,
  form: Intl.DateTimeFormatOptions = WHEN,
): ShownMovement[] =>
  rows.map(({ id, created_at, amount }) => ({
    id,
    when: formatTime(created_at, form),
    amount: sign + money.wallet(amount),
    tone,
  }))

export const movementsOf = (wallet: WalletBalances): MovementList[] => [
  {
    title: 'Recent deductions',
    emptyText: 'No deductions yet',
    rows: shownMovements(wallet.balance_deductions, '−', 'loss'),
  },
  {
    title: 'Recent reward credits',
    emptyText: 'No reward credits yet',
    rows: shownMovements(wallet.reward_list, '+', 'profit'),
  },
  {
    title: 'Investment payouts',
    emptyText: 'No payouts yet',
    rows: wallet.investment_payouts.recent.map(({ id, plan_name, withdrawn_at, net_user_share }) => ({
      id,
      name: plan_name,
      when: formatTime(withdrawn_at, WHEN),
      amount: (net_user_share < 0 ? '' : '+') + money.wallet(net_user_share),
      tone: signTone(net_user_share),
    })),
  },
]

/** Rounds rupees to whole paise. 1.005 is stored as slightly less, and still becomes 1.01. */
export const toPaise = (amount: number) => Math.round((amount + Number.EPSILON) * 100) / 100
