import type { ActionAnswer } from '../../api'
import type { FrontendErrorReport, StoredErrorReport } from '../../system'
import type { LastPaged, PageQuery } from '../answers'

/** What has failed in clients. */
export interface ErrorReportPaths {
  'POST /frontend-errors': (report: FrontendErrorReport) => ActionAnswer
  'GET /admin/frontend-errors': (query: PageQuery & { search?: string }) => LastPaged<StoredErrorReport> & {
    total?: number
  }
}
