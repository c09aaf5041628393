import type { Numeric } from './api'

export const FAILURE_WINDOWS = ['15m', '30m', '1h', '3h'] as const
export type FailureWindow = (typeof FAILURE_WINDOWS)[number]

/** The results of all checks in the period. */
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

/** The checks of one part of the service. Uptimes are in percent, or null without a check in that time. */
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
  /** Null for the first check. */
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

/** The results of checking the service's parts during the last days. */
export interface ServiceLogAnalytics {
  overview: ServiceLogOverview
  services?: ServiceUptime[]
  dailyStats?: DailyChecks[]
  /** Newest first. */
  recentLogs?: ServiceLog[]
  failureWindows?: FailureWindows
  /** The time of each failed check (`x`) and its duration in seconds (`y`). */
  failureTimeline?: { x: string; y: Numeric }[]
  checkedAt?: string | null
}
