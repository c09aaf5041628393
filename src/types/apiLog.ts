import type { Numeric, PageMeta } from './api'
import type { BotProcessLog, ProcessTradeEvent } from './botLogs'

/** One fetch of market data from the feed. `market_version` names the data that came back. */
export interface ApiLog {
  id: number
  date?: string | null
  time?: string | null
  market_version?: string | null
}

export interface ApiLogMeta extends PageMeta {
  available_market_versions?: string[]
}

/** What a bot's run has done or noticed about a trade, with the instrument as the service names it. */
export interface ApiLogEvent extends Pick<ProcessTradeEvent, 'type'> {
  data?: {
    derivative_name?: string | null
    derivative_name_short?: string | null
    /** The full name of the instrument, with further parts after each "|". */
    script?: string | null
    derivatives_id?: number | null
    trade_id?: number | null
  } | null
}

/** A bot's run on the data of one market version. */
export interface ApiLogRun extends Pick<BotProcessLog, 'id' | 'duration_seconds' | 'trade_events_count'> {
  bot_name?: string
  user_name?: string
  bots_id: number
  started_at?: string | null
  trade_events?: ApiLogEvent[]
}

/** A market version with its data and the runs of bots on it. */
export interface ApiLogDetail extends Omit<ApiLog, 'id'> {
  /** The instruments that the feed was asked for. */
  scripts?: unknown
  data?: unknown
  bot_logs_count?: Numeric
  bot_logs?: ApiLogRun[]
}
