import type { Numeric } from './api'

/** An amount that was taken from or added to the wallet, written without a sign. */
export interface WalletMovement {
  id: number | string
  created_at: string
  amount: number
}

/** A payout of an investment plan that the user has withdrawn. */
interface WithdrawnPayout {
  id: number | string
  plan_name: string
  withdrawn_at: string
  /** Below zero if the user has lost money. */
  net_user_share: number
}

/** An amount for each trade, depending on whether it ended in profit or loss. */
export interface PerTrade {
  profit: number
  loss: number
}

/** The balances of a user's wallet and the movements in it, in rupees. The service works out all figures. */
export interface WalletBalances {
  /** `usage` is the brokerage that was taken since the account was opened. */
  main_wallet: { balance: number; usage: number }
  reward_balance: number
  reward_stats: { lifetime_earned: number }
  referral_program: { referred_users_count: number; has_referrer: boolean; referrer_display: string }
  plan: { name: string }
  /** The plan's pool for brokerage, or null if it has none. */
  usage_allowance: number | null
  usage_remaining: number | null
  wallet_rules: { tier: string; fees: PerTrade; rewards_to_referrer: PerTrade }
  balance_deductions: WalletMovement[]
  reward_list: WalletMovement[]
  investment_payouts: { total_withdrawn: number; recent: WithdrawnPayout[] }
  /** Only the last 30 days. `date` is written year-month-day. */
  daily_trade_fees: { date: string; total: number }[]
}

type Partly<T> = T extends readonly unknown[] ? T : T extends object ? { [Key in keyof T]?: Partly<T[Key]> | null } : T

/** `WalletBalances` as the service sends them: anything may be missing. */
export type WalletAnswer = Partly<Omit<WalletBalances, 'usage_allowance'>> & { usage_allowance?: Numeric | null }

/** The invoice for a purchase of a plan. Anything but the id may be missing. */
export interface PlanInvoice {
  id: number | string
  number?: string | null
  plan_name?: string | null
  term_label?: string | null
  /** "paid", "pending" or another word. */
  status?: string | null
  issued_at?: string | null
  paid_at?: string | null
  is_lifetime?: boolean | null
  period_start?: string | null
  period_end?: string | null
  payment_reference?: string | null
  total?: Numeric | null
  payment_method?: string | null
}
