import type { Numeric } from './api'

export const FAILURE_WINDOWS = ['15m', '30m', '1h', '3h'] as const
export type FailureWindow = (typeof FAILURE_WINDOWS)[number]

/** What all checks of the period came to. */
export interface ServiceLogOverview {
  totalServices: Numeric
  onlineNow: Numeric
  offlineNow: Numeric
  totalLogs: Numeric
  totalUp: Numeric
  totalDown: Numeric
  incidents7d: Numeric
  statusChanges7d: Numeric
  recentDown24h: Numeric
}

/** A service's checks. Uptimes are in percent, null without a check in that time. */
export interface ServiceUptime {
  id: Numeric
  name: string
  key: string
  currentStatus: boolean
  totalLogs: Numeric
  upCount: Numeric
  downCount: Numeric
  uptime24h: Numeric | null
  uptime7d: Numeric | null
  uptimeOverall: Numeric | null
  avgLatencySeconds: Numeric | null
  maxLatencySeconds: Numeric | null
  lastTouchedHuman?: string | null
}

export interface DailyChecks {
  /** Year-month-day. */
  date?: string | null
  up: Numeric
  down: Numeric
}

export interface ServiceLog {
  id: Numeric
  serviceName: string
  status: boolean
  /** null for a service's first check. */
  previousStatus: boolean | null
  latencySeconds: Numeric | null
  touchedAtHuman?: string | null
  createdAt: string
}

export interface FailedCheck {
  id: Numeric
  serviceName: string
  latencySeconds: Numeric | null
  createdAtHuman?: string | null
  createdAt: string
}

export type FailureWindows = Partial<Record<FailureWindow, { total?: Numeric; events?: FailedCheck[] }>>

/** How the service's parts have done in the checks of the last days. */
export interface ServiceLogAnalytics {
  overview: ServiceLogOverview
  services?: ServiceUptime[]
  dailyStats?: DailyChecks[]
  /** Latest first. */
  recentLogs?: ServiceLog[]
  failureWindows?: FailureWindows
  /** When a check failed, and after how many seconds. */
  failureTimeline?: { x: string; y: Numeric }[]
  checkedAt?: string | null
}
