import { isRecord, recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { ProjectionMonth, ProjectionResult } from '@/types/projection'

const MONTH: ProjectionMonth = {
  month: 0,
  bots: 0,
  bots_added: 0,
  monthly_profit: 0,
  salary_cost: 0,
  server_cost: 0,
  total_cost: 0,
  balance_after_costs: 0,
  sacrificed_fund: 0,
  pool_draw: 0,
  pool_remaining: 0,
  cumulative_profit: 0,
}

/** Reads a month's figures as numbers, since the years sum them up. */
function readMonth(month: unknown): ProjectionMonth {
  const given = isRecord(month) ? month : {}
  const figures = Object.keys(MONTH).map((key) => [key, toNumber(given[key], NaN)] as const)
  if (figures.some(([, figure]) => Number.isNaN(figure))) throw incomplete()
  return { ...MONTH, ...Object.fromEntries(figures) }
}

const incomplete = () => new Error('The projection that the service sent is incomplete')

/** Reads a projection. An incomplete one is refused, since its sums would be wrong. */
export function readProjection(answer: Partial<ProjectionResult> | undefined): ProjectionResult {
  const { inputs, summary, months, fundingMonths } = answer ?? {}
  if (!isRecord(inputs) || !isRecord(summary) || !Array.isArray(fundingMonths)) throw incomplete()
  return { inputs, summary, fundingMonths, months: recordsOf(months).map(readMonth) }
}

export interface ProjectionYear {
  /** Counted from 1. */
  year: number
  months: ProjectionMonth[]
  bots: number
  profit: number
  costs: number
  net: number
  poolRemaining: number
  poolDraw: number
  cumulativeProfit: number
}

/** Sums the months up by year. The last year may have fewer than twelve. */
export function yearsOf(months: readonly ProjectionMonth[]): ProjectionYear[] {
  return Array.from({ length: Math.ceil(months.length / 12) }, (_, place) => {
    const run = months.slice(place * 12, place * 12 + 12)
    const sumOf = (key: keyof ProjectionMonth) => run.reduce((sum, month) => sum + month[key], 0)
    const last = run.at(-1) ?? MONTH
    return {
      year: place + 1,
      months: run,
      bots: last.bots,
      profit: sumOf('monthly_profit'),
      costs: sumOf('total_cost'),
      net: sumOf('balance_after_costs'),
      poolRemaining: last.pool_remaining,
      poolDraw: sumOf('pool_draw'),
      cumulativeProfit: last.cumulative_profit,
    }
  })
}
