import type { Numeric } from './api'
import type { BotBreakdown } from './fleet'
import type { SessionUser } from './session'

/** Figures of the whole service since its start. Money in rupees, rates in percent. */
export interface TradeSummary {
  totalUsers: Numeric
  /** Users who have signed in during the last 7 days. */
  activeUsers: Numeric
  /** Users with a bot that is switched on. */
  activeBotUsers: Numeric
  inactiveUsers: Numeric
  /** Users who have joined during the last 7 days. */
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
  /** Written without a minus. */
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

/** The number of users or bots that have traded today, by their result. */
export interface TodayCounts {
  total: Numeric
  inProfit: Numeric
  inLoss: Numeric
  winRate: Numeric
}

export interface TodaysBots extends TodayCounts {
  breakeven: Numeric
  /** Bots that are switched on and have not traded today. */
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

/** The numbers of new users, with one figure for each label. */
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

/** One part of a total. */
export interface Share {
  label: string
  count: Numeric
  percentage: Numeric
}

export interface ChannelBreakdown {
  channels: Share[]
  total: Numeric
}

/** The places where users with active bots live. */
export interface GeoStats {
  cities: Share[]
  states: Share[]
  total: Numeric
}

/** A person whom the service did not allow to sign up. */
export interface DeclinedSignup {
  id: number
  name?: string | null
  email?: string | null
  /** The channel through which the person tried to sign up. */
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
