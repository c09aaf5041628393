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

interface PlanTerms {
  cost?: number | null
  validityInDays?: number | null
  maxBotLimit?: number | null
  isLiveAllowed?: boolean
}

/** The answer of `getPlan`. What the top level leaves out stands in `plan`. */
export interface PlanAnswer extends PlanTerms {
  planId?: number | null
  planName?: string | null
  isLiveTradingCoolingOff?: boolean
  liveTradingAvailableAt?: string | null
  limit?: PlanLimits | null
  plan?: (PlanTerms & { id?: number; name?: string }) | null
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
