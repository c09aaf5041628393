import type { BrenloDashboard, IncludedTrade, TargetBand } from '@/types/brenloDashboard'
import { toReported } from './brenloDashboard'
import { percentOf } from './figures'
import { investedIn, pnlAt, pnlAtPrice, rangeOf, type Position } from './positions'
import { chance } from './random'
import type { World } from './world'

/** From the whole target down; a trade counts in the highest band that it reached. */
const BANDS = [
  { key: 'target_profit', crossed: 'profit', share: 1, category: 'Target profit' },
  { key: 'target_half', crossed: 'half', share: 0.5, category: 'Half target' },
  { key: 'target_quarter', crossed: 'quarter', share: 0.25, category: 'Quarter target' },
] as const

/** One in so many crossings is missed by the service's own marks. */
const MISSED = 0.12

/** How near the trades came to the profit that their bots wanted of them. */
export function profitTargets(world: World, positions: Position[]): BrenloDashboard {
  const time = world.time()
  const trades = positions.map((position) => {
    const { high, low } = rangeOf(position, world.prices, time)
    const best = pnlAtPrice(position, position.isSell ? low : high)
    const target = (investedIn(position) * Number(position.bot.minProfitPercentage)) / 100
    return {
      position,
      best,
      band: best > 0 ? BANDS.find(({ share }) => best >= target * share) : undefined,
      isMissed: chance(world.seed, position.id, 9) < MISSED,
      pnl: pnlAt(position, world.prices, time),
    }
  })
  const never = trades.filter(({ best }) => best <= 0).length
  const unlogged = trades.filter(({ best, isMissed }) => best > 0 && isMissed).length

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

  return {
    summary: {
      never_come_in_profit: never,
      never_come_in_profit_rate: percentOf(never, trades.length),
      profit_crossed_log_miss_count: unlogged,
      profit_crossed_log_miss_rate: percentOf(unlogged, trades.length),
    },
    chartData: {
      tradeQuality: Object.fromEntries(BANDS.map(({ key }) => [key, bandOf(key)])),
      includedTrades: trades.flatMap(({ position, band }): IncludedTrade[] =>
        band ? [{ ...toReported(world, position), target_crossed: band.crossed, category: band.category }] : [],
      ),
    },
  }
}
