import { ref, shallowRef, watch } from 'vue'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import type { MarketTimeLogSeries, TimeRange } from '@/types/market'

/**
 * Loads the indices' prices over a chosen part of the day. Until a newly chosen part has arrived, the former one stays.
 * If it fails to load, the choice goes back to what is shown.
 */
export function useRangeSeries() {
  const auth = useAuthStore()
  const range = ref<TimeRange>('15min')
  useKeptChoice('range of index prices', range)
  const series = shallowRef<Record<string, MarketTimeLogSeries>>({})
  const begin = newestOnly()
  let shown: TimeRange | undefined

  async function loadIndexSeries(): Promise<void> {
    const isNewest = begin()
    const asked = range.value
    const found = await auth.fetchMarketIndexTimeLogs(asked)
    if (!isNewest()) return
    if (Object.keys(found).length) {
      shown = asked
      series.value = { ...series.value, ...found }
    } else if (shown && shown !== asked) {
      range.value = shown
      notify('negative', 'The index prices could not be loaded')
    }
  }
  watch(range, loadIndexSeries)

  return { range, series, loadIndexSeries }
}
