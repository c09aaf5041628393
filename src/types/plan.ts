import type { Numeric } from './api'

/** The largest value that a plan permits for each bot setting. Without a value there is no maximum. */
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

/** A subscription plan as staff have set it up. */
export interface SubscriptionPlan {
  id: number
  name: string
  /** The price of one period in rupees. A plan for 0 is free. */
  cost: Numeric
  validityInDays?: number | null
  maxBotLimit?: number | null
  /** With `false`, the plan permits paper trading only. */
  isLiveAllowed?: boolean
  /** With `false`, nobody can buy the plan any more. */
  status?: boolean | null
  limit?: PlanLimits | null
  subscribers_count?: number
  /** The date on which this plan ends after another one has replaced it at a new price. */
  scheduled_cancel_at?: string | null
  replaced_by_plan_id?: number | null
  replacement_plan?: { name?: string } | null
  /** The id of the plan's product at the payment provider. */
  provider_product_id?: string | null
}

/** The plans in an answer: either a plain list, or a list under `plans`. */
export type PlanList<Plan extends SubscriptionPlan = SubscriptionPlan> = Plan[] | { plans?: Plan[] | null }

/** A period for which a plan can be bought. */
export interface PlanTerm {
  id: number
  label: string
  /** The price of the whole period in rupees. */
  cost?: Numeric | null
  duration_value?: number | null
  duration_unit?: string
  /** Whether the plan is paid once and never expires. */
  is_lifetime?: boolean
  /** How much less the period costs than as many single months. */
  savings_percent?: number | null
  monthly_equivalent?: Numeric | null
}

interface PlanScope {
  cost?: number | null
  validityInDays?: number | null
  maxBotLimit?: number | null
  isLiveAllowed?: boolean
}

/** The answer of `getPlan`. Values that are missing here are in `plan`. */
export interface PlanAnswer extends PlanScope {
  planId?: number | null
  planName?: string | null
  isLiveTradingCoolingOff?: boolean
  liveTradingAvailableAt?: string | null
  limit?: PlanLimits | null
  plan?: (PlanScope & { id?: number; name?: string }) | null
}

/** What the user's present plan permits. */
export interface PlanState {
  /** Null while it isn't known. */
  isLiveAllowed: boolean | null
  isLiveTradingCoolingOff: boolean
  liveTradingAvailableAt: string | null
  planId: number | null
  planName: string | null
  cost: number | null
  validityInDays: number | null
  /** Null without a limit, and also while it isn't known: see `areLimitsKnown`. */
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
