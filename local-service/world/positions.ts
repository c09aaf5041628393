import type { BotRecord } from './bots'
import type { Contract } from './contracts'
import type { Prices } from './prices'
import { money } from './random'

/** Rupees, taken off the value of every position. The client estimates with the same fee. */
export const FLAT_FEE = 47

export interface Position {
  id: number
  bot: BotRecord
  contract: Contract
  isSell: boolean
  isLive: boolean
  /** Whether the position was opened by hand, through its bot. */
  isManual: boolean
  lots: number
  openPrice: number
  openedAt: number
  /** The time at which its bot means to close the position. */
  dueAt: number
  closedAt: number | null
  closedWithSafeMode: boolean
  /** The limit of its bot at which the position was closed, if it was that. */
  closedAtLimit: 'profit' | 'loss' | null
  /** Null until somebody asks for the range. */
  range: PriceRange | null
}

/** The highest and the lowest price of a position so far, and their times. */
interface PriceRange {
  /** Prices up to this time have been looked at. */
  until: number
  high: number
  highAt: number
  low: number
  lowAt: number
}

const quantityOf = ({ contract, lots }: Position) => contract.index.lotSize * lots
export const investedIn = (position: Position) => money(position.openPrice * quantityOf(position))

/** The moment of a position's figures: `time`, or the close if that came before. */
export const figuresAt = ({ closedAt }: Position, time: number) => Math.min(closedAt ?? Infinity, time)

export const priceAt = (position: Position, prices: Prices, time: number) =>
  prices.contract(position.contract, figuresAt(position, time))

export function pnlAtPrice(position: Position, price: number): number {
  const gain = price * quantityOf(position) - FLAT_FEE - investedIn(position)
  return money(position.isSell ? -gain : gain)
}

export const pnlAt = (position: Position, prices: Prices, time: number) =>
  pnlAtPrice(position, priceAt(position, prices, time))

/** Milliseconds between two looks at the price of a position. */
const LOOK = 5_000

/**
 * The highest and lowest price while the position was held. The result is kept, so that the next call only looks at the
 * time since.
 */
export function rangeOf(position: Position, prices: Prices, time: number): PriceRange {
  const { openedAt, openPrice } = position
  const range = (position.range ??= {
    until: openedAt,
    high: openPrice,
    highAt: openedAt,
    low: openPrice,
    lowAt: openedAt,
  })
  const end = figuresAt(position, time)
  for (let at = range.until + LOOK; at < end; at += LOOK) look(at)
  // The present price is looked at too, so that it is never out of the range.
  if (end > range.until) look(end)
  return range

  function look(at: number): void {
    const price = prices.contract(position.contract, at)
    if (price > range.high) {
      range.high = price
      range.highAt = at
    }
    if (price < range.low) {
      range.low = price
      range.lowAt = at
    }
    range.until = at
  }
}
