import type { Numeric } from './api'

/** The largest value that a plan permits for a bot setting; a missing key or null means no maximum. */
export type PlanLimits = Partial<
  Record<
    | 'allowedLot'
    | 'maxOrderExecute'
    | 'maxBudgetForBotAction'
    | 'maxBudgetPerScript'
    | 'minProfitPercentage'
    | 'maxHedge'
    | 'maxSlipPercentage'
    | 'safeModeTargetProfit'
    | 'safeModeTargetLoss'
    | 'allowedOpenPosition'
    | 'maxHoldingTime'
    | 'upperRangeLimit'
    | 'lowerRangeLimit',
    Numeric | null
  >
>

/** What a user buys, as staff set it up. */
export interface SubscriptionPlan {
  id: number
  name: string
  /** Of one period, in rupees. At 0 the plan is free. */
  cost: Numeric
  validityInDays?: number | null
  maxBotLimit?: number | null
  /** `false`: paper trading only. */
  isLiveAllowed?: boolean
  /** `false`: nobody can take it any more. */
  status?: boolean | null
  limit?: PlanLimits | null
  subscribers_count?: number
  /** When a plan ends that another one has replaced at a new price. */
  scheduled_cancel_at?: string | null
  replaced_by_plan_id?: number | null
  replacement_plan?: { name?: string } | null
  /** The plan's product at the payment provider. */
  provider_product_id?: string | null
}

/** Plans as an answer holds them: by themselves, or among what else it tells. */
export type PlanList<Plan extends SubscriptionPlan = SubscriptionPlan> = Plan[] | { plans?: Plan[] | null }

/** A period for which a plan can be bought. */
export interface PlanTerm {
  id: number
  label: string
  /** Of the whole period, in rupees. */
  cost?: Numeric | null
  duration_value?: number | null
  duration_unit?: string
  /** Paid once, never expires. */
  is_lifetime?: boolean
  /** Below the price of as many single months. */
  savings_percent?: number | null
  monthly_equivalent?: Numeric | null
}

interface PlanScope {
  cost?: number | null
  validityInDays?: number | null
  maxBotLimit?: number | null
  isLiveAllowed?: boolean
}

/** The answer of `getPlan`. What the top level leaves out stands in `plan`. */
export interface PlanAnswer extends PlanScope {
  planId?: number | null
  planName?: string | null
  isLiveTradingCoolingOff?: boolean
  liveTradingAvailableAt?: string | null
  limit?: PlanLimits | null
  plan?: (PlanScope & { id?: number; name?: string }) | null
}

/** What the user's plan allows. */
export interface PlanState {
  /** null: not known yet. */
  isLiveAllowed: boolean | null
  isLiveTradingCoolingOff: boolean
  liveTradingAvailableAt: string | null
  planId: number | null
  planName: string | null
  cost: number | null
  validityInDays: number | null
  /** null: no limit, or not known yet (see `areLimitsKnown`). */
  maxBotLimit: number | null
  limit: PlanLimits | null
  loaded: boolean
  loading: boolean
}

export interface BotLimitStatus {
  canAdd: boolean
  current: number
  max: number | null
  remaining: number
}
