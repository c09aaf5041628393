import { storeToRefs } from 'pinia'
import { ref, watch } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { useLoad, type LoadContext } from '@/shared/loads/useLoad'
import { historyEntry } from '@/shared/page/historyEntry'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { Trade } from '@/types/trade'

const PAGE_SIZE = 25
/** More trades are asked for once this many are left, the one in view among them. */
const FEW = 3

interface FeedOptions {
  /** Shows each trade once. The service sends one again when others have closed between two pages. */
  unique?: boolean
  /** Looks for the trade to open at, once the first page is there. A refresh doesn't call it. */
  find?: (ask: LoadContext) => Promise<void>
}

function withoutRepeats(trades: Trade[]): Trade[] {
  const firsts = new Map<number, Trade>()
  for (const trade of trades) {
    if (!firsts.has(trade.id)) firsts.set(trade.id, trade)
  }
  return [...firsts.values()]
}

/** The trade that was in view when the feed was left, and how many pages were loaded by then. */
interface Left {
  id: number
  page: number
}
const isLeft = (value: unknown): value is Left =>
  isRecord(value) && typeof value.id === 'number' && typeof value.page === 'number'

/**
 * The closed trades, newest first, and the place of the one in view. Somebody who comes back finds the same trade
 * again.
 */
export function useTradeFeed({ unique, find }: FeedOptions = {}) {
  const store = useTradeListStore()
  const { items } = storeToRefs(store)
  const index = ref(0)
  const hasMore = ref(true)
  let page = 1
  const entry = historyEntry('feed')
  const left = isLeft(entry.found) ? entry.found : undefined
  let isOpened = false

  async function take(wanted: number, { isWanted }: LoadContext): Promise<void> {
    const answer = await store.fetchTradeFeeds(wanted, PAGE_SIZE, wanted > 1)
    if (!isWanted()) return
    hasMore.value = answer.hasMore
    page = wanted
    if (unique) items.value = withoutRepeats(items.value)
  }

  const first = useLoad(
    async (ask) => {
      items.value = []
      index.value = 0
      await take(1, ask)
      if (isOpened || !ask.isWanted()) return
      if (left) await findLeft(left, ask)
      else await find?.(ask)
      isOpened = true
    },
    { initial: undefined, label: 'Error loading initial trades:' },
  )
  const further = useLoad((ask) => take(page + 1, ask), {
    initial: undefined,
    immediate: false,
    label: 'Error loading more trades:',
  })

  async function findLeft({ id, page: last }: Left, ask: LoadContext): Promise<void> {
    while (page < last && hasMore.value && ask.isWanted()) await take(page + 1, ask)
    if (!ask.isWanted()) return
    const place = items.value.findIndex((trade) => trade.id === id)
    if (place < 0) await find?.(ask)
    else index.value = place
  }
  watch([index, first.loading], ([place, isLoading]) => {
    const id = items.value[place]?.id
    if (id && !isLoading) entry.leave({ id, page })
  })

  function loadMore(): void {
    if (hasMore.value && !first.loading.value && !further.loading.value) void further.load()
  }
  watch([index, first.loading], () => {
    if (items.value.length && index.value >= items.value.length - FEW) loadMore()
  })

  return {
    items,
    index,
    hasMore,
    loading: first.loading,
    failed: first.failed,
    load: first.load,
    loadingMore: further.loading,
    moreFailed: further.failed,
    loadMore,
  }
}
