import type { ServesPaths } from '../http/pathRoutes'
import { mailPaths } from './adminEmails'
import { adminNotificationPaths } from './adminNotifications'
import { analysisPaths } from './analyses'
import { backtestPaths } from './backtests'
import { campaignPaths } from './campaigns'
import { documentPaths } from './documents'
import { errorReportPaths } from './errorReports'
import { machineConnectionPaths } from './machine'
import { marketFeedPaths } from './marketFeed'
import { notificationPaths } from './notifications'
import { platformFilePaths } from './platformFiles'
import { schedulePaths } from './schedule'
import { supervisorPaths } from './supervisor'

export const paths: ServesPaths = {
  ...adminNotificationPaths,
  ...analysisPaths,
  ...backtestPaths,
  ...campaignPaths,
  ...documentPaths,
  ...errorReportPaths,
  ...machineConnectionPaths,
  ...mailPaths,
  ...marketFeedPaths,
  ...notificationPaths,
  ...platformFilePaths,
  ...schedulePaths,
  ...supervisorPaths,
}
