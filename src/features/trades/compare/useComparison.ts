import { computed } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { logFailure } from '@/shared/answers/failures'
import { useLoad } from '@/shared/loads/useLoad'
import { useTradeCompareStore } from '@/stores/tradeCompareStore'
import type { Trade } from '@/types/trade'
import { comparedTrade } from './compareFigures'

async function fetchTrade(id: number, isAdmin: boolean): Promise<Trade | null | undefined> {
  if (!isAdmin) return (await remoteCall('trade', 'tradeView', { data: { id } })).data
  const { data } = await remoteCall('admin', 'adminTradesList', { tradeId: id, per_page: 1, page: 1 })
  return data?.[0]
}

const nothing: { trade: Trade; isOld: boolean }[] = []

/** The picked trades as they are now. A trade that can't be loaded is shown as it was when it was picked. */
export function useComparison(isAdmin: boolean) {
  const store = useTradeCompareStore()
  store.setAdminMode(isAdmin)

  const loadCompareDetails = () =>
    Promise.all(
      store.selectedTrades.map(async (picked) => {
        try {
          const trade = await fetchTrade(picked.id, isAdmin)
          return trade ? { trade, isOld: false } : { trade: picked, isOld: true }
        } catch (error) {
          logFailure(error, `Error fetching trade ${picked.id}:`)
          return { trade: picked, isOld: true }
        }
      }),
    )

  const { data, loading, load } = useLoad(loadCompareDetails, {
    initial: nothing,
    report: 'notice',
    failureText: 'Failed to load trade details',
  })

  const shown = computed(() => data.value.filter(({ trade }) => store.isSelected(trade.id)))

  function remove(id: number): void {
    store.removeTrade(id)
    void load({ silent: true })
  }

  return {
    store,
    trades: computed(() => shown.value.map(({ trade }) => comparedTrade(trade))),
    oldCount: computed(() => shown.value.filter(({ isOld }) => isOld).length),
    loading,
    remove,
  }
}
