import { tryOnScopeDispose } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { useRoute, type LocationQuery } from 'vue-router'
import { useAuthStore } from '@/stores/authStore'
import { useBotListStore } from '@/stores/botListStore'
import { useTradeCompareStore } from '@/stores/tradeCompareStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import { useAutoRefresh } from '@/stores/useAutoRefresh'
import type { Trade } from '@/types/trade'
import type { FieldValues } from '@/ui/fields'
import { dateWithin, datesOf, type TradeScope } from './scope'
import { tradeFiltersIn } from './tradeFilters'

type TradeMode = 'live' | 'paper'

const PAGE_SIZE = 10

const QUERY_FILTERS = [
  'botId',
  'tradeId',
  'derivativeId',
  'isLive',
  'derivativeType',
  'tradeType',
  'pnlFilter',
  'tradeStatus',
  'dateFor',
  'dateFrom',
  'dateTo',
  'holdingTimeFilter',
]

const modeOf = (isLive: boolean): TradeMode => (isLive ? 'live' : 'paper')
const hasLive = (records: readonly { isLive?: boolean }[]) => records.some(({ isLive }) => isLive === true)
const isShowable = ({ id, derivativeName }: Trade) => id > 0 && Boolean(derivativeName?.trim())

/**
 * The user's trade list: which trades it opens with, and what is loaded when. The filters live in the store, so they
 * outlast a visit, and other screens can set them before they open the list.
 */
export function useTradeList() {
  const store = useTradeListStore()
  const auth = useAuthStore()
  const bots = useBotListStore()
  const route = useRoute()
  const ownPath = route.path

  const page = ref(1)
  const scope = ref<TradeScope>('overall')
  const mode = ref(modeOf(store.filters.isLive !== false))
  const listHasLive = ref(hasLive(store.items))
  const started = ref(false)
  const settled = ref(false)
  let takeModeFromTrades = false
  let mayWiden = true
  let newest = 0
  let isGone = false

  const isMarketOpen = computed(() => auth.AccountSnapshot?.isMarketOpen === true)
  const botsHaveLive = computed(() => hasLive(bots.items))
  const showsMode = computed(() => botsHaveLive.value || listHasLive.value)
  // Until the first load begins, the store may hold another screen's trades.
  const trades = computed(() => (started.value ? store.items.filter(isShowable) : []))
  const loading = computed(() => !started.value || store.itemsLoading)

  async function load(target: number, { silent = false } = {}): Promise<void> {
    const own = ++newest
    started.value = true
    page.value = target
    store.pageMeta.current_page = target
    const { dateFor } = store.filters
    store.setFilters({ dateFor: dateWithin(scope.value, dateFor) })
    if (showsMode.value && !takeModeFromTrades) store.setFilters({ isLive: mode.value === 'live' })
    if (!silent) store.items = []
    await store.fetchTrades(target, PAGE_SIZE, silent)
    if (own !== newest) return

    const lastPage = Math.max(1, store.pageMeta.last_page)
    if (target > lastPage) return load(lastPage)
    if (!settled.value && settleMode()) return load(1)
    const isEmptyDay = scope.value === 'today' && isMarketOpen.value && store.pageMeta.total === 0
    if (!silent && mayWiden && isEmptyDay) {
      mayWiden = false
      return setScope('overall')
    }
  }

  /** The first trades tell what the bots didn't. True when the list has to be asked for again, in another mode. */
  function settleMode(): boolean {
    settled.value = true
    const isLive = hasLive(store.items)
    if (isLive) listHasLive.value = true
    if (takeModeFromTrades) {
      takeModeFromTrades = false
      if (store.items.length) mode.value = modeOf(isLive)
      return false
    }
    if (!isLive || store.filters.isLive === true || botsHaveLive.value) return false
    mode.value = 'live'
    return true
  }

  function setScope(chosen: TradeScope): Promise<void> {
    scope.value = chosen
    store.setFilters(datesOf(chosen))
    return load(1)
  }

  function setMode(chosen: TradeMode): Promise<void> {
    mode.value = chosen
    return load(1)
  }

  function setFilters(values: FieldValues): Promise<void> {
    store.setFilters(tradeFiltersIn(values))
    return load(1)
  }

  function clearFilters(): Promise<void> {
    store.clearFilters()
    return load(1)
  }

  function readQuery(query: LocationQuery): void {
    const { botTypeId, pnlRangeFilter } = store.filters
    const isLive = 'isLive' in query ? query.isLive === 'true' : null
    const filters = tradeFiltersIn({ ...query, isLive, botTypeId, pnlRangeFilter })
    store.setFilters(filters)
    const bot = filters.botId === null ? undefined : bots.items.find(({ id }) => id === filters.botId)
    if (isLive !== null) mode.value = modeOf(isLive)
    else if (bot) mode.value = modeOf(bot.isLive === true)
    else takeModeFromTrades = Boolean(filters.botId ?? filters.tradeId ?? filters.derivativeId)
  }

  const { start: startRefresh } = useAutoRefresh(
    () => (store.itemsLoading ? undefined : load(page.value, { silent: true })),
    { isMarketOpen: () => isMarketOpen.value },
  )

  async function enter(): Promise<void> {
    useTradeCompareStore().setAdminMode(false)
    const missing = [
      ...(bots.items.length ? [] : [bots.fetchBots(true)]),
      ...(auth.AccountSnapshot ? [] : [auth.fetchDashboard()]),
    ]
    if (missing.length) await Promise.all(missing)
    if (isGone) return
    mode.value = modeOf(store.filters.isLive ?? botsHaveLive.value)
    if (QUERY_FILTERS.some((key) => key in route.query)) {
      readQuery(route.query)
      await load(1)
    } else {
      const { dateFor, dateFrom, dateTo } = store.filters
      const hasOtherDates = dateFor === 'yesterday' || Boolean(dateFrom ?? dateTo)
      scope.value = isMarketOpen.value && !hasOtherDates ? 'today' : 'overall'
      await load(1)
    }
    startRefresh()
  }

  // A link to another contract's trades, followed while the list is shown.
  watch(
    () => route.query.derivativeId,
    (text) => {
      if (route.path !== ownPath) return
      const { derivativeId } = tradeFiltersIn({ derivativeId: text })
      const wanted = Number(derivativeId) > 0 ? derivativeId : null
      if (wanted === store.filters.derivativeId) return
      store.setFilters({ derivativeId: wanted })
      void load(1)
    },
  )

  tryOnScopeDispose(() => {
    isGone = true
    newest += 1
  })
  void enter()

  return {
    trades,
    loading,
    /** Unknown until the first answer. */
    total: computed(() => (settled.value ? store.pageMeta.total : undefined)),
    isMarketOpen,
    showsMode,
    page: computed({ get: () => page.value, set: (target) => void load(target) }),
    scope: computed({ get: () => scope.value, set: (chosen) => void setScope(chosen) }),
    mode: computed({ get: () => mode.value, set: (chosen) => void setMode(chosen) }),
    filters: computed<FieldValues>({ get: () => ({ ...store.filters }), set: (values) => void setFilters(values) }),
    reload: () => load(1),
    clearFilters,
  }
}
