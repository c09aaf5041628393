/*
 * Types the request for one bot's process logs, page by page. Dates, version, event type and
 * durations are optional filters, and `meta` comes beside the rows.
 */
import type { BotProcessLog, ProcessLogMeta } from '../botLogs'
import type { Data } from './answers'

export interface ProcessLogArgs {
  botId: number
  page: number
  per_page: number
  with_events: boolean
  date_from?: string
  date_to?: string
  market_version?: string
  event_type?: string
  duration_min?: number
  duration_max?: number
}

export interface BotLogMethods {
  /** Staff may ask for the bot of any user. */
  botProcessLogs: (body: ProcessLogArgs) => Data<BotProcessLog[]> & { meta?: ProcessLogMeta }
}
