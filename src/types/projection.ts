import type { Numeric } from './api'

/** What a projection of the business starts from. Amounts are in rupees. */
export type ProjectionParams = Partial<
  Record<
    /** How many bots there are at the start. The service may choose it from the capital instead. */
    | 'botCount'
    /** What one bot makes in a month. */
    | 'botAverageProfit'
    /** The capital that one bot needs. */
    | 'botInvestment'
    | 'months'
    | 'serverCosting'
    | 'salaryCosting'
    | 'partners'
    | 'serverCostPer100Bots',
    Numeric
  >
>

export interface ProjectionMonth {
  /** From 1. */
  month: number
  bots: number
  bots_added: number
  monthly_profit: number
  salary_cost: number
  server_cost: number
  total_cost: number
  balance_after_costs: number
  sacrificed_fund: number
  /** Taken from the capital pool, and what is left of it then. */
  pool_draw: number
  pool_remaining: number
  cumulative_profit: number
}

export interface ProjectionResult {
  /** What the service has reckoned with. */
  inputs: { monthsToProject: number; startBotCount: number; botAverageProfit: number }
  summary: {
    totalUpfrontCapital: number
    cumulativeProfit: number
    /** In percent; null: there is none. */
    roi: number | null
    endingBotCount: number
    totalCapitalDeployed: number
    selfSustaining: boolean
  }
  months: ProjectionMonth[]
  /** Draws on the capital pool. */
  fundingMonths: { month: number; amount: number; purpose: string }[]
}
