import type { Numeric, PageMeta } from './api'

/** Something that a processing run did or noticed about a trade. */
export interface ProcessTradeEvent {
  /** A key of the trade event catalogue. */
  type: string
  data?: { script?: string; trade_id?: number } | null
  timestamp?: string
}

/** One pass of the service over a bot. */
export interface BotProcessLog {
  id: number
  started_at: string
  /** Empty while it is still going. */
  ended_at?: string | null
  duration_seconds?: Numeric | null
  /** The market data that it worked on. */
  market_version?: string | null
  trade_events_count: number
  trade_events?: ProcessTradeEvent[]
}

export interface ProcessLogMeta extends PageMeta {
  min_duration_seconds?: Numeric | null
  max_duration_seconds?: Numeric | null
  available_dates?: string[]
  available_market_versions?: string[]
}
