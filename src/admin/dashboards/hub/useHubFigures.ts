import { ref, watch } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { isEmpty, knownFields, noChoice, usePlatformSummary } from '../widgets/usePlatformSummary'
import { useFigures } from '../widgets/useFigures'
import { countQueues } from './queues'

/**
 * Loads the running P&L. Its points come in a `data` within the answer's `data`, and `answerFields` would take that
 * list for the whole answer. As `points` they are a member like any other.
 */
async function fetchRunningPnl() {
  const { data: result } = await remoteCall('admin', 'cumulativePnl', { days: 30 })
  return { data: { points: result?.data } }
}

/** The figures of the admin dashboard, part by part. */
export function useHubFigures() {
  const growthDays = ref(30)
  useKeptChoice('days of user growth', growthDays)
  const { part, ...platform } = usePlatformSummary('Failed to load admin dashboard stats')

  const parts = {
    daily: part('daily reports', () => remoteCall('admin', 'dailyReports', { days: 7 })),
    weekly: part('weekly reports', () => remoteCall('admin', 'weeklyReports', { weeks: 3 })),
    extremes: part('the best and the worst day', () => remoteCall('admin', 'maxProfitLossDays', { days: 30 })),
    cumulative: part('cumulative P&L', fetchRunningPnl),
    cepe: part('CE and PE trades', () => remoteCall('admin', 'cePeTypeWisePnl')),
    activity: part('trade activity', () => remoteCall('admin', 'tradeActivityMetrics')),
    today: part("today's report", () => remoteCall('admin', 'todayReport'), {
      read: (answer, held) => (isEmpty(answer) && held ? held : answer),
    }),
    growth: part('user growth', () => remoteCall('admin', 'userGrowthStats', { days: growthDays.value }), {
      choice: () => growthDays.value,
    }),
    onboarding: part('onboarding figures', () => remoteCall('admin', 'userOnboardingStats')),
    channels: part('channels', () => remoteCall('admin', 'userChannelBreakdown')),
    purchases: part('plan purchases', () => remoteCall('admin', 'adminPlansPurchaseGraph', { days: 30 })),
    open: part('open positions', () => remoteCall('admin', 'currentOpenTradesStatus'), {
      when: ({ isMarketOpen }) => Boolean(isMarketOpen),
    }),
  }

  const queues = useFigures(
    noChoice,
    async () => countQueues(knownFields(await remoteCall('admin', 'adminQueueWorkersWorkload', { data: {} }))),
    { immediate: false, label: 'Failed to load queue manager summary' },
  )
  // The queues load once the first summary has come or failed: they don't depend on it.
  watch(
    () => platform.summary.loading,
    () => queues.load(),
    { once: true },
  )

  const refresh = () => Promise.all([platform.refresh(), queues.load()])
  return { ...platform, growthDays, parts, queues, refresh }
}

export type HubParts = ReturnType<typeof useHubFigures>['parts']
