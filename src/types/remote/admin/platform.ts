/*
 * Types the reads behind figures of the whole service. Only the growth and activity series take an
 * argument, a number of days. Results come in `data`, which can be null or absent.
 */
import type {
  ChannelBreakdown,
  DeclinedSignupStats,
  GeoStats,
  OnboardingStats,
  RecentUserRow,
  TodayReport,
  TradeSummary,
  UserActivitySeries,
  UserGrowthSeries,
} from '../../platform'
import type { Data } from '../answers'

/** Requests for figures of the whole service. */
export interface AdminPlatformMethods {
  systemTradeSummary: () => Data<TradeSummary>
  todayReport: () => Data<TodayReport>
  userGrowthStats: (body: { days: number }) => Data<UserGrowthSeries>
  userActivityChart: (body: { days: number }) => Data<UserActivitySeries>
  userOnboardingStats: () => Data<OnboardingStats>
  userChannelBreakdown: () => Data<ChannelBreakdown>
  userGeoStats: () => Data<GeoStats>
  /**
   * The rows are one level deeper, in `users` within `data`.
   */
  recentUsers: () => Data<{ users?: RecentUserRow[] }>
  recentLogins: () => Data<{ users?: RecentUserRow[] }>
  declinedSignupStats: () => Data<DeclinedSignupStats>
}
