import { tryOnScopeDispose } from '@vueuse/core'
import { computed, ref, watch, type Ref } from 'vue'
import { useRoute } from 'vue-router'
import type { FilterField } from '@/shared/forms/fields'
import { briefly } from '@/shared/loads/briefly'
import { historyEntry } from '@/shared/page/historyEntry'
import { isRecord } from '@/shared/answers/rows'
import { useList, type ListQuery } from '@/shared/loads/useList'
import { useAuthStore } from '@/stores/authStore'
import { useBotListStore } from '@/stores/botListStore'
import { useTradeCompareStore } from '@/stores/tradeCompareStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import { useAutoRefresh } from '@/stores/useAutoRefresh'
import type { PagedList } from '@/types/api'
import type { MarketType } from '@/types/market'
import type { Trade, TradeFilters } from '@/types/trade'
import { dateWithin, datesOf, datesThatGiveWay, isScope, press, type TradeScope } from './scope'
import { tradeFilterFields } from './tradeFilters'

type TradeMode = 'live' | 'paper'

const PAGE_SIZE = 10
const IDS = ['tradeId', 'botId', 'derivativeId'] as const

interface Choice {
  scope: TradeScope
  mode: TradeMode
}
const isChoice = (value: unknown): value is Choice =>
  isRecord(value) && isScope(value.scope) && (value.mode === 'live' || value.mode === 'paper')

const modeOf = (isLive: boolean): TradeMode => (isLive ? 'live' : 'paper')
const hasLive = (records: readonly { isLive?: boolean }[]) => records.some(({ isLive }) => isLive === true)
const isShowable = ({ id, derivativeName }: Trade) => id > 0 && Boolean(derivativeName?.trim())

/** Whose trades an address names is followed while the list is shown; the rest of it is read once. */
function addressed(field: FilterField<TradeFilters>): FilterField<TradeFilters> {
  if (field.name === 'botTypeId' || field.name === 'pnlRangeFilter') return field
  return { ...field, address: IDS.some((id) => id === field.name) ? 'followed' : 'read' }
}

/**
 * The user's trade list: which trades it opens with, and what is loaded when. The filters live in the store, so they
 * outlast a visit, and other screens can set them before they open the list.
 */
export function useTradeList(markets: Readonly<Ref<readonly MarketType[]>>) {
  const store = useTradeListStore()
  const auth = useAuthStore()
  const bots = useBotListStore()
  const route = useRoute()
  const { path } = route
  /** The address that the list shows. */
  let { query } = route

  const scope = ref<TradeScope>('overall')
  const mode = ref(modeOf(store.filters.isLive !== false))
  const listHasLive = ref(hasLive(store.items))
  const entry = historyEntry('choice')
  const left = isChoice(entry.found) ? entry.found : undefined
  /** Who comes back from a trade finds what was chosen: nothing is to be found out. */
  let isSettled = left !== undefined
  let takeModeFromTrades = false
  let mayWiden = !isSettled
  /** The list has been asked for. What is learnt of the account from then on comes late. */
  let hasOpened = false
  let hasChosen = isSettled

  const isMarketOpen = computed(() => auth.AccountSnapshot?.isMarketOpen === true)
  const botsHaveLive = computed(() => hasLive(bots.names))
  const showsMode = computed(() => botsHaveLive.value || listHasLive.value)

  const fields = computed(() =>
    tradeFilterFields({ bots: bots.names, markets: markets.value })
      .map(addressed)
      .map((field) => (field.name === 'isLive' ? { ...field, when: () => !showsMode.value } : field)),
  )
  const values = computed({
    get: (): Partial<TradeFilters> => store.filters,
    set(filters) {
      hasChosen = true
      store.setFilters({ ...filters, ...datesThatGiveWay(scope, store.filters, filters) })
    },
  })
  let modeBefore = store.filters.isLive
  const isAddressed = () => fields.value.some(({ name, address }) => address && name in query)

  const list = useList(fetchTrades, {
    fields,
    values,
    perPage: PAGE_SIZE,
    immediate: false,
    report: 'none',
    failureText: 'The trades could not be loaded',
  })

  type Query = Pick<ListQuery<TradeFilters>, 'page' | 'silent' | 'isWanted'>
  async function fetchTrades({ page, silent, isWanted }: Query): Promise<PagedList<Trade>> {
    followAddress()
    store.pageMeta.current_page = page
    store.setFilters({ dateFor: dateWithin(scope.value, store.filters.dateFor) })
    if (showsMode.value && !takeModeFromTrades) store.setFilters({ isLive: mode.value === 'live' })
    if (!silent) store.items = []
    const isBeyond = page > store.pageMeta.last_page
    const isHeld = await store.fetchTrades(page, PAGE_SIZE, silent)
    if (store.itemsFailed) throw new Error('No trades came')
    // A screen left before has asked for another list meanwhile, which the store holds now or will hold.
    if (!isHeld && !isBeyond && isWanted()) {
      allowPage(page)
      return fetchTrades({ page, silent, isWanted })
    }
    if (isWanted() && leadsElsewhere(silent)) return fetchTrades({ page: 1, silent, isWanted })
    if (isWanted() && !silent) entry.leave({ scope: scope.value, mode: mode.value })
    return { data: store.items.filter(isShowable), meta: store.pageMeta }
  }

  /** Another list of the store may have had fewer pages since. */
  function allowPage(page: number): void {
    store.pageMeta.last_page = Math.max(page, store.pageMeta.last_page)
  }

  /** The first trades may tell that others are wanted: those of the other mode, or of all days. */
  function leadsElsewhere(silent: boolean): boolean {
    if (!isSettled && settleMode()) return true
    const isEmptyDay = scope.value === 'today' && isMarketOpen.value && store.pageMeta.total === 0
    if (silent || !mayWiden || !isEmptyDay) return false
    mayWiden = false
    setScope('overall')
    return true
  }

  /** The trades tell what the bots didn't. True when the list has to be asked for again, in another mode. */
  function settleMode(): boolean {
    isSettled = true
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

  function setScope(chosen: TradeScope): void {
    scope.value = chosen
    store.setFilters(datesOf(chosen))
  }

  const usualMode = () => modeOf(modeBefore ?? botsHaveLive.value)

  /** undefined where the trades themselves will tell. */
  function expectedMode(): TradeMode | undefined {
    if (!isAddressed()) return usualMode()
    if ('isLive' in query) return modeOf(query.isLive === 'true')
    const { botId, tradeId, derivativeId } = store.filters
    const bot = bots.names.find(({ id }) => id === botId)
    if (bot) return modeOf(bot.isLive === true)
    return (botId ?? tradeId ?? derivativeId) ? undefined : usualMode()
  }

  function chooseMode(): void {
    const expected = expectedMode()
    takeModeFromTrades = !expected
    mode.value = expected ?? usualMode()
  }

  function chooseScope(): void {
    const { dateFor, dateFrom, dateTo } = store.filters
    const hasOtherDates = dateFor === 'yesterday' || Boolean(dateFrom ?? dateTo)
    scope.value = isMarketOpen.value && !isAddressed() && !hasOtherDates ? 'today' : 'overall'
  }

  /** What the account decides late is no choice of its person's. */
  function adjust(filters: Partial<TradeFilters>): void {
    const before = hasChosen
    press(list, filters)
    hasChosen = before
  }

  /** With the bots' names the mode's buttons appear: they have to say what the list shows. */
  function learnMode(): void {
    if (!hasOpened || !showsMode.value) return
    const { isLive } = store.filters
    const isFiltered = typeof isLive === 'boolean'
    const wanted = isFiltered ? modeOf(isLive) : expectedMode()
    if (!wanted) return
    takeModeFromTrades = false
    mode.value = wanted
    if (!isFiltered) adjust({ isLive: wanted === 'live' })
  }
  watch([showsMode, () => bots.names], learnMode)

  /** With the account's summary it is known whether the market is open. */
  function learnScope(isSummaryThere: boolean): void {
    if (!isSummaryThere || !hasOpened || hasChosen || list.page > 1) return
    const before = scope.value
    chooseScope()
    if (scope.value !== before) adjust(datesOf(scope.value))
  }
  watch(() => Boolean(auth.AccountSnapshot), learnScope)

  const { start: startRefresh } = useAutoRefresh(() => !list.loading && list.load({ silent: true }), {
    isMarketOpen: () => isMarketOpen.value,
  })

  let isModeChosen = false
  function forgetMode(): void {
    if (isAddressed() && showsMode.value && !isModeChosen) store.setFilters({ isLive: modeBefore })
  }

  /** Who goes on from one bot's trades to another's, or to all, finds them as if the list had just been opened. */
  function followAddress(): void {
    if (route.path !== path || IDS.every((id) => route.query[id] === query[id])) return
    forgetMode()
    modeBefore = store.filters.isLive
    query = route.query
    if (isAddressed()) store.setFilters({ isLive: null })
    isModeChosen = false
    isSettled = false
    hasChosen = false
    mayWiden = true
    chooseMode()
    chooseScope()
  }

  /** Other screens show trades by the same filters: what only the address asked for ends with the visit. */
  function forgetAddress(): void {
    for (const id of IDS) if (store.filters[id] === Number(query[id])) store.setFilters({ [id]: null })
    forgetMode()
  }

  let isGone = false
  tryOnScopeDispose(() => {
    isGone = true
    forgetAddress()
  })

  async function enter(): Promise<void> {
    useTradeCompareStore().setAdminMode(false)
    await briefly(
      Promise.all([
        bots.names.length ? undefined : bots.fetchNames(),
        auth.AccountSnapshot ? undefined : auth.fetchDashboard(),
      ]),
    )
    if (isGone) return
    if (left) {
      scope.value = left.scope
      mode.value = left.mode
    } else {
      chooseMode()
      chooseScope()
    }
    hasOpened = true
    allowPage(list.page)
    await list.load()
    startRefresh()
  }
  void enter()

  return {
    list,
    isMarketOpen,
    showsMode,
    scope: computed({
      get: () => scope.value,
      set(chosen) {
        hasChosen = true
        scope.value = chosen
        press(list, datesOf(chosen))
      },
    }),
    mode: computed({
      get: () => mode.value,
      set(chosen) {
        isModeChosen = true
        mode.value = chosen
        press(list, { isLive: chosen === 'live' })
      },
    }),
    reload: () => list.show({ page: 1 }),
  }
}
