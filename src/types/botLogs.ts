import type { Numeric, PageMeta } from './api'

/** An event that a processing run has caused or noticed about a trade. */
export interface ProcessTradeEvent {
  /** The event's key in the catalogue of trade events. */
  type: string
  data?: { script?: string; trade_id?: number } | null
  timestamp?: string
}

/** A processing run: the service has gone through a bot and its trades once. */
export interface BotProcessLog {
  id: number
  started_at: string
  /** Missing while the run is still going. */
  ended_at?: string | null
  duration_seconds?: Numeric | null
  /** The name of the market data that the run worked on. */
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
