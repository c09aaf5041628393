import type { ApiLog } from '../../apiLog'
import type { EmailLogEntry } from '../../emailLog'
import type { Data, Paged } from '../answers'

export interface EmailLogPage {
  items?: EmailLogEntry[] | null
  current_page?: number
  last_page?: number
  total?: number
}

/** Days are written year-month-day. */
export interface ApiLogFilters {
  date?: string
  from?: string
  to?: string
}

interface ApiLogArgs extends ApiLogFilters {
  per_page: number
  page: number
  sort_by: string | null
  sort_desc: 'asc' | 'desc'
}

/** Requests about the mails that the service has sent, and the market data that it has fetched. */
export interface AdminLogMethods {
  /** The page is in `data`, or is the answer itself. */
  adminEmailLogsList: (body: { page: number; per_page: number; type?: string }) => Data<EmailLogPage> & EmailLogPage
  adminApiLogsList: (body: ApiLogArgs) => Paged<ApiLog>
  adminApiLogsAvailableDates: () => { dates?: string[] | null }
}
