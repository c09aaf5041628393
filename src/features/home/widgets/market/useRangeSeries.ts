import { ref, shallowRef, watch } from 'vue'
import { newestOnly } from '@/shared/sessionGuard'
import { useAuthStore } from '@/stores/authStore'
import type { MarketTimeLogSeries, TimeRange } from '@/types/market'

/** The indices' prices over a chosen part of the day. Until a newly chosen one has arrived, the former one stays. */
export function useRangeSeries() {
  const auth = useAuthStore()
  const range = ref<TimeRange>('15min')
  const series = shallowRef<Record<string, MarketTimeLogSeries>>({})
  const begin = newestOnly()

  async function loadIndexSeries(): Promise<void> {
    const isNewest = begin()
    const found = await auth.fetchMarketIndexTimeLogs(range.value)
    if (isNewest()) series.value = { ...series.value, ...found }
  }
  watch(range, loadIndexSeries)

  return { range, series, loadIndexSeries }
}
