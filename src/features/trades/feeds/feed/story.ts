import { toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'

const TICKS = 60

/** How long a trade plays, in milliseconds: each minute that it was held takes a tenth of a second, within limits. */
export const playLength = ({ holdingInMinutes }: Trade): number =>
  Math.min(8000, Math.max(5000, toNumber(holdingInMinutes) * 100))

export const easeOut = (share: number): number => 1 - (1 - share) ** 3

const counted = (target: number, share: number) => target * easeOut(Math.min(1, Math.max(0, share)))

/** The moments at which the opening, the run and the closing end and the result has been counted, in milliseconds. */
function endsOf(length: number) {
  const open = Math.min(1500, 0.2 * length)
  const run = open + 0.55 * length
  const close = run + Math.min(1500, 0.15 * length)
  return { open, run, close, result: close + Math.min(1000, 0.1 * length) }
}

interface Scene {
  phase: 'before' | 'open' | 'run' | 'close' | 'result'
  openPrice: number
  currentPrice: number
  /** What the position would have gained at the current price. */
  running: number
  result: number
}

/** Tells what the play shows `elapsed` milliseconds after its start. Below 0 it hasn't begun. */
export function sceneAt(trade: Trade, elapsed: number): Scene {
  const ends = endsOf(playLength(trade))
  const openLtp = toNumber(trade.openLtp)
  const invested = toNumber(trade.totalInvest)

  const ran = Math.min(1, Math.max(0, (elapsed - ends.open) / (ends.run - ends.open)))
  const currentPrice = openLtp + ((toNumber(trade.closeLtp) - openLtp) * Math.floor(ran * TICKS)) / TICKS
  const value = currentPrice * toNumber(trade.lotSize, 1) * toNumber(trade.unit, 1)

  const phases = [
    ['before', 0],
    ['open', ends.open],
    ['run', ends.run],
    ['close', ends.close],
  ] as const
  return {
    phase: phases.find(([, end]) => elapsed < end)?.[0] ?? 'result',
    openPrice: counted(openLtp, elapsed / ends.open),
    currentPrice,
    running: trade.isSell ? invested - value : value - invested,
    result: counted(toNumber(trade.totalPNL), (elapsed - ends.close) / (ends.result - ends.close)),
  }
}

/**
 * Finds the moment at which a paused play stops: a figure that is being counted reaches its end, the price stops at
 * once.
 */
export function standstill(trade: Trade, elapsed: number): number {
  const length = playLength(trade)
  const ends = endsOf(length)
  if (elapsed >= 0 && elapsed < ends.open) return ends.open - 1
  return elapsed < ends.close ? elapsed : Math.max(elapsed, length)
}
