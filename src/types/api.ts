/** A number as the service sends it: some answers write it as a text. */
export type Numeric = number | string

/** The answer of an action. The HTTP status alone does not say whether it succeeded. */
export interface ActionAnswer {
  success?: boolean
  message?: string
}

/** The paging block of a paged answer. `from` and `to` are 1-based row positions. */
export interface PageMeta<Stats = unknown> {
  current_page: number
  last_page: number
  per_page: number
  total: number
  from: number | null
  to: number | null
  stats?: Stats
}

export interface PagedList<Row, Stats = unknown> {
  data: Row[]
  meta: PageMeta<Stats>
}

/** The body of a failed answer. */
export interface ApiError {
  success?: boolean
  message?: string
  errors?: Record<string, string[]>
  error?: string
  code?: string
}

/**
 * The period key of lists and reports. Without one there is no restriction; custom ranges travel beside it
 * as `from` and `to`, calendar dates written year-month-day.
 */
export type DateScope = 'today' | 'yesterday' | 'last_7_trading_days' | 'last_30_trading_days' | 'overall'
