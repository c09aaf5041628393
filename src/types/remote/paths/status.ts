import type { ServiceLogAnalytics } from '../../serviceLogs'
import type { ServiceStatusReport } from '../../serviceStatus'

/** What the service says of itself. */
export interface ServiceStatusPaths {
  'GET /service-status': () => ServiceStatusReport
  'GET /admin/service-status': () => ServiceStatusReport
  'GET /admin/service-log-analytics': (query: { days: number }) => ServiceLogAnalytics
}
