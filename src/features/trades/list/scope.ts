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

/** "Today" is the scope's to set; only "yesterday" can be chosen under either scope. */
export function dateWithin(scope: TradeScope, dateFor?: TradeFilters['dateFor']): TradeFilters['dateFor'] {
  if (dateFor && dateFor !== 'today') return dateFor
  return scope === 'today' ? 'today' : null
}

/** Of a period, a day and a range the one chosen last holds: a range is one of all days, a day stands alone. */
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

/** What a switch chooses is a filter like any other. Where that changes nothing, its press loads anew. */
export function press(list: List<Trade, Partial<TradeFilters>>, filters: Partial<TradeFilters>): void {
  const before: FieldValues = { ...list.filters }
  const isNew = Object.entries(filters).some(([name, value]) => (value ?? null) !== (before[name] ?? null))
  if (isNew) list.filter(filters)
  else void list.show({ page: 1 })
}
