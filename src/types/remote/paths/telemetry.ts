/*
 * Types the sending of activity batches and single error reports, and the paged list in which
 * staff search the stored errors.
 */
import type { ActionAnswer } from '../../api'
import type { ActivityRecord, FrontendErrorReport, StoredErrorReport } from '../../system'
import type { LastPaged, PageQuery } from '../answers'

/** Reports of every client about its use and its errors. */
export interface TelemetryPaths {
  'POST /user-activities/batch': (batch: { activities: ActivityRecord[] }) => ActionAnswer
  'POST /frontend-errors': (report: FrontendErrorReport) => ActionAnswer
  'GET /admin/frontend-errors': (query: PageQuery & { search?: string }) => LastPaged<StoredErrorReport> & {
    /**
     * May be missing, so paging can't depend on it.
     */
    total?: number
  }
}
