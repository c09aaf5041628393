import type { ApiLog, ApiLogDetail, ApiLogMeta } from '../../apiLog'
import type { Data, PageQuery } from '../answers'

export interface ApiLogQuery extends PageQuery {
  market_version?: string
  date_from?: string
  date_to?: string
  withEventsOnly?: boolean
}

/** What the service has fetched of the market, and what bots made of it. */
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
