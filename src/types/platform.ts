import type { Numeric } from './api'
import type { BotBreakdown } from './fleet'
import type { SessionUser } from './session'

/** The service as a whole, since its start. Money in rupees, rates in percent. */
export interface TradeSummary {
  totalUsers: Numeric
  /** Signed in during the last 7 days. */
  activeUsers: Numeric
  /** With a bot that is switched on. */
  activeBotUsers: Numeric
  inactiveUsers: Numeric
  /** Joined during the last 7 days. */
  newUsers7d: Numeric
  paidPlanUsers: Numeric
  totalBots: Numeric
  totalTrades: Numeric
  profitTrades: Numeric
  lossTrades: Numeric
  breakevenTrades: Numeric
  openTradesCount: Numeric
  totalPnl: Numeric
  totalProfit: Numeric
  /** Told without a sign. */
  totalLoss: Numeric
  totalBrokerage: Numeric
  averagePnlPerTrade: Numeric
  winRate: Numeric
  isMarketOpen: boolean
  botBreakdown: Partial<BotBreakdown> | null
  topUser: TopPerformer | null
  topBot: TopPerformer | null
  topDerivative: TopPerformer | null
  topMarket: TopPerformer | null
}

export interface TopPerformer {
  name: string
  totalTrades: Numeric
  totalPnl: Numeric
}

/** How many traded today, and how it went for them. */
export interface TodayCounts {
  total: Numeric
  inProfit: Numeric
  inLoss: Numeric
  winRate: Numeric
}

export interface TodaysBots extends TodayCounts {
  breakeven: Numeric
  /** Switched on, without a trade. */
  noTrade: Numeric
  totalPnl: Numeric
}

export interface TodaysTrades {
  total: Numeric
  profit: Numeric
  loss: Numeric
  breakeven: Numeric
  totalPnl: Numeric
}

export interface TodaysMarket extends Omit<TodaysTrades, 'breakeven'> {
  name: string
  winRate: Numeric
}

export interface DayLeader {
  userId: number
  name: string
  totalTrades: Numeric
  totalPnl: Numeric
}

export interface TodayReport {
  trades: Partial<TodaysTrades> | null
  users: Partial<TodayCounts> | null
  bots: Partial<TodaysBots> | null
  markets: Record<string, TodaysMarket> | null
  topProfitUsers: DayLeader[]
  topLossUsers: DayLeader[]
}

/** New users, one figure for each label. */
export interface UserGrowthSeries {
  labels: string[]
  counts: Numeric[]
  emailCounts: Numeric[]
  googleCounts: Numeric[]
  telegramCounts: Numeric[]
  activeBotCounts: Numeric[]
}

export interface UserActivitySeries {
  labels: string[]
  loginCounts: Numeric[]
  signupCounts: Numeric[]
  tradeCounts: Numeric[]
}

export interface OnboardingStats {
  completionRate: Numeric
  totalCompleted: Numeric
  totalPending: Numeric
  steps: { name: string; completed: Numeric; pending: Numeric }[]
}

/** A part of a whole. */
export interface Share {
  label: string
  count: Numeric
  percentage: Numeric
}

export interface ChannelBreakdown {
  channels: Share[]
  total: Numeric
}

/** Where the users with active bots live. */
export interface GeoStats {
  cities: Share[]
  states: Share[]
  total: Numeric
}

/** Somebody whom the service did not let sign up. */
export interface DeclinedSignup {
  id: number
  name?: string | null
  email?: string | null
  /** The sign-up channel. */
  source?: string | null
  ip_address?: string | null
  city?: string | null
  country?: string | null
  created_at?: string | null
}

export interface DeclinedSignupStats {
  totalDeclined: Numeric
  todayDeclined: Numeric
  recentDeclined: DeclinedSignup[]
  countryCounts: { country: string; count: Numeric }[]
}

export interface RecentUserRow extends Pick<
  SessionUser,
  'name' | 'email' | 'created_at' | 'locked' | 'telegram_id' | 'google_id' | 'country'
> {
  id: number
  status?: string | null
  has_bots?: boolean
  onboarding_total?: Numeric
  onboarding_progress_percentage?: Numeric
  last_login_at?: string | null
}
