import type { ServesPaths } from '../http/pathRoutes'
import { mailPaths } from './adminEmails'
import { adminNotificationPaths } from './adminNotifications'
import { adminSupportPaths } from './adminSupport'
import { analysisPaths } from './analyses'
import { backtestPaths } from './backtests'
import { brokerAnalyticsPaths } from './brokerAnalytics'
import { campaignPaths } from './campaigns'
import { contentPaths } from './content'
import { documentPaths } from './documents'
import { errorReportPaths } from './errorReports'
import { machineConnectionPaths } from './machine'
import { marketFeedPaths } from './marketFeed'
import { notificationPaths } from './notifications'
import { platformFilePaths } from './platformFiles'
import { playgroundPaths } from './playgrounds'
import { schedulePaths } from './schedule'
import { serviceStatusPaths } from './serviceStatus'
import { supervisorPaths } from './supervisor'
import { supportPaths } from './support'
import { visitPaths } from './visits'

export const paths: ServesPaths = {
  ...adminNotificationPaths,
  ...adminSupportPaths,
  ...analysisPaths,
  ...backtestPaths,
  ...brokerAnalyticsPaths,
  ...campaignPaths,
  ...contentPaths,
  ...documentPaths,
  ...errorReportPaths,
  ...machineConnectionPaths,
  ...mailPaths,
  ...marketFeedPaths,
  ...notificationPaths,
  ...platformFilePaths,
  ...playgroundPaths,
  ...schedulePaths,
  ...serviceStatusPaths,
  ...supervisorPaths,
  ...supportPaths,
  ...visitPaths,
}
