import { ref, shallowRef } from 'vue'
import { formatMoney, toNumber } from '@/shared/formatters'
import { apiErrorMessage } from '@/shared/failures'
import { notify } from '@/shared/notify'
import { sessionGuard } from '@/shared/sessionGuard'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { ActionAnswer } from '@/types/api'
import type { BulkCloseAnswer } from '@/types/trade'
import type { Position } from '../positions'

interface Closing<Answer> {
  request: () => Promise<Answer>
  /** What the notice says when the service did it, and when it did not and gives no reason. */
  done: (answer: Answer) => string
  failed: string
  /** The service has answered, whatever it said. */
  answered: () => void
}

const bulkText = ({ message, result }: BulkCloseAnswer) =>
  message ??
  `Closed ${result?.closed_count ?? 0} trade(s). P&L: ${formatMoney(toNumber(result?.total_pnl), { decimals: [2, 3], minusPlace: 'after' })}`

/** Closes what was asked about: a trade or ids that are held from then on, however the list moves meanwhile. */
export function useClosing(refresh: () => Promise<void>) {
  const store = useTradeListStore()
  const single = shallowRef<Position | null>(null)
  const bulk = shallowRef<readonly number[]>([])
  const singleOpen = ref(false)
  const bulkOpen = ref(false)
  const busy = ref(false)

  async function run<Answer extends ActionAnswer>({ request, done, failed, answered }: Closing<Answer>): Promise<void> {
    if (busy.value) return
    const isSameSession = sessionGuard()
    busy.value = true
    try {
      const answer = await request()
      if (!isSameSession()) return
      if (answer.success === false) notify('negative', answer.message || failed)
      else notify('positive', done(answer))
      answered()
      await refresh()
    } catch (error) {
      if (isSameSession()) notify('negative', apiErrorMessage(error, failed))
    } finally {
      busy.value = false
    }
  }

  function askSingle(position: Position): void {
    single.value = position
    singleOpen.value = true
  }

  function askBulk(positions: readonly Position[]): void {
    bulk.value = positions.map(({ id }) => id)
    bulkOpen.value = bulk.value.length > 0
  }

  async function closeSingle(): Promise<void> {
    const id = single.value?.id
    if (!id) return
    await run({
      request: () => store.closeSingleTrade(id),
      done: () => 'Trade closed successfully',
      failed: 'Failed to close trade',
      answered: () => (singleOpen.value = false),
    })
  }

  async function closeBulk(): Promise<void> {
    const ids = [...bulk.value]
    if (!ids.length) return
    await run({
      request: () => store.bulkCloseTrades(ids),
      done: bulkText,
      failed: 'Failed to close trades',
      answered: () => (bulkOpen.value = false),
    })
  }

  return { single, singleOpen, askSingle, closeSingle, bulk, bulkOpen, askBulk, closeBulk, busy }
}
