import { computed, ref, watch } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { recordsOf, rowsOf } from '@/shared/answers/rows'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import { useAuthStore } from '@/stores/authStore'
import type { MarketKey, MarketTimeLogSeries, TimeRange } from '@/types/market'
import { useContracts } from '../contracts/useContracts'
import { fetchIndexSeries } from '../indexSeries'
import { quoteIn } from './quoteFigures'
import { useMarketPoll } from './useMarketPoll'

interface Prices {
  range: TimeRange
  series?: MarketTimeLogSeries
}

/** The figures of one market's screen. Each part loads by itself: one that hangs or fails holds up no other. */
export function useMarket(key: MarketKey) {
  const auth = useAuthStore()
  const isMarketOpen = computed(() => auth.AccountSnapshot?.isMarketOpen === true)
  const quote = computed(() => quoteIn(auth.AccountSnapshot?.market, key))
  const ofMarket = { data: { marketKey: key } }

  const range = ref<TimeRange>('15min')
  useKeptChoice('range of prices', range)
  const prices = useLoad<Prices>(
    async () => {
      const asked = range.value
      return { range: asked, series: (await fetchIndexSeries(asked))[key] }
    },
    {
      initial: { range: range.value },
      // Prices of another part of the day must not stand under the chosen one.
      onFailure: (): 'keep' | 'empty' => (prices.data.value.range === range.value ? 'keep' : 'empty'),
      label: 'Failed to load market index chart data',
      failureText: 'The index prices could not be loaded',
    },
  )
  const movers = useLoad(
    async () => {
      const { data } = await remoteCall('users', 'getMarketMovers', { data: { marketKey: key, limit: 5 } })
      if (!data) return null
      const { gainers, losers, mostTraded } = data
      return {
        ...data,
        gainers: recordsOf(gainers),
        losers: recordsOf(losers),
        mostTraded: recordsOf(mostTraded),
      }
    },
    {
      initial: null,
      onFailure: 'empty',
      label: 'Failed to load market movers',
      failureText: 'The movers could not be loaded',
    },
  )
  const suggestions = useLoad(
    async () => {
      const { data } = await remoteCall('users', 'getMarketSuggestions', ofMarket)
      if (!data) return null
      const { suggestedIds, suggestedScripts } = data
      return { ...data, suggestedIds: rowsOf(suggestedIds), suggestedScripts: recordsOf(suggestedScripts) }
    },
    {
      initial: null,
      onFailure: 'empty',
      label: 'Failed to load suggestions',
      failureText: 'The suggestions could not be loaded',
    },
  )
  const trades = useLoad(async () => recordsOf((await remoteCall('users', 'getMarketTradesForChart', ofMarket)).data), {
    initial: [],
    onFailure: 'empty',
    label: 'Failed to load chart trades',
  })
  const contracts = useContracts(key)

  watch(range, () => {
    void prices.load()
    void trades.load()
  })

  function refresh(): void {
    for (const part of [prices, movers, suggestions, trades, contracts]) void part.load()
    void auth.refreshDashboard()
  }

  // The first snapshot is loaded by the frame around all screens. One that is held already may be old.
  if (auth.AccountSnapshot) void auth.refreshDashboard()

  useMarketPoll({
    isMarketOpen,
    whileOpen: [prices.load, movers.load, contracts.load],
    always: auth.refreshDashboard,
    onClose: () => contracts.load({ silent: true }),
  })

  return {
    quote,
    /** Whether the first snapshot is still on its way. */
    isQuoteAwaited: computed(() => !auth.AccountSnapshot && auth.isRefreshingDashboard),
    isMarketOpen,
    /** Whether the account's snapshot has loaded: it tells whether the market is open. */
    isStatusKnown: computed(() => Boolean(auth.AccountSnapshot)),
    range,
    prices,
    movers,
    suggestions,
    trades,
    contracts,
    refresh,
    refreshing: computed(() => prices.loading.value || movers.loading.value || contracts.loading),
  }
}

export type Market = ReturnType<typeof useMarket>
