import { computed, ref, shallowRef, watch } from 'vue'
import { apiErrorMessage, hasUnknownOutcome } from '@/shared/answers/failures'
import { formatMoney, toNumber } from '@/shared/formats/formatters'
import { useAction } from '@/shared/steps/useAction'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { BulkCloseAnswer } from '@/types/trade'
import { canBeginClosing, isBeingClosed } from '../../widgets/close/beingClosed'
import type { Position } from '../positions'

interface Closing {
  request: (ids: number[]) => Promise<BulkCloseAnswer>
  done: (answer: BulkCloseAnswer) => string
  /** The notice of a failure that gives no reason. */
  failed: string
}

function bulkText({ message, result }: BulkCloseAnswer): string {
  const pnl = formatMoney(toNumber(result?.total_pnl), { decimals: [2, 3], minusPlace: 'after' })
  return message ?? `Closed ${result?.closed_count ?? 0} trade(s). P&L: ${pnl}`
}

/**
 * Closes one trade or several after a question. The trades that were asked about are held from then on, however the
 * list changes meanwhile. `refresh` loads the open trades and tells whether it succeeded.
 */
export function useClosing(positions: () => readonly Position[], refresh: () => Promise<boolean>) {
  const store = useTradeListStore()
  const asked = shallowRef<Position | null>(null)
  const picked = shallowRef<readonly Position[]>([])
  /** Whether a try got no answer. What has turned out to be closed since is then left out of the next one. */
  const lacksAnswer = ref(false)
  const wanted = computed(() => picked.value.filter(({ id }) => !lacksAnswer.value || isStillOpen(id)))
  const bulk = computed(() => wanted.value.map(({ id }) => id))
  const bulkLive = computed(() => wanted.value.filter(({ trade }) => trade.isLive).length)
  const singleOpen = ref(false)
  const bulkOpen = ref(false)

  const { run, isBusy, failure } = useAction((ids: number[], { request }: Closing) => request(ids), {
    record: 'trade',
    done: (answer, _, { done }) => done(answer),
    failed: (error, _, { failed }) => apiErrorMessage(error, failed),
    inPlace: hasUnknownOutcome,
    answered() {
      bulkOpen.value = false
      singleOpen.value = false
    },
    unanswered: () => (lacksAnswer.value = true),
    shows: refresh,
    recheck: refresh,
  })

  const isStillOpen = (id: number) => positions().some((position) => position.id === id)

  /** The trades that no step is closing already. */
  const closable = computed(() => positions().filter((position) => !isBeingClosed(position)))

  /** The trade that the dialog asks about, as it stands now or as it stood last. */
  const single = computed<Position | null>((before) => {
    const id = asked.value?.id
    const last = before?.id === id ? before : asked.value
    return positions().find((position) => position.id === id) ?? last ?? null
  })
  const isSingleGone = computed(() => singleOpen.value && !isBusy(single.value) && !isStillOpen(single.value?.id ?? 0))

  watch([singleOpen, bulkOpen], () => (failure.value = null))

  function askSingle(position: Position): void {
    if (!canBeginClosing(position)) return
    asked.value = position
    singleOpen.value = true
  }

  function askBulk(chosen: readonly Position[]): void {
    picked.value = chosen
    lacksAnswer.value = false
    bulkOpen.value = bulk.value.length > 0
  }

  async function closeSingle(): Promise<void> {
    const id = asked.value?.id
    if (!id) return
    await run([id], {
      request: () => store.closeSingleTrade(id),
      done: () => 'Trade closed successfully',
      failed: 'Failed to close trade',
    })
  }

  async function closeBulk(): Promise<void> {
    const ids = [...bulk.value]
    if (!ids.length) return
    await run(ids, { request: store.bulkCloseTrades, done: bulkText, failed: 'Failed to close trades' })
  }

  return {
    single,
    isSingleGone,
    singleOpen,
    askSingle,
    closeSingle,
    bulk,
    bulkLive,
    bulkOpen,
    askBulk,
    closeBulk,
    closable,
    isBusy,
    failure,
  }
}
