import type { DateScope, Numeric } from './api'
import type { MarketTradeReport } from './marketTradeReport'
import type { MarketKey } from './market'
import type { TradeLogAnalysisReport } from './tradeLogReport'

/** The answer of a report. Its fields differ by report: the screen that shows it names them. */
export type ReportPayload = Record<string, unknown>

/**
 * The usual form of a report: figures in `summary` and series in `chartData`, whose fields the screen names that shows
 * it.
 */
export interface FigureReport {
  summary?: object | null
  chartData?: object | null
}

export interface DailyPnlReport extends FigureReport {
  summary?: { total_pnl?: Numeric } | null
  chartData?: { dailyPnl?: DailyPnlRow[] | null; cumulativePnl?: CumulativePnlRow[] | null } | null
}

/** The answers of all reports, by the key in their address. */
export interface Reports {
  'daily-pnl': DailyPnlReport
  'performance-overview': FigureReport
  'capital-growth': FigureReport
  'bot-performance': FigureReport
  'trade-analysis': FigureReport
  'calendar-stats': FigureReport
  'derivative-max-min': FigureReport
  'user-statistics': { live?: object | null; paper?: object | null }
  'brenlo-dashboard': MarketTradeReport
  'trade-log-analysis': TradeLogAnalysisReport
}

export type ReportKey = keyof Reports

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

/** The sum of all results up to and including a day. */
export interface CumulativePnlRow {
  date: string
  cumulative_pnl: number
}
