import type { Numeric } from './api'

/** A debit or a credit. `amount` is its size. */
export interface WalletMovement {
  id: number | string
  created_at: string
  amount: number
}

export interface InvestmentPayout {
  id: number | string
  plan_name: string
  withdrawn_at: string
  /** Below zero where the user has lost. */
  net_user_share: number
}

/** What a trade costs, by how it ended. */
export interface PerTrade {
  profit: number
  loss: number
}

/** What a user has in the wallet and what becomes of it, in rupees. The service works all of it out. */
export interface WalletBalances {
  /** `usage`: brokerage debited since the account began. */
  main_wallet: { balance: number; usage: number }
  reward_balance: number
  reward_stats: { lifetime_earned: number }
  referral_program: { referred_users_count: number; has_referrer: boolean; referrer_display: string }
  plan: { name: string }
  /** The plan's brokerage pool; null: it has none. */
  usage_allowance: number | null
  usage_remaining: number | null
  wallet_rules: { tier: string; fees: PerTrade; rewards_to_referrer: PerTrade }
  balance_deductions: WalletMovement[]
  reward_list: WalletMovement[]
  investment_payouts: { total_withdrawn: number; recent: InvestmentPayout[] }
  /** Of the last 30 days; `date` is written year-month-day. */
  daily_trade_fees: { date: string; total: number }[]
}

type Partly<T> = T extends readonly unknown[] ? T : T extends object ? { [Key in keyof T]?: Partly<T[Key]> | null } : T

/** The same as it travels, where anything may be left out. */
export type WalletAnswer = Partly<Omit<WalletBalances, 'usage_allowance'>> & { usage_allowance?: Numeric | null }

/** A receipt: one for each purchase of a plan. Anything may be missing. */
export interface PlanInvoice {
  id: number | string
  number?: string | null
  plan_name?: string | null
  term_label?: string | null
  /** "paid", "pending", or another text. */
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
