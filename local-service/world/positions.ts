import type { BotRecord } from './bots'
import type { Contract } from './contracts'
import type { Prices } from './prices'
import { money } from './random'

/** Taken off the value of a position, whichever way it was opened: the client estimates with the same rule. */
export const FLAT_FEE = 47

export interface Position {
  id: number
  bot: BotRecord
  contract: Contract
  isSell: boolean
  isLive: boolean
  /** Opened by hand through its bot. */
  isManual: boolean
  lots: number
  openPrice: number
  openedAt: number
  /** When its bot means to close it. */
  dueAt: number
  closedAt: number | null
  closedWithSafeMode: boolean
  range: PriceRange | null
}

interface PriceRange {
  until: number
  high: number
  highAt: number
  low: number
  lowAt: number
}

const quantityOf = ({ contract, lots }: Position) => contract.index.lotSize * lots
export const investedIn = (position: Position) => money(position.openPrice * quantityOf(position))

/** The moment that a position's figures at `time` belong to: its close, once it is closed. */
export const figuresAt = ({ closedAt }: Position, time: number) => Math.min(closedAt ?? Infinity, time)

export const priceAt = (position: Position, prices: Prices, time: number) =>
  prices.contract(position.contract, figuresAt(position, time))

export function pnlAtPrice(position: Position, price: number): number {
  const gain = price * quantityOf(position) - FLAT_FEE - investedIn(position)
  return money(position.isSell ? -gain : gain)
}

export const pnlAt = (position: Position, prices: Prices, time: number) =>
  pnlAtPrice(position, priceAt(position, prices, time))

/** Between two looks at the price of a position. */
const LOOK = 5_000

/** Highest and lowest price while held. Remembered, so that only the time since the last question is looked at. */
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
  // What is shown as the price now is never out of its range.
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
