import type { CloseConditions, CloseDiagnostics } from '@/types/tradeLog'
import { dayNumber, sessionEnd } from './calendar'
import { investedIn, pnlAt, pnlAtPrice, rangeOf, type Position } from './positions'
import { money } from './random'
import type { World } from './world'

const MINUTE = 60_000

interface Facts {
  byHand: boolean
  inSafeMode: boolean
  /** The limit of its bot that the position had reached. */
  limit: Position['closedAtLimit']
  /** Minutes until the market closes. */
  remaining: number
  pnl: number
  /** The highest result so far, and the one at which the bot sells, in rupees. */
  best: number
  target: number
}

/** Reasons for the end of a position; the first one that holds counts. `flag` is the strategy's name for it. */
const REASONS: readonly { reason: string; label: string; flag?: string; holds: (facts: Facts) => boolean }[] = [
  { reason: 'closed_in_safe_mode', label: 'The bot went into safe mode', holds: ({ inSafeMode }) => inSafeMode },
  { reason: 'closed_by_hand', label: 'Closed by hand', holds: ({ byHand }) => byHand },
  {
    reason: 'market_time_remaining',
    label: 'Market close — not enough time remaining',
    flag: 'isTimeRemaining',
    holds: ({ remaining }) => remaining <= 3,
  },
  {
    reason: 'target_profit_crossed',
    label: 'Target profit crossed',
    flag: 'isTargetProfitCrossed',
    holds: ({ limit, pnl, target }) => limit === 'profit' || pnl >= target,
  },
  {
    reason: 'trailing_stop',
    label: 'Trailing stop — profit faded from peak',
    flag: 'isMaxFoundLongTimeOrFastDecreasing',
    holds: ({ pnl, best }) => pnl > 0 && pnl < best * 0.8,
  },
  {
    reason: 'aggressiveProfitClose',
    label: 'Aggressive min-profit close',
    flag: 'isMinProfitCrossed',
    holds: ({ pnl }) => pnl > 0,
  },
  {
    reason: 'hard_stop_loss',
    label: 'Hard stop loss',
    flag: 'isDeepLoss',
    holds: ({ limit }) => limit === 'loss',
  },
  {
    reason: 'loss_opposite_trend_stale',
    label: 'Loss: opposite trend and profit fading',
    flag: 'isOppositeTrend',
    holds: () => true,
  },
]

export interface Closing {
  at: number
  diagnostics: CloseDiagnostics
  conditions: CloseConditions
}

export function closingOf(world: World, position: Position, at: number, targetShare: number): Closing {
  const { openedAt, openPrice, dueAt, closedWithSafeMode, closedAtLimit, isSell } = position
  const { high, low } = rangeOf(position, world.prices, at)
  const invested = investedIn(position)
  const facts: Facts = {
    byHand: at < dueAt,
    inSafeMode: closedWithSafeMode,
    limit: closedAtLimit,
    remaining: (sessionEnd(dayNumber(at)) - at) / MINUTE,
    pnl: pnlAt(position, world.prices, at),
    best: pnlAtPrice(position, isSell ? low : high),
    target: money(invested * targetShare),
  }
  const { reason, label, flag } = REASONS.find(({ holds }) => holds(facts)) ?? { reason: 'unknown', label: '' }
  const flags = REASONS.flatMap((other) => (other.flag ? [[other.flag, other.flag === flag] as const] : []))
  return {
    at,
    diagnostics: {
      reason,
      label,
      side: facts.pnl > 0 ? 'profit' : 'loss',
      schemaMatched: flag !== undefined,
      matched: flag ? { key: flag, expression: `${flag} = true` } : null,
      raw: {
        currentPnl: facts.pnl,
        pnlPercent: money((facts.pnl / invested) * 100),
        targetProfit: facts.target,
        maxProfit: facts.best,
        openLtp: openPrice,
        maxPrice: high,
        minPrice: low,
        holdingMinutes: (at - openedAt) / MINUTE,
        marketRemainingMinutes: facts.remaining,
      },
    },
    conditions: {
      schema: { any: flags.map(([name]) => name) },
      conditionsMet: { inProfit: facts.pnl > 0, ...Object.fromEntries(flags) },
    },
  }
}
