import type { ActionAnswer } from '../../api'
import type { ActivityRecord, FrontendErrorReport, StoredErrorReport } from '../../system'
import type { LastPaged, PageQuery } from '../answers'

/** What clients tell of their use and their failures, whoever uses them. */
export interface TelemetryPaths {
  'POST /user-activities/batch': (batch: { activities: ActivityRecord[] }) => ActionAnswer
  'POST /frontend-errors': (report: FrontendErrorReport) => ActionAnswer
  'GET /admin/frontend-errors': (query: PageQuery & { search?: string }) => LastPaged<StoredErrorReport> & {
    total?: number
  }
}
