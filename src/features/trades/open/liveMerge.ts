import type { Trade } from '@/types/trade'

export interface TradeEvent {
  kind: 'opened' | 'updated' | 'closed'
  trade: Trade
}

/**
 * Applies events to the list, in their order. A closed trade never opens again: an update that was overtaken on its way
 * must not bring it back.
 */
export function mergeTradeEvents(trades: readonly Trade[], events: readonly TradeEvent[]): Trade[] {
  const merged = [...trades]
  const places = new Map(trades.map(({ id }, place) => [id, place]))
  for (const { kind, trade: told } of events) {
    const trade = kind === 'closed' && !told.isOrderClosed ? { ...told, isOrderClosed: true } : told
    const place = places.get(trade.id)
    if (place !== undefined) {
      if (!merged[place]?.isOrderClosed || trade.isOrderClosed) merged[place] = trade
    } else if (kind !== 'closed' && !trade.isOrderClosed) {
      places.set(trade.id, merged.length)
      merged.push(trade)
    }
  }
  return merged
}
