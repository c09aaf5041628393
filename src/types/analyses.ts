import type { Numeric } from './api'
import type { MarketKey } from './market'

/** The progress of an analysis by an AI model, and what it has cost. */
export interface AnalysisRun {
  /** "pending", "processing", "completed" or "failed". */
  status: string
  time_consumed_ms?: Numeric | null
  token_consumed?: Numeric | null
  /** In US dollars. */
  cost?: Numeric | null
  error_message?: string | null
}

/** A forecast for an index on one day. */
export interface MarketForecast {
  key: MarketKey
  name: string
  /** 1 is the most promising. */
  rank?: number | null
  ce_pe_bias?: string | null
  expected_low?: Numeric | null
  expected_high?: Numeric | null
  ce_confidence_pct?: Numeric | null
  pe_confidence_pct?: Numeric | null
  confidence_pct?: Numeric | null
  reasoning?: string | null
}

/** An analysis that was made of a day before the market opened. A day may have several. */
export interface OpenSessionRun extends AnalysisRun {
  /** Year-month-day. */
  session_date: string
  market_data?: MarketForecast[] | null
  overall_recommendation?: string | null
  model?: string | null
  updated_at?: string | null
}

export interface LiveIndex {
  key: MarketKey
  name: string
  current_price?: Numeric | null
  high?: Numeric | null
  low?: Numeric | null
  change_pct?: Numeric | null
  updated_at?: string | null
}

export interface Recommendation {
  derivative_name: string
  rating: string
  reason?: string
  confidence_pct: Numeric
  action: string
}

/** An analysis that advises what to do with the open trades. */
export interface TradeAnalysis extends AnalysisRun {
  id: number
  created_at?: string | null
  result_data?: {
    formatted?: {
      summary: Record<'hold' | 'watch_for_early_sell' | 'sell_now', Numeric>
      recommendations: Recommendation[]
    } | null
  } | null
}

/** A trade compared with the forecast for its day. */
export interface ReportCheck {
  id: number
  derivative?: { name?: string } | null
  market?: { name?: string; key?: string } | null
  user?: { name?: string } | null
  bot?: { name?: string } | null
  totalPNL?: Numeric | null
  isProfit: boolean
  isLoss: boolean
  openAtDate?: string | null
  aiReport?: {
    found: boolean
    cePeBias?: string | null
    expectedLow?: Numeric | null
    expectedHigh?: Numeric | null
  } | null
  check?: { passed: boolean; isSameType: boolean; isInRange: boolean } | null
}

export type ReportCheckCounts = Partial<
  Record<
    | 'total'
    | 'profit_within_ai'
    | 'loss_within_ai'
    | 'profit_out_of_ai'
    | 'loss_out_of_ai'
    | 'ai_report_missing'
    | 'type_match_positive'
    | 'type_match_negative'
    | 'in_range_positive'
    | 'in_range_negative',
    Numeric
  >
>

/** The subjects that a new analysis covers. Several ids are joined by commas. */
export interface AnalysisOrder {
  date?: string
  user_ids?: string
  bot_ids?: string
  derivative_ids?: string
  models?: string
  max_retries?: number | string
}
