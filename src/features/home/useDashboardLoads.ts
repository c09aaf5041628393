import { computed, onBeforeMount, ref } from 'vue'
import { useLoad } from '@/shared/loads/useLoad'
import { useAuthStore } from '@/stores/authStore'
import { busyFlag } from '@/stores/busyFlag'
import { useOnboardingStore } from '@/stores/onboardingStore'
import { useAutoRefresh } from '@/stores/useAutoRefresh'
import { fetchDailyPnl, noDailyPnl } from './dailyPnl'
import { useRangeSeries } from './widgets/market/useRangeSeries'

interface DashboardOptions {
  /** The loads that only this dashboard has, beside the account, the indices and the daily P&L. */
  own: (() => unknown)[]
  /** A load for the opening and for returns to the phone app, but not for regular refreshes. */
  seldom?: () => unknown
  /** The period that the account's summary is asked for. */
  period?: () => 'today' | undefined
}

/** Loads what both dashboards show of an account, and keeps it up to date while the market is open. */
export function useDashboardLoads({ own, seldom, period = () => 'today' }: DashboardOptions) {
  const auth = useAuthStore()

  const isMarketOpen = computed(() => Boolean(auth.AccountSnapshot?.isMarketOpen))
  /** When a refresh last replaced the summary. */
  const updatedAt = ref<Date>()
  /** Whether the last load of the summary failed while none was there before. */
  const hasFailed = ref(false)

  async function loadSnapshot(): Promise<boolean> {
    const isLoaded = await auth.fetchDashboard(period())
    if (isLoaded) updatedAt.value = new Date()
    hasFailed.value = !auth.AccountSnapshot
    return isLoaded
  }

  const { range, series, loadIndexSeries } = useRangeSeries()
  const {
    data: report,
    loading: isReportLoading,
    failed: reportFailed,
    load: loadReport,
  } = useLoad(fetchDailyPnl, {
    initial: noDailyPnl,
    immediate: false,
    label: 'Error loading dashboard daily P&L report:',
    failureText: 'Your daily P&L could not be loaded',
  })

  const loads = [loadSnapshot, loadIndexSeries, loadReport, ...own]
  const loadAll = () => Promise.all(loads.map((load) => load()))

  const refreshing = ref(false)
  const whileRefreshing = busyFlag(refreshing)

  const { refresh, start } = useAutoRefresh(loads, {
    isMarketOpen: () => isMarketOpen.value,
    onResume: () => Promise.all([loadAll(), seldom?.()]),
  })

  // Begins before the page's cards are mounted: they take the answers to these requests.
  onBeforeMount(() => {
    if (!auth.isUserLoggedIn) return
    void whileRefreshing(refresh)
    void useOnboardingStore().fetchOnboardingStatus()
    void seldom?.()
    start()
  })

  return {
    isMarketOpen,
    updatedAt,
    hasFailed,
    range,
    series,
    report,
    isReportLoading,
    reportFailed,
    refreshing,
    reload: () => whileRefreshing(loadAll),
  }
}
