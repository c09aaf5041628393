import type { Numeric } from './api'

/** Names one snapshot of market data. It means nothing by itself. */
export type MarketVersion = string

/** One signal event of a trade. Ids rise with time. */
export interface TradeLog {
  id?: number
  type?: string
  /** Repeats folded into this entry; missing means 1. */
  count?: Numeric
  message?: string
  createdAt?: string
  createdAtDate?: string
  createdAtTime?: string
  time?: string
  marketVersion?: MarketVersion | null
  /** What the bot wrote down. Most events wrap it once more, as `script`. */
  data?: (TradeLogData & { script?: TradeLogData | null }) | null
}

interface LogOrder {
  profitAndLoss?: Numeric | null
}

/** A strategy's rules for closing, as the bot worked them out. */
export interface CloseConditions {
  schema?: unknown
  conditionsMet?: Record<string, unknown> | null
}

export interface CloseDiagnostics {
  reason?: string | null
  label?: string | null
  side?: string | null
  schemaMatched?: boolean | null
  /** The branch of the schema that closed the trade. */
  matched?: { key?: string | null; expression?: string | null } | null
  raw?: Record<string, unknown> | null
}

export type Greek = 'delta' | 'gamma' | 'theta' | 'vega' | 'iv'

/** The analysis of the option that the service adds to some events. Scores run from 0 to 100. */
export interface OptionsAnalysis {
  analysis?: {
    signal?: string
    confidence?: string
    buy_score?: Numeric
    sell_score?: Numeric
    suggested_target?: Numeric
    entry_price?: Numeric
    suggested_stop_loss?: Numeric
    risk_reward_ratio?: Numeric
    max_risk?: Numeric
    breakeven_point?: Numeric
  } | null
  greek_analysis?: Partial<Record<`${Greek}_score`, Numeric> & Record<`${Greek}_interpretation`, string>> | null
  market_analysis?: {
    oi_score?: Numeric
    volume_score?: Numeric
    liquidity_score?: Numeric
    market_sentiment?: string
  } | null
}

/** What the bot wrote down at a signal event. Any of it may be missing. */
export interface TradeLogData {
  /** "CE" or "PE". */
  type?: string
  instrumentType?: string
  underlying?: string
  currentRate?: Numeric | null
  cost?: Numeric
  netChange?: Numeric
  targetMinProfit?: Numeric
  targetHalfOfMinProfit?: Numeric
  targetDoubleProfit?: Numeric
  average?: Numeric
  highest?: Numeric
  lowest?: Numeric
  fluctuationPercentage?: Numeric
  marketSpeed?: Numeric
  upTrendCount?: Numeric
  downTrendCount?: Numeric
  upTrend?: boolean
  downTrend?: boolean
  upTrendUnit?: unknown
  downTrendUnit?: unknown
  upUnit?: Numeric
  downUnit?: Numeric
  marketVersion?: MarketVersion | null
  orders?: { openOrder?: LogOrder | null; closeOrder?: LogOrder | null } | null
  onProfitCloseConditions?: CloseConditions | null
  onLossCloseConditions?: CloseConditions | null
  closeDiagnostics?: CloseDiagnostics | null
  closeDecision?: { reason?: string | null; side?: string | null; context?: Record<string, unknown> | null } | null
  breakevenFloor?: Record<string, unknown> | null
  optionsTavrin?: OptionsAnalysis | null
}
