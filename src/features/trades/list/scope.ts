import type { TradeFilters } from '@/types/trade'

/** The two periods that a click switches between. */
export type TradeScope = 'today' | 'overall'

export const isScope = (value: unknown): value is TradeScope => value === 'today' || value === 'overall'

export function datesOf(scope: TradeScope): Partial<TradeFilters> {
  return scope === 'today' ? { dateFor: 'today', dateFrom: null, dateTo: null } : { dateFor: null }
}

/** "Today" is the scope's to set; only "yesterday" can be chosen under either scope. */
export function dateWithin(scope: TradeScope, dateFor?: TradeFilters['dateFor']): TradeFilters['dateFor'] {
  if (dateFor && dateFor !== 'today') return dateFor
  return scope === 'today' ? 'today' : null
}
