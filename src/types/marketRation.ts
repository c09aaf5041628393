import type { Numeric } from './api'

/** What was suggested to bots on a market at one time. */
export interface MarketRationLog {
  id: number
  bots_types_id?: number | string
  bot_type?: { name?: string } | null
  bot?: { name?: string } | null
  total_suggested?: Numeric
  positive_count?: Numeric
  created_at?: string | null
  /** The percentages of calls and puts, by market. */
  data?: Record<string, { ce?: Numeric; pe?: Numeric } | null> | null
}

export interface RationTotals {
  total_logs?: Numeric
  total_suggested?: Numeric
  total_positive?: Numeric
  /** In percent. */
  positive_ratio?: Numeric
}

export interface MarketRation {
  name: string
  ce?: Numeric
  pe?: Numeric
  /** The number of logs for this market. */
  count?: Numeric
}

/** The totals come in `summary` or beside it. */
export interface RationStatistics extends RationTotals {
  summary?: RationTotals | null
  ce_pe_by_market?: Record<string, MarketRation | null> | null
}
