import type { MarketTradeReport, IncludedTrade, TargetBand, TargetTotals } from '@/types/marketTradeReport'
import { newestFirst, toReported, type Outcome } from './marketTrades'
import { isOpen, percentOf } from './figures'
import { missedProfit } from './missedProfit'
import { chance } from './random'
import { hopeOf } from './tradeLogs'
import type { World } from './world'

/** Shares of the target profit, from the whole one down. A trade counts in the highest band that it reached. */
const BANDS = [
  { key: 'target_profit', crossed: 'profit', share: 1, category: 'Target profit' },
  { key: 'target_half', crossed: 'half', share: 0.5, category: 'Half target' },
  { key: 'target_quarter', crossed: 'quarter', share: 0.25, category: 'Quarter target' },
] as const

/** The share of crossings that the service's own marks miss. */
const MISSED = 0.12

/** A trade with its bot's target profit. */
export interface Attempt extends Outcome {
  target: number
  /** The best result that the trade has shown, in rupees. */
  best: number
  /** Whether the service failed to mark that the trade came near its target. */
  isMissed: boolean
}

/** How near the trades came to their target profits. */
export function profitTargets(world: World, outcomes: Outcome[]): MarketTradeReport {
  const trades = newestFirst(outcomes).map((outcome): Attempt & { band?: (typeof BANDS)[number] } => {
    const { target, best } = hopeOf(world, outcome.position)
    return {
      ...outcome,
      target,
      best,
      band: best > 0 ? BANDS.find(({ share }) => best >= target * share) : undefined,
      isMissed: chance(world.seed, outcome.position.id, 9) < MISSED,
    }
  })
  const never = trades.filter(({ best }) => best <= 0)

  function bandOf(key: string): TargetBand {
    const crossed = trades.filter(({ band }) => band?.key === key)
    const missed = crossed.filter(({ isMissed }) => isMissed)
    const lost = missed.filter(({ pnl }) => pnl < 0).length
    return {
      crossed: crossed.length,
      not_flagged: missed.length,
      not_flagged_in_profit: missed.filter(({ pnl }) => pnl > 0).length,
      not_flagged_in_loss: lost,
      not_flagged_rate: percentOf(missed.length, crossed.length),
      not_flagged_loss_rate: percentOf(lost, missed.length),
    }
  }

  function totals(): TargetTotals {
    const reached = (least: number) => trades.filter(({ band }) => band && band.share >= least)
    const unlogged = trades.filter(({ best, isMissed }) => best > 0 && isMissed).length
    return {
      target_profit_crossed: reached(1).length,
      target_half_profit_crossed: reached(0.5).length,
      target_quarter_profit_crossed: reached(0.25).length,
      target_profit_crossed_but_closed_loss: reached(1).filter(({ pnl, position }) => pnl < 0 && !isOpen(position))
        .length,
      never_come_in_profit: never.length,
      never_come_in_profit_rate: percentOf(never.length, trades.length),
      profit_crossed_log_miss_count: unlogged,
      profit_crossed_log_miss_rate: percentOf(unlogged, trades.length),
    }
  }

  return {
    summary: totals(),
    chartData: {
      tradeQuality: Object.fromEntries(BANDS.map(({ key }) => [key, bandOf(key)])),
      includedTrades: trades.flatMap(({ band, ...trade }): IncludedTrade[] => {
        if (!band) return []
        const reported = toReported(world, trade)
        const { market_label: market } = reported
        return [{ ...reported, market, target_crossed: band.crossed, category: band.category }]
      }),
      ...missedProfit(world, never),
    },
  }
}
