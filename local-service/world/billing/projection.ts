import type { ProjectionMonth, ProjectionParams, ProjectionResult } from '@/types/projection'
import { sumOf } from '../figures'

export type ProjectionTerms = Record<keyof ProjectionParams, number>

/** How many bots the partners' capital buys each month until the bots pay for themselves. */
const BOUGHT = 1
/** The share of a month's surplus that buys new bots. */
const REINVESTED = 0.5

const purposeOf = (bots: number, missing: number) =>
  [bots && `${bots} new bot${bots === 1 ? '' : 's'}`, missing && 'running costs'].filter(Boolean).join(' and ')

/**
 * A projection of the fleet. It grows out of the partners' capital until its profit covers the costs, and then out of
 * its own profit.
 */
export function projectionOf(terms: ProjectionTerms): ProjectionResult {
  const { botCount, botAverageProfit, botInvestment, serverCosting, salaryCosting, serverCostPer100Bots } = terms
  // The number of bots whose profit covers the costs.
  const enough = botAverageProfit ? Math.ceil((serverCosting + salaryCosting) / botAverageProfit) + 1 : 0
  const months: ProjectionMonth[] = []
  const fundingMonths: ProjectionResult['fundingMonths'] = []
  let bots = botCount
  let saved = 0
  let cumulative = 0

  for (let month = 1; month <= terms.months; month++) {
    const bought = Math.max(0, Math.min(BOUGHT, enough - bots))
    const grown = bought || !botInvestment ? 0 : Math.floor(saved / botInvestment)
    saved -= grown * botInvestment
    bots += bought + grown

    const monthly_profit = bots * botAverageProfit
    const server_cost = serverCosting + Math.floor(bots / 100) * serverCostPer100Bots
    const total_cost = server_cost + salaryCosting
    const net = monthly_profit - total_cost
    const missing = Math.max(0, -net)
    const pool_draw = bought * botInvestment + missing
    saved += Math.max(0, net) * REINVESTED
    cumulative += net
    if (pool_draw) fundingMonths.push({ month, amount: pool_draw, purpose: purposeOf(bought, missing) })
    months.push({
      month,
      bots,
      bots_added: bought + grown,
      monthly_profit,
      salary_cost: salaryCosting,
      server_cost,
      total_cost,
      balance_after_costs: net,
      sacrificed_fund: grown * botInvestment,
      pool_draw,
      pool_remaining: 0,
      cumulative_profit: cumulative,
    })
  }

  const pool = sumOf(fundingMonths.map(({ amount }) => amount))
  let left = pool
  for (const month of months) {
    left -= month.pool_draw
    month.pool_remaining = left
  }
  const upfront = pool + botCount * botInvestment
  return {
    inputs: { monthsToProject: terms.months, startBotCount: botCount, botAverageProfit },
    summary: {
      totalUpfrontCapital: upfront,
      cumulativeProfit: cumulative,
      roi: upfront ? Math.round((cumulative / upfront) * 1000) / 10 : null,
      endingBotCount: bots,
      totalCapitalDeployed: upfront + sumOf(months.map(({ sacrificed_fund }) => sacrificed_fund)),
      selfSustaining: (months.at(-1)?.balance_after_costs ?? 0) > 0,
    },
    months,
    fundingMonths,
  }
}
