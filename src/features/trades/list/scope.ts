import type { Ref } from 'vue'
import type { FieldValues } from '@/shared/forms/fields'
import type { List } from '@/shared/loads/useList'
import type { Trade, TradeFilters } from '@/types/trade'

/** The two periods that a click switches between. */
export type TradeScope = 'today' | 'overall'

export const isScope = (value: unknown): value is TradeScope => value === 'today' || value === 'overall'

export function datesOf(scope: TradeScope): Partial<TradeFilters> {
  return scope === 'today' ? { dateFor: 'today', dateFrom: null, dateTo: null } : { dateFor: null }
}

/**
 * Finds the day to ask for under a scope. "Yesterday" can be chosen under either; "today" is set by the scope alone.
 */
export function dateWithin(scope: TradeScope, dateFor?: TradeFilters['dateFor']): TradeFilters['dateFor'] {
  if (dateFor && dateFor !== 'today') return dateFor
  return scope === 'today' ? 'today' : null
}

/**
 * Finds the scope that holds once the tag of a day is removed. "Today" is the scope itself: cleared as a filter alone, it
 * would come back with the next load.
 */
export const scopeWithout = (day: TradeFilters['dateFor'], scope: TradeScope): TradeScope =>
  day === 'today' ? 'overall' : scope

/**
 * Returns the dates that a new choice resets: of the scope, a day and a range of dates, only the last choice holds. A
 * new range also switches the scope to all days.
 */
export function datesThatGiveWay(
  scope: Ref<TradeScope>,
  before: Partial<TradeFilters>,
  filters: Partial<TradeFilters>,
): Partial<TradeFilters> {
  const isNew = (name: 'dateFor' | 'dateFrom' | 'dateTo') => Boolean(filters[name]) && filters[name] !== before[name]
  if (isNew('dateFrom') || isNew('dateTo')) {
    scope.value = 'overall'
    return datesOf('overall')
  }
  return isNew('dateFor') && filters.dateFor !== 'today' ? { dateFrom: null, dateTo: null } : {}
}

/** Sets the filters that a switch stands for. A press of the option that is chosen already loads the list anew. */
export function press(list: List<Trade, Partial<TradeFilters>>, filters: Partial<TradeFilters>): void {
  const before: FieldValues = { ...list.filters }
  const isNew = Object.entries(filters).some(([name, value]) => (value ?? null) !== (before[name] ?? null))
  if (isNew) list.filter(filters)
  else void list.show({ page: 1 })
}
