import type { Numeric } from './api'

/** What bots were suggested on a market at one moment. */
export interface MarketRationLog {
  id: number
  bots_types_id?: number | string
  bot_type?: { name?: string } | null
  bot?: { name?: string } | null
  total_suggested?: Numeric
  positive_count?: Numeric
  created_at?: string | null
  /** Percentages of calls and puts, by market. */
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
  /** How many logs it has. */
  count?: Numeric
}

/** The totals stand in `summary` or beside the markets. */
export interface RationStatistics extends RationTotals {
  summary?: RationTotals | null
  ce_pe_by_market?: Record<string, MarketRation | null> | null
}
