/** A number from the service. Some answers write it as a text. */
export type Numeric = number | string

/** The answer to an action. The HTTP status alone doesn't tell whether it succeeded. */
export interface ActionAnswer {
  success?: boolean
  message?: string
}

/** The place of a page in its list. `from` and `to` are the positions of its rows, counted from 1. */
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
 * The period of a list or a report. Without one, all dates count. A custom range is sent in two fields beside it, `from`
 * and `to`, written year-month-day.
 */
export type DateScope = 'today' | 'yesterday' | 'last_7_trading_days' | 'last_30_trading_days' | 'overall'
