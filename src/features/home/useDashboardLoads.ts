import { computed, onBeforeMount, ref } from 'vue'
import { useLoad } from '@/shared/loads/useLoad'
import { useAuthStore } from '@/stores/authStore'
import { busyFlag } from '@/stores/busyFlag'
import { useOnboardingStore } from '@/stores/onboardingStore'
import { useAutoRefresh } from '@/stores/useAutoRefresh'
import { fetchDailyPnl, noDailyPnl } from './dailyPnl'
import { useRangeSeries } from './widgets/market/useRangeSeries'

interface DashboardOptions {
  /** What this dashboard shows beside the account, the indices and the daily P&L. */
  own: (() => unknown)[]
  /** Asked at first and whenever the phone app comes back. */
  seldom?: () => unknown
  /** The period of the account's summary. */
  period?: () => 'today' | undefined
}

/** What both dashboards load of an account, and how they keep it up to date while the market is open. */
export function useDashboardLoads({ own, seldom, period = () => 'today' }: DashboardOptions) {
  const auth = useAuthStore()

  const isMarketOpen = computed(() => Boolean(auth.AccountSnapshot?.isMarketOpen))
  /** When the summary was last replaced by a refresh; the last one may have failed without leaving any. */
  const updatedAt = ref<Date>()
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

  // Before the cards of the page, which take what it asks for.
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
