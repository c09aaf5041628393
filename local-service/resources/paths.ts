import type { ServesPaths } from '../http/pathRoutes'
import { adminNotificationPaths } from './adminNotifications'
import { backtestPaths } from './backtests'
import { campaignPaths } from './campaigns'
import { notificationPaths } from './notifications'

export const paths: ServesPaths = {
  ...adminNotificationPaths,
  ...backtestPaths,
  ...campaignPaths,
  ...notificationPaths,
}
