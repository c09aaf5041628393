import type { ServiceLogAnalytics } from '../../serviceLogs'
import type { ServiceStatusReport } from '../../serviceStatus'

/** Requests about the state of the service's parts. */
export interface ServiceStatusPaths {
  'GET /service-status': () => ServiceStatusReport
  'GET /admin/service-status': () => ServiceStatusReport
  'GET /admin/service-log-analytics': (query: { days: number }) => ServiceLogAnalytics
}
