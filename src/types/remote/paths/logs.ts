import type { ApiLog, ApiLogDetail, ApiLogMeta } from '../../apiLog'
import type { Data, PageQuery } from '../answers'

export interface ApiLogQuery extends PageQuery {
  market_version?: string
  date_from?: string
  date_to?: string
  withEventsOnly?: boolean
}

/** Requests about the market data that the service has fetched, and the runs of bots on it. */
export interface ApiLogPaths {
  'GET /api-logs': (query: ApiLogQuery) => Data<ApiLog[]> & { meta?: ApiLogMeta }
  'GET /api-logs/by-market-version/:version': (query: {
    withData: boolean
    withBotLogs: boolean
    withEventsOnly: boolean
  }) => ApiLogDetail
}

export interface RawLogPaths {
  'GET /bot/:id/raw-logs': (query: { limit: number }) => Data<unknown[]> & { meta?: { total?: number } }
}
