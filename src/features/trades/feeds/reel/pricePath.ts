import { toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import { clockMinutes, daySpan, type ReelEvent } from './reelEvents'

export interface PathPoint {
  /** The moment, from 0 for the trade's opening to 1 for its close. */
  progress: number
  price: number
}

export interface PricePath {
  entry: PathPoint
  between: PathPoint[]
  exit: PathPoint
  /** The prices at the upper and the lower edge of the drawing. */
  top: number
  bottom: number
  /** The highest and the lowest price, drawn as lines of their own. Absent where they equal the entry or the exit. */
  high?: number
  low?: number
  marks: (PathPoint & { color: string })[]
}

/** Points closer together than this share of the trade's time are drawn as one. */
const NEAR = 0.02

const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

/** The price at which the trade closed, or at which an open trade stands now. */
export const lastPrice = ({ isOrderClosed, closeLtp, currentLtp, openLtp }: Trade): number =>
  isOrderClosed ? toNumber(closeLtp) : toNumber(closeLtp) || toNumber(currentLtp) || toNumber(openLtp)

/** Works out the price at which the position had this P&L. */
function impliedPrice({ openLtp, lotSize, unit, isSell }: Trade, pnl: number): number {
  const units = toNumber(lotSize) * toNumber(unit) || toNumber(unit) || 1
  return toNumber(openLtp) + ((isSell ? -1 : 1) * pnl) / units
}

function rangeOf(prices: number[], open: number, close: number) {
  const counted = prices.filter((price) => Number.isFinite(price) && price > 0)
  const known = counted.length ? counted : [open, close]
  const low = Math.min(...known)
  const high = Math.max(...known)
  const spread = high - low
  if (spread === 0) return { low, high, range: Math.max(Math.abs(open) * 0.04, 1) }
  return { low, high, range: spread < 0.5 ? 1 : spread }
}

/** Thins out points that stand close together: the one farthest from the opening price stays. */
function thinned(points: PathPoint[], open: number): PathPoint[] {
  const kept: PathPoint[] = []
  for (const point of points.sort((one, other) => one.progress - other.progress)) {
    const last = kept.at(-1)
    if (!last || point.progress - last.progress >= NEAR) kept.push(point)
    else if (Math.abs(point.price - open) > Math.abs(last.price - open)) kept[kept.length - 1] = point
  }
  return kept
}

/** Works out the price at a moment, as if it went straight from one point to the next. */
function priceAt(points: PathPoint[], progress: number): number {
  const next = points.find((point) => point.progress >= progress)
  const last = points.findLast((point) => point.progress < progress)
  if (!next || !last) return (next ?? last)?.price ?? 0
  return last.price + ((next.price - last.price) * (progress - last.progress)) / (next.progress - last.progress)
}

/** Works out how a trade's price moved, as far as its entry, exit, extremes and events tell. */
export function pricePath(trade: Trade, events: ReelEvent[]): PricePath {
  const open = toNumber(trade.openLtp)
  const close = lastPrice(trade)
  const maxPrice = toNumber(trade.maxPrice)
  const minPrice = toNumber(trade.minPrice)
  const seen = events.flatMap(({ progress, pnl }) =>
    pnl === undefined ? [] : [{ progress, price: impliedPrice(trade, pnl) }],
  )
  const { low, high, range } = rangeOf(
    [open, close, maxPrice, minPrice, ...seen.map(({ price }) => price)],
    open,
    close,
  )
  const top = high + 0.18 * range
  const bottom = Math.max(0, low - 0.18 * range)

  // Events right beside the entry or the exit are left out, so that those two keep their places.
  const between = seen
    .filter(({ progress }) => progress >= NEAR && progress <= 1 - NEAR)
    .map(({ progress, price }) => ({ progress, price: clamp(price, bottom - 0.5 * range, top + 0.5 * range) }))
  const span = daySpan(trade)
  const addExtreme = (price: number, at: string | null | undefined, otherwise: number) => {
    if (!price || price === open || price === close) return
    const minutes = clockMinutes(at)
    const progress = minutes ? clamp((minutes - span.open) / (span.length || 60), 0.08, 0.92) : otherwise
    if (between.every((point) => Math.abs(point.progress - progress) > 0.03)) between.push({ progress, price })
  }
  addExtreme(maxPrice, trade.maxPriceAt, trade.hasProfit ? 0.62 : 0.38)
  addExtreme(minPrice, trade.minPriceAt, trade.hasProfit ? 0.38 : 0.62)
  if (!between.length) {
    between.push({ progress: 0.5, price: (open + close) / 2 + (trade.hasProfit ? 0.09 : -0.09) * range })
  }
  const entry = { progress: 0, price: open }
  const exit = { progress: 1, price: close }
  const points = thinned(between, open)

  const ownLine = (price: number) =>
    price && Math.abs(price - open) > 0.01 && Math.abs(price - close) > 0.01 ? price : undefined
  return {
    entry,
    between: points,
    exit,
    top,
    bottom,
    high: ownLine(maxPrice),
    low: ownLine(minPrice),
    marks: events
      .filter(({ progress }) => progress > 0.005 && progress < 0.995)
      .map(({ progress, mark }) => ({ progress, price: priceAt([entry, ...points, exit], progress), color: mark })),
  }
}
