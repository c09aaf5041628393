import type { Numeric } from './api'

/** A user as staff see one. Any field but the id may be missing or null. */
export interface UserRecord {
  id: number
  name?: string | null
  email?: string | null
  /** Used where `name` or `email` is missing. */
  userName?: string | null
  userEmail?: string | null
  role?: Numeric
  /** The way in which the user signs in. */
  channel?: string | null
  /** The country's name or its two-letter code. */
  country?: string | null
  locked?: boolean
  is_beta?: boolean
  inactiveForWeek?: boolean
  telegram_id?: Numeric | null
  created_at?: string | null
  last_login_at?: string | null
  /** Tells whether staff have approved the account. */
  status?: string | null
  subscription?: { plan?: { id: number; name: string; cost: Numeric } | null } | null
  /** In percent. */
  onboardingProgress?: Numeric
  tradeStats?: { totalTrades?: Numeric; profitTrades?: Numeric; lossTrades?: Numeric; totalPnL?: Numeric }
  botStats?: { totalBots?: Numeric; activeBots?: Numeric }
  bots?: unknown[]
}

/** A user whose account staff have yet to approve or reject. */
export type PendingUser = Pick<UserRecord, 'id' | 'name' | 'email' | 'telegram_id' | 'status' | 'created_at'>

/** "has" finds users with at least one of these records, "none" those without any. */
type Presence = 'has' | 'none'

/** The filters of the staff's list of users. */
export interface UserFilters {
  search?: string
  role?: number
  planId?: number
  planType?: 'free' | 'paid'
  locked?: boolean
  inactiveForWeek?: boolean
  pnlFilter?: 'profit' | 'loss' | 'neutral'
  /** The number of onboarding steps that the user has completed, of eight. */
  onboarding?: string
  activeBots?: Presence
  liveBots?: Presence
  hasTrades?: Presence
  liveTrades?: Presence
  todayTrades?: Presence
  activeUser?: Presence
  activeToday?: Presence
  /** A range in percent. */
  winRate?: string
  sortBy?: string
  sortOrder?: 'asc' | 'desc'
}
