import type { TradeLog, TradeLogData } from '@/types/tradeLog'
import { dateText, isoText, timeText } from './calendar'
import { closingOf, type Closing } from './closeReasons'
import { figuresAt, investedIn, pnlAt, type Position } from './positions'
import { money } from './random'
import { seenAt, trendAt } from './seenByBot'
import type { World } from './world'

const STEP = 30_000
/** The profit that a bot aims for, as a share of the invested money. */
export const TARGET = 0.1

/** A position's present result and its best one so far, as multiples of its target. */
interface Standing {
  pnl: number
  best: number
}

/** Notes of a bot about a position. Each is written the first time that it holds. */
const NOTES: readonly (readonly [type: string, holds: (now: Standing) => boolean, message: string])[] = [
  ['FIRST_PROFIT_REACHED', ({ pnl }) => pnl > 0, 'The first gain after all costs.'],
  ['FIRST_LOSS_REACHED', ({ pnl }) => pnl < -0.2, 'The price went the other way.'],
  ['HALF_PROFIT_CROSSED', ({ pnl }) => pnl >= 0.5, 'Half of the target is reached. The bot holds on.'],
  ['TARGET_PROFIT_CROSSED', ({ pnl }) => pnl >= 1, 'The target is reached. The bot follows the price from here.'],
  ['LOSING_PROFIT', ({ pnl, best }) => best >= 0.5 && pnl < best / 2, 'More than half of the best gain is gone.'],
  ['CONTINUE_LOSS', ({ pnl }) => pnl <= -0.6, 'The loss grows. The bot looks for a way out.'],
]

interface Moment {
  type: string
  at: number
  message: string
}

interface Watched {
  until: number
  best: number
  moments: Moment[]
}

/** The notes on each position so far. They are kept, so that a position's history only grows. */
const watched = new WeakMap<Position, Watched>()

function momentsOf(world: World, position: Position): Moment[] {
  const { openedAt } = position
  const target = investedIn(position) * TARGET
  const held = watched.get(position) ?? {
    until: openedAt,
    best: pnlAt(position, world.prices, openedAt) / target,
    moments: [opening(world, position)],
  }
  watched.set(position, held)
  for (let at = held.until + STEP; at <= figuresAt(position, world.time()); at += STEP) {
    const pnl = pnlAt(position, world.prices, at) / target
    held.best = Math.max(held.best, pnl)
    held.until = at
    for (const [type, holds, message] of NOTES) {
      const isNew = holds({ pnl, best: held.best }) && !held.moments.some((moment) => moment.type === type)
      if (isNew) held.moments.push({ type, at, message })
    }
  }
  return held.moments
}

/** The target profit of a position and the best result that its bot saw, in rupees. */
export function hopeOf(world: World, position: Position): { target: number; best: number } {
  momentsOf(world, position)
  const target = investedIn(position) * TARGET
  const best = Math.max((watched.get(position)?.best ?? 0) * target, pnlAt(position, world.prices, world.time()))
  return { target: money(target), best: money(best) }
}

function opening(world: World, { contract, isManual, isSell, lots, openedAt }: Position): Moment {
  const order = `${isSell ? 'Sold' : 'Bought'} ${lots} ${lots === 1 ? 'lot' : 'lots'}`
  if (isManual) return { type: 'OPEN', at: openedAt, message: `${order} by hand.` }
  const { up, down } = trendAt((at) => world.prices.index(contract.index, at), openedAt)
  const willRise = (contract.type === 'CE') !== isSell
  const hasRisen = up > down
  const count = hasRisen ? up : down
  const way = hasRisen ? 'risen' : 'fallen'
  const hope = willRise === hasRisen ? `go on ${willRise ? 'rising' : 'falling'}` : 'turn'
  return {
    type: 'OPEN',
    at: openedAt,
    message: `${order}: ${contract.index.label} had ${way} in ${count} of the last 10 minutes and was expected to ${hope}.`,
  }
}

/** The bot's notes on a position, worked out from the course of its price. Lists get the short form. */
export function logsOf(world: World, position: Position, form: 'short' | 'full' = 'short'): TradeLog[] {
  const { closedAt, closedWithSafeMode, contract } = position
  const closing = closedAt === null ? undefined : closingOf(world, position, closedAt, TARGET)
  const end = closing && {
    type: closedWithSafeMode ? 'CLOSED_WITH_BOT_SAFE_MODE' : 'CLOSE',
    at: closing.at,
    message: `${closing.diagnostics.label}.`,
  }
  return [...momentsOf(world, position), ...(end ? [end] : [])].map(({ type, at, message }, place) => {
    const record: TradeLogData = {
      type: contract.type,
      underlying: contract.index.symbol,
      currentRate: world.prices.contract(contract, at),
      orders: { openOrder: { profitAndLoss: pnlAt(position, world.prices, at) } },
      ...(form === 'full' && seenAt(world, position, at, TARGET)),
    }
    return {
      id: position.id * 10 + place,
      type,
      count: 1,
      message,
      createdAt: isoText(at),
      createdAtDate: dateText(at),
      createdAtTime: timeText(at),
      data: closing && type === 'CLOSE' ? { ...record, ...reasons(closing) } : { script: record },
    }
  })
}

const reasons = ({ diagnostics, conditions }: Closing): TradeLogData => ({
  closeDiagnostics: diagnostics,
  [diagnostics.side === 'profit' ? 'onProfitCloseConditions' : 'onLossCloseConditions']: conditions,
})
