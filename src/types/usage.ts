import type { Numeric } from './api'
import type { PathCount } from './visits'

/** An activity of a user in the client, as staff see it. */
export interface UserActivity {
  id: number
  user_id?: number | null
  user?: { name?: string } | null
  type?: string
  path?: string
  data?: Record<string, unknown> | null
  occurred_at?: string
}

/** A page of activities. Unlike in other lists, its place stands beside the rows instead of in `meta`. */
export interface UserActivityPage {
  data?: UserActivity[]
  total?: Numeric
  current_page?: Numeric
  per_page?: Numeric
}

interface Who {
  userId?: number
  userName?: string
  userEmail?: string
}

export interface UserCount extends Who {
  count?: Numeric
}

export interface UpgradeVisitor extends Who {
  visitCount?: Numeric
  lastVisitedAtRelative?: string
}

interface DayCount {
  dateLabel: string
  count?: Numeric
}

/** Figures about how people use the client. Any part may be missing. */
export interface UiDashboardData {
  userActivities?: {
    summary?: { totalActivities?: Numeric; activitiesToday?: Numeric; uniqueUsersTracked?: Numeric }
    typeDistribution?: { type?: string | null; count?: Numeric }[]
    dailyTrend?: DayCount[]
    hourlyPageStacks?: { categories?: Numeric[]; series?: { name?: string | null; data?: Numeric[] }[] }
    topPages?: PathCount[]
    topUsers?: UserCount[]
    recentEventUsers?: (Who & {
      latestType?: string
      latestPath?: string
      totalActivities?: Numeric
      latestOccurredAtRelative?: string
    })[]
  }
  botModifications?: {
    summary?: {
      totalModifications?: Numeric
      modificationsToday?: Numeric
      uniqueBotsModified?: Numeric
      uniqueUsersModifying?: Numeric
    }
    dailyTrend?: DayCount[]
    /** One entry for each day of `dailyTrend`. */
    dailyUserCounts?: { uniqueUsers?: Numeric }[]
    topChangedFields?: { field?: string | null; count?: Numeric }[]
    topUsers?: UserCount[]
    topBots?: { botId?: number; botName?: string; userName?: string; count?: Numeric }[]
    userModificationActivity?: (Who & {
      totalModifications?: Numeric
      modifiedBots?: Numeric
      latestModificationAtRelative?: string
    })[]
  }
  planUpgrade?: { visitors?: UpgradeVisitor[]; recentVisitors?: UpgradeVisitor[]; totalVisits?: Numeric }
  /** Sent in place of the figures if the service could not work them out. */
  error?: unknown
  message?: string
}
