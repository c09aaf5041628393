import type { ReportKey, Reports } from '../../report'

/** Of what narrows a report, only what is set travels. */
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
  /** Told to staff, of everybody. */
  'GET /admin/reports/:key': (query: ReportQuery) => Reports[ReportKey]
}
