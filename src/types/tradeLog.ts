import type { Numeric } from './api'

/** The name of one snapshot of market data. Nothing can be read from the name itself. */
export type MarketVersion = string

/** An event in the life of a trade. Later events have higher ids. */
export interface TradeLog {
  id?: number
  type?: string
  /** How often the event has occurred: repeats share one entry. Missing means once. */
  count?: Numeric
  message?: string
  createdAt?: string
  createdAtDate?: string
  createdAtTime?: string
  time?: string
  marketVersion?: MarketVersion | null
  /** The bot's notes about the event. Most events have them one level deeper, in `script`. */
  data?: (TradeLogData & { script?: TradeLogData | null }) | null
}

interface LogOrder {
  profitAndLoss?: Numeric | null
}

/** The strategy's rules for closing a trade, and which of them the bot found to be met. */
export interface CloseConditions {
  schema?: unknown
  conditionsMet?: Record<string, unknown> | null
}

export interface CloseDiagnostics {
  reason?: string | null
  label?: string | null
  side?: string | null
  schemaMatched?: boolean | null
  /** The branch of the rules that led to closing the trade. */
  matched?: { key?: string | null; expression?: string | null } | null
  raw?: Record<string, unknown> | null
}

export type Greek = 'delta' | 'gamma' | 'theta' | 'vega' | 'iv'

/** The service's analysis of the option, which comes with some events. Scores range from 0 to 100. */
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

/** The bot's notes about an event. Any of them may be missing. */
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
