import type { Numeric } from './api'
import type { Bot } from './bot'

export type InvestmentPlanStatus = 'draft' | 'open' | 'deployed' | 'closed' | 'cancelled'
export type InvestmentSeatMode = 'budget_derived' | 'explicit'

/** What the bots of a plan are made from. The settings are named as a bot's own are. */
export interface InvestmentBotConfig {
  name?: string
  /** Market keys joined by commas. */
  enableMarkets?: string
  maxBudgetPerScript?: Numeric | null
  allowedLot?: Numeric | null
  riskLevel?: string | null
  [setting: string]: unknown
}

export interface InvestmentPlanBot {
  id: number
  bot_id: number
  /** The batch of seats that the bot trades for, counted from 0. */
  bot_batch_index: number
  bot?: Bot | null
}

/** A pool that bots trade with, sold in seats of one price. Money in rupees. */
export interface InvestmentPlan {
  id: number
  name: string
  description?: string | null
  status: InvestmentPlanStatus
  /** Simulated: nobody pays. */
  is_paper: boolean
  total_budget: Numeric
  seat_cost: Numeric
  total_seats: number
  filled_seats?: number | null
  /** Held by purchases that are yet to be paid. */
  pending_seats_count?: number
  /** None: as many as the plan has. */
  max_seats_per_bot?: number | null
  plan_bots?: InvestmentPlanBot[]
  bot_config?: InvestmentBotConfig | null
}

/** A plan as staff get it. Its holders, bots and payouts come with the single plan. */
export interface StaffInvestmentPlan extends InvestmentPlan {
  available_seats?: number
  /** None counts as derived from the budget. */
  seat_count_mode?: InvestmentSeatMode | null
  created_at?: string | null
  auto_cancel_at?: string | null
  deployed_at?: string | null
  last_payout_at?: string | null
  admin_account?: InvestmentAdminAccount | null
  creator?: { id: number; name: string } | null
  seats?: InvestmentSeat[]
  payouts?: InvestmentPayout[]
}

/** The seats that one user holds in one plan. */
export interface InvestmentSeat {
  id: number
  user_id: number
  user?: { name: string } | null
  investment_plan_id: number
  investment_plan?: InvestmentPlan | null
  seat_count: number
  amount_paid: Numeric
  /** "pending" until the plan is deployed, "active", or "refunded". */
  status: string
  is_paper: boolean
  activated_at?: string | null
  created_at: string
}

/** A user's share of what a plan made in one week. */
export interface InvestmentPayout {
  id: number
  user_id: number
  user?: { name: string } | null
  investment_plan_id: number
  investment_plan?: { name: string } | null
  week_start: string
  week_end: string
  user_seat_count: number
  total_plan_pnl: Numeric
  user_share: Numeric
  admin_commission: Numeric
  /** After the commission. */
  net_user_share: Numeric
  /** "pending" until it is "withdrawn". */
  status: string
  withdrawn_at?: string | null
}

export interface InvestmentTotals {
  total_seats: number
  net_pnl: number
  pending_payouts: number
}

/** A user's part in one plan. */
export interface MyPlanStats {
  total_pnl: number
  pending_payouts: number
}

type ById<Value = Numeric> = Record<string, Value>

/** Everything that a user has invested, with figures by the id of the plan or the bot. */
export interface InvestmentSummary {
  seats?: InvestmentSeat[]
  stats?: InvestmentTotals
  plan_stats?: ById<MyPlanStats>
  bot_pnls?: ById
  bot_investments?: ById
  bot_trade_counts?: ById
  bot_profit_trades?: ById
  bot_loss_trades?: ById
  bot_open_trades?: ById
  /** The user's share of them. */
  bot_user_pnls?: ById
}

export interface PlanDetailAnswer {
  plan?: InvestmentPlan | null
  user_seat?: InvestmentSeat | null
}

export interface SeatPurchaseAnswer {
  /** The seats were granted at once. */
  is_paper?: boolean
  /** Where the seats are paid for. */
  checkout_url?: string | null
}

/** The whole investment area, as staff see it. */
export interface InvestmentStats {
  total_plans: number
  draft_plans: number
  open_plans: number
  deployed_plans: number
  closed_plans: number
  cancelled_plans: number
  total_active_seats: number
  total_users_invested: number
  total_invested: number
  total_pnl: number
  pending_payouts: number
  paid_payouts: number
  total_commission: number
}

/** What staff see of each plan beside it. */
export interface InvestmentPlanStats {
  deployed_bots?: number
  total_bots?: number
  total_pnl?: Numeric
  bot_ids?: number[]
}

export interface InvestmentPlanDetailStats extends InvestmentPlanStats {
  /** How many there are; elsewhere it is what they come to. */
  pending_payouts?: number
  next_payout_date?: string | null
}

/** Carries the trading of plans. */
export interface InvestmentAdminAccount {
  id: number
  label: string
  demate_name?: string
  demate_accounts_model_id: number
  is_active: boolean
  created_at: string
}

export interface AdminPlanFilters {
  status?: string
  is_paper?: boolean
  investment_admin_account_id?: number
  search?: string
  /** Both written year-month-day. */
  date_from?: string
  date_to?: string
}

export interface AdminPlansAnswer {
  plans?: StaffInvestmentPlan[]
  stats?: ById<InvestmentPlanStats>
}

export interface AdminPlanDetailAnswer {
  plan?: StaffInvestmentPlan | null
  stats?: InvestmentPlanDetailStats | null
}

/** What staff set of a plan. An emptied number field travels as an empty text. */
export interface NewInvestmentPlan {
  name: string
  description: string
  is_paper: boolean
  seat_count: Numeric
  seat_cost: number
  investment_admin_account_id: number | null
  bot_config: InvestmentBotConfig
}

export interface InvestmentPlanChange {
  name: string
  description: string
  seat_cost: Numeric | null
  max_seats_per_bot: Numeric | null
  is_paper?: boolean
  seat_count?: Numeric | null
  total_budget?: Numeric | null
  seat_count_mode?: InvestmentSeatMode
  investment_admin_account_id?: number | null
}

export interface NewInvestmentAccount {
  label: string
  demate_name: string
}
