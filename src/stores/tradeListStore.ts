import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { remoteAnswer, remoteCall } from '@/app/remoteCall'
import { logFailure, logged } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { newestOnly, sessionGuard } from '@/shared/loads/sessionGuard'
import type { ActionAnswer, PageMeta } from '@/types/api'
import type { PeriodArgs } from '@/types/remote/bot'
import type { BulkCloseAnswer, Trade, TradeFilters, TradeListStats } from '@/types/trade'
import { noTrade } from './placeholders'
import { newestOfEach, sharedLoads } from './sharedLoads'
import { holdsUserData } from './userData'

const PAGE_SIZE = 10
const MOST_OPEN_TRADES = 2000
const FEED_SIZE = { least: 10, usual: 25, most: 30 }

const noFilters = (): TradeFilters => ({
  tradeId: null,
  botId: null,
  derivativeId: null,
  derivativeType: null,
  tradeType: null,
  pnlFilter: null,
  tradeStatus: null,
  dateFrom: null,
  dateTo: null,
  dateFor: null,
  holdingTimeFilter: null,
  botTypeId: null,
  pnlRangeFilter: null,
  isLive: null,
})

const noStats = (): TradeListStats => ({ openCount: 0, closedCount: 0, totalPnl: 0, winRate: 0, totalTrades: 0 })

const onePage = (): PageMeta => ({ current_page: 1, from: 1, last_page: 1, per_page: PAGE_SIZE, to: 1, total: 1 })

/** Names the filters as `tradeList` does. Keys left undefined are not sent. */
export function listArguments(filters: Partial<TradeFilters>) {
  return {
    tradeId: filters.tradeId || undefined,
    botId: filters.botId || undefined,
    derivativeId: filters.derivativeId || undefined,
    derivativeType: filters.derivativeType || undefined,
    tradeType: filters.tradeType || undefined,
    pnlFilter: filters.pnlFilter || undefined,
    tradeStatus: filters.tradeStatus || undefined,
    for: filters.dateFor || undefined,
    from: filters.dateFrom || undefined,
    to: filters.dateTo || undefined,
    holdingTimeFilter: filters.holdingTimeFilter || undefined,
    botTypeId: filters.botTypeId || undefined,
    pnlRangeFilter: filters.pnlRangeFilter || undefined,
    isLive: filters.isLive ?? undefined,
  } satisfies Record<Exclude<keyof TradeFilters, `date${string}`> | keyof PeriodArgs, unknown>
}

/** The page and its size as they travel in the address's query, where usual values are left out. */
const pageParams = (page: number, perPage: number, usualSize: number) => ({
  page: page > 1 ? page : undefined,
  perPage: perPage === usualSize ? undefined : perPage,
})

/**
 * The signed-in user's trades. The list, the feed and the open positions share `items` and `pageMeta`, which hold the
 * one that was asked for last.
 */
export const useTradeListStore = defineStore('tradeListStore', () => {
  /** Rows are plain records, replaced with each answer: assign a new list to change it. */
  const items = shallowRef<Trade[]>([])
  const itemsLoading = ref(false)
  /** Whether the last request for `items` has failed. Without rows this doesn't mean that there are no trades. */
  const itemsFailed = ref(false)
  const selectedTrade = shallowRef<Trade | null>(null)
  const filters = ref(noFilters())
  // Two pages until the first answer, so that a screen may open on the second one.
  const pageMeta = ref<PageMeta>({ ...onePage(), last_page: 2 })
  const stats = ref(noStats())

  const startList = sharedLoads(itemsLoading)
  const startSelection = newestOnly()
  const startRecord = newestOfEach()

  function selectTrade(trade: Trade | null): void {
    startSelection()
    selectedTrade.value = trade
  }

  /** Loads a page of the list. Tells whether `items` now holds this answer. */
  async function fetchTrades(
    page = 1,
    perPage = PAGE_SIZE,
    silent = false,
    options: { noFilters?: boolean } = {},
  ): Promise<boolean> {
    if (!silent) console.log('Fetching trades list...::')
    if (page > 1 && page > pageMeta.value.last_page) return false
    const size = Math.min(perPage, options.noFilters ? MOST_OPEN_TRADES : PAGE_SIZE)
    const args = options.noFilters ? { tradeStatus: 'open' } : listArguments(filters.value)
    const { isNewest, finish } = startList(silent)
    itemsFailed.value = false
    try {
      const answer = await remoteCall(
        'trade',
        'tradeList',
        { perPage: size, ...args },
        { params: pageParams(page, size, PAGE_SIZE) },
      )
      if (!isNewest()) return false
      if (answer.meta) pageMeta.value = answer.meta
      if (answer.meta?.stats) stats.value = answer.meta.stats
      items.value = recordsOf(answer.data)
      itemsFailed.value = false
      return true
    } catch (error) {
      if (!isNewest()) return false
      logFailure(error, 'Error fetching trades:')
      itemsFailed.value = true
      if (!silent && page === 1) items.value = []
      return false
    } finally {
      finish()
    }
  }

  function fetchOpenTrades(page = 1, perPage = 1000, silent = false): Promise<boolean> {
    return fetchTrades(page, perPage, silent, { noFilters: true })
  }

  /**
   * Loads a trade with all its details. The list takes it in, and it becomes the selected trade unless another one was
   * selected meanwhile. Returns null when the service has no such trade.
   */
  async function loadTrade(id: number): Promise<Trade | null> {
    const isSelected = startSelection()
    const isNewestOfTrade = startRecord(id)
    const { data: trade } = await remoteCall('trade', 'tradeView', { data: { id } })
    if (!trade) return null
    if (isNewestOfTrade()) {
      const isHeld = items.value.some((held) => held.id === trade.id)
      items.value = isHeld ? items.value.map((held) => (held.id === trade.id ? trade : held)) : [...items.value, trade]
      if (isSelected()) selectedTrade.value = trade
    }
    return trade
  }

  /** Like `loadTrade`, but returns null when the request fails. */
  async function fetchTradeById(id: number): Promise<Trade | null> {
    try {
      return await loadTrade(id)
    } catch (error) {
      logFailure(error, 'Error fetching trade:')
      return null
    }
  }

  /** Closes a trade. The answer's `success` tells whether it was closed. */
  async function closeSingleTrade(tradeId: number): Promise<ActionAnswer> {
    const isSameSession = sessionGuard()
    const answer = await logged(
      remoteAnswer('trade', 'closeSingleTrade', { data: { tradeId } }),
      'Error closing trade:',
    )
    if (answer.success === true && isSameSession()) {
      items.value = items.value.map((held) => (held.id === tradeId ? { ...held, isOrderClosed: true } : held))
      void fetchTradeById(tradeId)
    }
    return answer
  }

  /**
   * Closes the trades named, or else those that a filter of the service picks. The answer's `success` tells whether it
   * did.
   */
  function bulkCloseTrades(tradeIds?: number[] | null, filterType?: string | null): Promise<BulkCloseAnswer> {
    const send = async () => {
      if (tradeIds?.length) return remoteAnswer('trade', 'bulkCloseTrades', { data: { tradeIds } })
      if (filterType) return remoteAnswer('trade', 'bulkCloseTrades', { data: { filterType } })
      throw new Error('Either tradeIds or filterType must be provided')
    }
    return logged(send(), 'Error bulk closing trades:')
  }

  /** Loads the open trades that a bulk close would close. */
  async function getOpenTradesPreview(): Promise<Trade[]> {
    const answer = await logged(remoteCall('trade', 'getOpenTradesPreview'), 'Error fetching open trades preview:')
    return recordsOf(answer.data)
  }

  async function fetchTradeFeeds(page = 1, perPage = FEED_SIZE.usual, silent = false) {
    const size = Math.max(FEED_SIZE.least, Math.min(perPage, FEED_SIZE.most))
    const { isNewest, finish } = startList(silent)
    try {
      const { data, meta } = await remoteCall(
        'trade',
        'tradeFeeds',
        { perPage: size },
        { params: pageParams(page, size, FEED_SIZE.usual) },
      )
      const trades = recordsOf(data)
      if (isNewest()) {
        if (meta) pageMeta.value = meta
        items.value = page === 1 ? trades : [...items.value, ...trades]
      }
      return { trades, hasMore: meta !== undefined && meta.current_page < meta.last_page, pageMeta: meta }
    } catch (error) {
      logFailure(error, 'Error fetching trade feeds:')
      if (isNewest() && !silent && page === 1) items.value = []
      throw error
    } finally {
      finish()
    }
  }

  function setFilters(partial: Partial<TradeFilters>): void {
    Object.assign(filters.value, partial)
  }

  function clearFilters(): void {
    setFilters(noFilters())
  }

  function resetStore(): void {
    startList.cancel()
    selectTrade(noTrade())
    items.value = []
    itemsLoading.value = false
    itemsFailed.value = false
    clearFilters()
    pageMeta.value = onePage()
  }

  holdsUserData(() => {
    resetStore()
    stats.value = noStats()
  })

  return {
    items,
    itemsLoading,
    itemsFailed,
    selectedTrade,
    filters,
    pageMeta,
    stats,
    selectTrade,
    fetchTrades,
    fetchOpenTrades,
    loadTrade,
    fetchTradeById,
    closeSingleTrade,
    bulkCloseTrades,
    getOpenTradesPreview,
    fetchTradeFeeds,
    setFilters,
    clearFilters,
    resetStore,
  }
})
