import type { PnlBucket } from '@/types/snapshot'
import { dayNumber } from './calendar'
import { investedIn, pnlAt, type Position } from './positions'
import { isWithin, type Period } from './periods'
import { money } from './random'
import type { World } from './world'

export const percentOf = (part: number, whole: number) => (whole ? money((part * 100) / whole) : 0)

export const sumOf = (amounts: number[]) => money(amounts.reduce((total, amount) => total + amount, 0))

export const openedIn = (positions: Position[], period: Period) =>
  positions.filter(({ openedAt }) => isWithin(period, dayNumber(openedAt)))

/** The word by which filters and records name a result. Some have another word for a result of 0. */
export function resultOf(pnl: number, none = 'breakeven'): string {
  if (pnl === 0) return none
  return pnl > 0 ? 'profit' : 'loss'
}

export const isOpen = ({ closedAt }: Position) => closedAt === null

/** Sums up P&L. Lists, bots, the snapshot and reports all use this function, so that their figures agree. */
export function bucketOf(world: World, positions: Position[], time = world.time()) {
  const results = positions.map((position) => pnlAt(position, world.prices, time))
  const capital = money(positions.reduce((sum, position) => sum + investedIn(position), 0))
  const totalPnL = money(results.reduce((sum, pnl) => sum + pnl, 0))
  const positiveTradeCount = results.filter((pnl) => pnl > 0).length
  return {
    capital,
    totalPnL,
    totalPnLInPercentage: percentOf(totalPnL, capital),
    totalTrades: positions.length,
    positiveTradeCount,
    negativeTradeCount: results.filter((pnl) => pnl < 0).length,
    peakBudget: peakBudget(positions),
    win_rate: percentOf(positiveTradeCount, positions.length),
  } satisfies PnlBucket
}

export const bucketsOf = (world: World, positions: Position[]) => ({
  net: bucketOf(world, positions),
  booked: bucketOf(
    world,
    positions.filter((position) => !isOpen(position)),
  ),
  unbooked: bucketOf(world, positions.filter(isOpen)),
})

/** The highest capital in use at one time. */
function peakBudget(positions: Position[]): number {
  const changes = positions
    .flatMap((position) => {
      const invested = investedIn(position)
      return [
        { at: position.openedAt, by: invested },
        { at: position.closedAt ?? Infinity, by: -invested },
      ]
    })
    .sort((one, other) => one.at - other.at || one.by - other.by)
  let inUse = 0
  let peak = 0
  for (const { by } of changes) {
    inUse += by
    peak = Math.max(peak, inUse)
  }
  return money(peak)
}
