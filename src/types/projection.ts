import type { Numeric } from './api'

/** The assumptions of a revenue projection. Amounts in rupees. */
export type ProjectionParams = Partial<
  Record<
    /** The number of bots at the start. The service may choose another one to suit the capital. */
    | 'botCount'
    /** The profit of one bot in a month. */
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
  /** Counted from 1. */
  month: number
  bots: number
  bots_added: number
  monthly_profit: number
  salary_cost: number
  server_cost: number
  total_cost: number
  balance_after_costs: number
  sacrificed_fund: number
  /** The amount taken from the capital pool in this month, and the rest of the pool after that. */
  pool_draw: number
  pool_remaining: number
  cumulative_profit: number
}

export interface ProjectionResult {
  /** The assumptions that the service has used. */
  inputs: { monthsToProject: number; startBotCount: number; botAverageProfit: number }
  summary: {
    totalUpfrontCapital: number
    cumulativeProfit: number
    /** The return on the capital in percent, or null if there is none. */
    roi: number | null
    endingBotCount: number
    totalCapitalDeployed: number
    selfSustaining: boolean
  }
  months: ProjectionMonth[]
  /** The months in which money is taken from the capital pool. */
  fundingMonths: { month: number; amount: number; purpose: string }[]
}
