import type { DateScope, Numeric } from './api'
import type { MarketKey } from './market'

/** The answer of a report. Its fields depend on the report and are named by the screen that shows it. */
export type ReportPayload = Record<string, unknown>

export interface ReportFilters {
  botId: Numeric | null
  dateFor: DateScope | null
}

export interface AdminReportFilters extends Partial<ReportFilters> {
  userId?: Numeric | null
  tradeDateFrom?: string | null
  tradeDateTo?: string | null
  derivativesId?: Numeric | null
  botTypes?: MarketKey[] | null
  isLive?: boolean | null
}

/** The result of one trading day. */
export interface DailyPnlRow {
  /** Year-month-day. */
  date: string
  pnl: number
  trade_count?: number
  investment?: number
}

/** The sum of all results up to a day. */
export interface CumulativePnlRow {
  date: string
  cumulative_pnl: number
}
