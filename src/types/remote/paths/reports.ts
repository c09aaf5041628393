import type { ReportKey, Reports } from '../../report'

/** The filters of a report. Only those that are set are sent. */
export type ReportQuery = Partial<
  Record<
    | 'botId'
    | 'botTypes'
    | 'dateFor'
    | 'derivativesId'
    | 'isLive'
    | 'market'
    | 'month'
    | 'tradeDateFrom'
    | 'tradeDateTo'
    | 'userId',
    string | number | boolean | string[] | null
  >
>

export interface ReportPaths {
  'GET /reports': () => { reports?: { key: string }[] }
  'GET /reports/:key': (query: ReportQuery) => Reports[ReportKey]
  /** For staff: the report covers all users. */
  'GET /admin/reports/:key': (query: ReportQuery) => Reports[ReportKey]
}
