import { computed } from 'vue'
import { toNumber } from '@/shared/formats/formatters'
import { useLoad } from '@/shared/loads/useLoad'
import type { MarketKey } from '@/types/market'
import { pricedPoints } from '../../widgets/market/timeLogs'
import { fetchIndexSeries } from '../indexSeries'

const POINTS = 60

/** The last prices of each market. The service has them for some markets only. */
export function useMarketSparklines() {
  const { data, loading, failed, load } = useLoad(() => fetchIndexSeries('15min'), {
    initial: {},
    immediate: false,
    onFailure: 'empty',
    label: 'Failed to load sparklines',
  })
  return {
    loading: computed(() => loading.value && !failed.value && !Object.keys(data.value).length),
    sparklineOf: (key: MarketKey) =>
      pricedPoints(data.value[key])
        .slice(-POINTS)
        .map(({ ltp }) => toNumber(ltp)),
    load: () => (loading.value ? undefined : load()),
  }
}
