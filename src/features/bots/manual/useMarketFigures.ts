import { computed, ref, watch } from 'vue'
import { useRangeSeries } from '@/features/home/widgets/market/useRangeSeries'
import { MARKET_INDICES } from '@/shared/catalogues/markets'
import { toNumber } from '@/shared/formats/formatters'
import { onReturn } from '@/shared/page/pageSight'
import { useAuthStore } from '@/stores/authStore'
import { busyFlag } from '@/stores/busyFlag'
import type { MarketKey } from '@/types/market'
import { DESK_MARKETS, quoteFor } from './deskMarkets'

/** The level of each market, its change, and its price over the chosen part of the day. */
export function useMarketFigures() {
  const auth = useAuthStore()
  const { range, series, loadIndexSeries } = useRangeSeries()
  const loading = ref(false)
  const whileLoading = busyFlag(loading)

  const refreshMarkets = () => whileLoading(() => Promise.all([auth.fetchDashboard('today'), loadIndexSeries()]))

  // The level stands above the chart, and has to be as new as the chart's prices.
  watch(range, () => auth.fetchDashboard('today'))
  // For somebody who comes back after a while, the frame loads new levels.
  onReturn(() => void loadIndexSeries())

  const figures = computed(() => {
    const entries = DESK_MARKETS.map((market) => {
      const quote = quoteFor(market, auth.AccountSnapshot?.market)
      const own = series.value[MARKET_INDICES[market.key].symbol]
      // A level of 0 means that none has loaded. The change is unknown then, too.
      const ltp = toNumber(quote?.ltp) || toNumber(own?.currentLtp) || null
      return [market.key, { ltp, netChange: quote && ltp ? toNumber(quote.netChange) : null, series: own }] as const
    })
    return new Map<MarketKey, (typeof entries)[number][1]>(entries)
  })

  return { range, loading, figures, refreshMarkets }
}
