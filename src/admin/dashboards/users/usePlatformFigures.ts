import { ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { usePlatformSummary } from '../widgets/usePlatformSummary'

/** The figures of the user dashboard, part by part. */
export function usePlatformFigures() {
  const days = ref(30)
  useKeptChoice('days of users', days)
  const inRange = { choice: () => days.value }
  const { part, ...platform } = usePlatformSummary('Failed to load user dashboard stats')

  const parts = {
    today: part("today's report", () => remoteCall('admin', 'todayReport'), {
      // An answer may leave the lists out: the former ones stay.
      read: (answer, held) => ({
        topProfitUsers: held?.topProfitUsers,
        topLossUsers: held?.topLossUsers,
        ...answer,
      }),
    }),
    growth: part('user growth', () => remoteCall('admin', 'userGrowthStats', { days: days.value }), inRange),
    onboarding: part('onboarding figures', () => remoteCall('admin', 'userOnboardingStats')),
    channels: part('channels', () => remoteCall('admin', 'userChannelBreakdown')),
    places: part('places', () => remoteCall('admin', 'userGeoStats')),
    newest: part('recent users', () => remoteCall('admin', 'recentUsers')),
    logins: part('recent logins', () => remoteCall('admin', 'recentLogins')),
    activity: part('user activity', () => remoteCall('admin', 'userActivityChart', { days: days.value }), inRange),
    declined: part('declined signups', () => remoteCall('admin', 'declinedSignupStats')),
  }
  return { ...platform, days, parts }
}

export type PlatformParts = ReturnType<typeof usePlatformFigures>['parts']
