import type { Numeric } from './api'

/** A user as the staff screens see one. Any field but the id may be missing or null. */
export interface UserRecord {
  id: number
  name?: string | null
  email?: string | null
  /** Stand in for the two above where these are missing. */
  userName?: string | null
  userEmail?: string | null
  role?: Numeric
  /** Signs in with it. */
  channel?: string | null
  /** Name or two-letter code. */
  country?: string | null
  locked?: boolean
  is_beta?: boolean
  inactiveForWeek?: boolean
  telegram_id?: Numeric | null
  created_at?: string | null
  last_login_at?: string | null
  /** Whether the account is approved. */
  status?: string | null
  subscription?: { plan?: { id: number; name: string; cost: Numeric } | null } | null
  /** Percent. */
  onboardingProgress?: Numeric
  tradeStats?: { totalTrades?: Numeric; profitTrades?: Numeric; lossTrades?: Numeric; totalPnL?: Numeric }
  botStats?: { totalBots?: Numeric; activeBots?: Numeric }
  bots?: unknown[]
}

/** Somebody whose account waits for a decision. */
export type PendingUser = Pick<UserRecord, 'id' | 'name' | 'email' | 'telegram_id' | 'status' | 'created_at'>

/** Whether there is one, or that there is none. */
type Presence = 'has' | 'none'

/** What the list of users can be narrowed by. */
export interface UserFilters {
  search?: string
  role?: number
  planId?: number
  planType?: 'free' | 'paid'
  locked?: boolean
  inactiveForWeek?: boolean
  pnlFilter?: 'profit' | 'loss' | 'neutral'
  /** Steps done, of eight. */
  onboarding?: string
  activeBots?: Presence
  liveBots?: Presence
  hasTrades?: Presence
  liveTrades?: Presence
  todayTrades?: Presence
  activeUser?: Presence
  activeToday?: Presence
  /** Bounds in percent. */
  winRate?: string
  sortBy?: string
  sortOrder?: 'asc' | 'desc'
}
