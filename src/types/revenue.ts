import type { Numeric } from './api'

/** What plans have brought in during the last 30 days. */
export interface RevenueStats {
  gross_revenue_30d: number
  net_revenue_30d: number
  sales_30d: number
  customers_30d: number
  total_subscribers: number
  /** Where revenue is counted: "wallet" or "provider". */
  revenue_source: string
  revenue_currency: string
  /** One entry for each day. */
  revenue_last_30_days: { date: string; gross?: number | null }[]
}

/** What the plans' own screen is told besides. */
export interface PlanStats extends RevenueStats {
  total_plans: number
  active_plans: number
  inactive_plans: number
  pending_plan_requests: number
}

/** A plan that somebody has bought. */
export interface PlanPurchase {
  id: number
  user_name?: string
  user_email?: string
  plan_name?: string
  plan_cost?: number | null
  date?: string | null
}

/** A plan as the staff's overview lists it. */
export interface TopPlan {
  id: number
  name: string
  subscribers_count: number
  cost: number
  isLiveAllowed: boolean
}

export interface RecentUser {
  id: number
  name: string
  email: string
  plan_name: string
  plan_cost: number
  created_at: string | null
}

/** How the business with plans goes. */
export interface RevenueDashboardStats extends RevenueStats {
  /** Those with the most subscribers first. */
  top_plans: TopPlan[]
  /** Who has joined in the last 30 days. */
  recent_users: RecentUser[]
}

/** How many plans were bought on each day, and what they brought in. */
export interface PlanPurchaseSeries {
  /** Year-month-day. */
  labels: string[]
  counts: Numeric[]
  revenues: Numeric[]
  total_purchases: Numeric
  total_revenue: Numeric
}
