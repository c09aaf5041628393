import { ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { useLoad } from '@/shared/useLoad'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { Trade } from '@/types/trade'

const none: Trade | null = null

/** The trade of the address, and no other: at once when a list has it, and then with all that only its page shows. */
export function useTradeRecord(id: number, isEnterprise: boolean) {
  const store = useTradeListStore()
  /** Whether the record has come with everything that the service knows of it. */
  const isWhole = ref(false)

  async function fetchTrade(): Promise<Trade | null> {
    const trade = isEnterprise
      ? (await remoteCall('enterprise-trade', 'tradeView', { data: { tradeId: id } })).data
      : await store.fetchTradeById(id)
    if (!trade || Number(trade.id) !== id) throw new Error('The answer does not hold the trade')
    isWhole.value = true
    return trade
  }

  const { data, loading, failed, load } = useLoad(fetchTrade, {
    initial: none,
    immediate: false,
    // The store logs its own failures.
    report: isEnterprise ? 'log' : 'none',
    label: 'Error fetching enterprise trade:',
    failureText: 'This trade could not be loaded',
  })

  if (id > 0) {
    const held = isEnterprise ? undefined : [store.selectedTrade, ...store.items].find((trade) => trade?.id === id)
    if (held) {
      store.selectTrade(held)
      data.value = held
      isWhole.value = Boolean(held.derivativeTimeLogs ?? held.baseDerivativeTimeLogs)
    }
    if (!isWhole.value) void load()
  }

  return { trade: data, isWhole, loading, failed, load }
}
