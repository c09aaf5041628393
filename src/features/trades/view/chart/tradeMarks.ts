import { tradeEventColor, tradeEventLabel } from '@/shared/catalogues/tradeEvents'
import { toNumber } from '@/shared/formats/formatters'
import type { Numeric } from '@/types/api'
import type { ChartLine, ChartMark } from '@/ui/chart/chart'
import { clockSeconds, dayIn, momentOn } from '../../widgets/logs/eventTime'
import { compactAmount, eventPnl } from '../texts'
import type { TradeTimelineEvent } from '../timeline'
import { nearestPrice, type PricePoint } from './priceSeries'

export interface TradeMoments {
  tradeDate?: string
  openTime?: string | null
  openPrice?: Numeric | null
  closeTime?: string | null
  closePrice?: Numeric | null
  isOrderClosed?: boolean
  timelineEvents: readonly TradeTimelineEvent[]
}

interface Mark extends ChartMark {
  x: number
  color: string
}

export function momentOf(time: string | null | undefined, tradeDate: string | undefined, today: Date) {
  const seconds = clockSeconds(time)
  return seconds === undefined ? undefined : momentOn(dayIn(tradeDate) ?? today, seconds)
}

/**
 * Marks where the trade opened and closed, and what happened between. Opening and close come first, since the first
 * marks keep their labels where room is short.
 */
function marksOf(trade: TradeMoments, prices: readonly PricePoint[], today: Date): Mark[] {
  const order = (name: string, color: string, time?: string | null, price?: Numeric | null): Mark[] => {
    const x = momentOf(time, trade.tradeDate, today)
    const y = toNumber(price)
    return x === undefined || y <= 0 ? [] : [{ x, y, color, size: 10, label: `${name} ${compactAmount(y)}` }]
  }
  const events = trade.timelineEvents.flatMap((event, place): Mark[] => {
    if (event.type === 'OPEN' || event.type === 'CLOSE') return []
    const x = event.timestamp || momentOf(event.time, trade.tradeDate, today)
    if (!x) return []
    const y = event.currentRate ?? nearestPrice(prices, x)
    if (y === undefined) return []
    const name = tradeEventLabel(event.type) || event.type
    const label = event.pnl === undefined ? name : `${name} ${eventPnl(event.pnl)}`
    return [{ x, y, label, color: tradeEventColor(event.type), below: place % 2 === 1 }]
  })
  const opening = order('OPEN', 'profit', trade.openTime, trade.openPrice)
  if (!trade.isOrderClosed) return [...opening, ...events]
  const closing = order('CLOSE', 'loss', trade.closeTime, trade.closePrice).map((mark) => ({ ...mark, below: true }))
  return [...opening, ...closing, ...events]
}

/**
 * Returns the marks, and a line at the time of each. Marks stand at prices of the option: without these only the lines
 * are left.
 */
export function annotations(trade: TradeMoments, prices: readonly PricePoint[], today: Date) {
  const marks = marksOf(trade, prices, today)
  const lines: ChartLine[] = marks.map(({ x, color }) => ({ x, color }))
  return { lines, marks: prices.length ? marks : [] }
}
