import type { Numeric } from './api'
import type { Bot } from './bot'

export type InvestmentPlanStatus = 'draft' | 'open' | 'deployed' | 'closed' | 'cancelled'
export type InvestmentSeatMode = 'budget_derived' | 'explicit'

/** The settings from which a plan's bots are made. They have the same names as the settings of a bot. */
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

/** An investment plan: bots trade with a shared budget, which is sold in seats of one price. Money in rupees. */
export interface InvestmentPlan {
  id: number
  name: string
  description?: string | null
  status: InvestmentPlanStatus
  /** Whether trading is only simulated. Nobody pays for seats in such a plan. */
  is_paper: boolean
  total_budget: Numeric
  seat_cost: Numeric
  total_seats: number
  filled_seats?: number | null
  /** Seats that are reserved by purchases still to be paid. */
  pending_seats_count?: number
  /** Without a value, one bot may trade for all seats. */
  max_seats_per_bot?: number | null
  plan_bots?: InvestmentPlanBot[]
  bot_config?: InvestmentBotConfig | null
}

/** An investment plan as staff see it. Only a single plan comes with its seats, bots and payouts, not the list. */
export interface StaffInvestmentPlan extends InvestmentPlan {
  available_seats?: number
  /** Without a value, the number of seats is derived from the budget. */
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

/** A user's share of the result of a plan in one week. */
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
  /** What is left of the user's share after the commission. */
  net_user_share: Numeric
  /** "pending", or "withdrawn" once the user has taken the money. */
  status: string
  withdrawn_at?: string | null
}

export interface InvestmentTotals {
  total_seats: number
  net_pnl: number
  pending_payouts: number
}

/** A user's figures in one plan. */
export interface MyPlanStats {
  total_pnl: number
  pending_payouts: number
}

type ById<Value = Numeric> = Record<string, Value>

/** All investments of a user. Figures of plans and bots are listed by the id of the plan or the bot. */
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
  /** The user's share of each bot's result. */
  bot_user_pnls?: ById
}

export interface PlanDetailAnswer {
  plan?: InvestmentPlan | null
  user_seat?: InvestmentSeat | null
}

export interface SeatPurchaseAnswer {
  /** Whether the seats are granted already, since a simulated plan costs nothing. */
  is_paper?: boolean
  /** The page on which the seats are paid for. */
  checkout_url?: string | null
}

/** Figures of all investment plans together, for staff. */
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

/** Figures of one plan, which the staff's answers send beside it. */
export interface InvestmentPlanStats {
  deployed_bots?: number
  total_bots?: number
  total_pnl?: Numeric
  bot_ids?: number[]
}

export interface InvestmentPlanDetailStats extends InvestmentPlanStats {
  /** The number of pending payouts. In other answers the same name holds their sum in rupees. */
  pending_payouts?: number
  next_payout_date?: string | null
}

/** An account through which investment plans trade. */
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
  /** Both dates are written year-month-day. */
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

/** A new plan as staff enter it. An emptied number is sent as an empty text. */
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
