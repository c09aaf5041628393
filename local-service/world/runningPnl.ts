import { dayNumber, sessionStart } from './calendar'
import { pnlAt, type Position } from './positions'
import { money } from './random'
import type { World } from './world'

export interface Extremes {
  best: number
  bestAt: number
  worst: number
  worstAt: number
}

interface Memory extends Extremes {
  day: number
  until: number
  /** How many positions the result was taken from. */
  count: number
}

const MINUTE = 60_000
const memories = new WeakMap<object, Memory>()

/** The result at a moment of the positions that were open by then. */
export const runningPnl = (world: World, positions: Position[], at: number) =>
  money(
    positions.reduce((sum, position) => (position.openedAt <= at ? sum + pnlAt(position, world.prices, at) : sum), 0),
  )

/**
 * The best and the worst running P&L of today's positions. `owner` stands for the person or bot that has them: known
 * results are kept by it.
 */
export function todaysExtremes(world: World, owner: object, todays: Position[]): Extremes {
  const time = world.time()
  const day = dayNumber(time)
  const start = sessionStart(day)
  const known = memories.get(owner)
  // With fewer positions than before, some were deleted, and the kept results no longer hold.
  const memory =
    known?.day === day && known.count <= todays.length
      ? known
      : { day, until: start, count: 0, best: 0, bestAt: start, worst: 0, worstAt: start }
  memory.count = todays.length
  memories.set(owner, memory)

  const look = (at: number) => {
    const pnl = runningPnl(world, todays, at)
    if (pnl > memory.best) {
      memory.best = pnl
      memory.bestAt = at
    }
    if (pnl < memory.worst) {
      memory.worst = pnl
      memory.worstAt = at
    }
  }
  for (let at = memory.until + MINUTE; at <= time; at += MINUTE) {
    look(at)
    memory.until = at
  }
  look(time)
  return memory
}
