import type { ServesPaths } from '../http/pathRoutes'
import { adminAiChatPaths } from './adminAiChat'
import { mailPaths } from './adminEmails'
import { adminInvestmentPaths } from './adminInvestments'
import { adminNotificationPaths } from './adminNotifications'
import { adminSupportPaths } from './adminSupport'
import { analysisPaths } from './analyses'
import { apiLogPaths } from './apiLogs'
import { backtestPaths } from './backtests'
import { rawLogPaths } from './botLogs'
import { brokerAnalyticsPaths } from './brokerAnalytics'
import { campaignPaths } from './campaigns'
import { contentPaths } from './content'
import { devicePaths } from './devices'
import { documentPaths } from './documents'
import { investmentPaths } from './investments'
import { linkPaths } from './linking'
import { machineConnectionPaths } from './machine'
import { marketFeedPaths } from './marketFeed'
import { notificationPaths } from './notifications'
import { upiReturnPaths } from './payments'
import { platformFilePaths } from './platformFiles'
import { playgroundPaths } from './playgrounds'
import { reportPaths } from './reports'
import { schedulePaths } from './schedule'
import { serviceStatusPaths } from './serviceStatus'
import { sessionPaths } from './session'
import { supervisorPaths } from './supervisor'
import { supportPaths } from './support'
import { telemetryPaths } from './telemetry'
import { userAiChatPaths } from './userAiChat'
import { visitPaths } from './visits'

export const paths: ServesPaths = {
  ...adminAiChatPaths,
  ...adminInvestmentPaths,
  ...adminNotificationPaths,
  ...adminSupportPaths,
  ...analysisPaths,
  ...apiLogPaths,
  ...backtestPaths,
  ...brokerAnalyticsPaths,
  ...campaignPaths,
  ...contentPaths,
  ...devicePaths,
  ...documentPaths,
  ...investmentPaths,
  ...linkPaths,
  ...machineConnectionPaths,
  ...mailPaths,
  ...marketFeedPaths,
  ...notificationPaths,
  ...platformFilePaths,
  ...playgroundPaths,
  ...rawLogPaths,
  ...reportPaths,
  ...schedulePaths,
  ...serviceStatusPaths,
  ...sessionPaths,
  ...supervisorPaths,
  ...supportPaths,
  ...telemetryPaths,
  ...upiReturnPaths,
  ...userAiChatPaths,
  ...visitPaths,
}
