import type { DateScope, Numeric } from './api'
import type { MarketTradeReport } from './marketTradeReport'
import type { MarketKey } from './market'
import type { TradeLogAnalysisReport } from './tradeLogReport'

/** The answer of a report. Its fields depend on the report and are named by the screen that shows it. */
export type ReportPayload = Record<string, unknown>

/** What most reports bring: figures, and lists to draw, both named by the screen that shows them. */
export interface FigureReport {
  summary?: object | null
  chartData?: object | null
}

export interface DailyPnlReport extends FigureReport {
  summary?: { total_pnl?: Numeric } | null
  chartData?: { dailyPnl?: DailyPnlRow[] | null; cumulativePnl?: CumulativePnlRow[] | null } | null
}

/** By the key that an address names them by. */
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

/** The sum of all results up to a day. */
export interface CumulativePnlRow {
  date: string
  cumulative_pnl: number
}
