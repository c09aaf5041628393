import type { Numeric } from './api'

/** The revenue from plans during the last 30 days. */
export interface RevenueStats {
  gross_revenue_30d: number
  net_revenue_30d: number
  sales_30d: number
  customers_30d: number
  total_subscribers: number
  /** "wallet" or "provider", depending on where the revenue is counted. */
  revenue_source: string
  revenue_currency: string
  /** One entry for each day. */
  revenue_last_30_days: { date: string; gross?: number | null }[]
}

/** The figures for the screen on which staff manage plans. */
export interface PlanStats extends RevenueStats {
  total_plans: number
  active_plans: number
  inactive_plans: number
  pending_plan_requests: number
}

/** A purchase of a plan. */
export interface PlanPurchase {
  id: number
  user_name?: string
  user_email?: string
  plan_name?: string
  plan_cost?: number | null
  date?: string | null
}

/** A plan as the revenue dashboard lists it. */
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

/** The figures of the revenue dashboard. */
export interface RevenueDashboardStats extends RevenueStats {
  /** Plans with the most subscribers first. */
  top_plans: TopPlan[]
  /** Users who have joined during the last 30 days. */
  recent_users: RecentUser[]
}

/** The number of plans bought on each day, and the revenue from them. */
export interface PlanPurchaseSeries {
  /** Year-month-day. */
  labels: string[]
  counts: Numeric[]
  revenues: Numeric[]
  total_purchases: Numeric
  total_revenue: Numeric
}
