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
import { dateWithin, datesOf, datesThatGiveWay, isScope, press, scopeWithout, type TradeScope } from './scope'
import { tradeFilterFields } from './tradeFilters'

type TradeMode = 'live' | 'paper'

const PAGE_SIZE = 10
/** The filters that say whose trades are wanted: those of one trade, one bot or one contract. */
const IDS = ['tradeId', 'botId', 'derivativeId'] as const

/** The position of the two switches above the list. */
interface Choice {
  scope: TradeScope
  mode: TradeMode
}
const isChoice = (value: unknown): value is Choice =>
  isRecord(value) && isScope(value.scope) && (value.mode === 'live' || value.mode === 'paper')

const modeOf = (isLive: boolean): TradeMode => (isLive ? 'live' : 'paper')
const hasLive = (records: readonly { isLive?: boolean }[]) => records.some(({ isLive }) => isLive === true)
const isShowable = ({ id, derivativeName }: Trade) => id > 0 && Boolean(derivativeName?.trim())

/** The ids in the address are followed while the list is shown. Its other filters are read once, when the list opens. */
function addressed(field: FilterField<TradeFilters>): FilterField<TradeFilters> {
  if (field.name === 'botTypeId' || field.name === 'pnlRangeFilter') return field
  return { ...field, address: IDS.some((id) => id === field.name) ? 'followed' : 'read' }
}

/**
 * The user's trade list: which trades it opens with, and what is loaded when. The filters live in the store, so they
 * outlast a visit, and other screens can set them before they open the list.
 *
 * Two switches stand above the list: the scope (today or all days) and the mode (live or paper trades). The list decides
 * both by itself until somebody chooses:
 *
 * 1. `open` waits a few seconds for the bots' names and the account's summary. Then `decideMode` and `decideScope` go by
 *    the address, the filters in the store, the bots and the market's hours. Somebody who comes back from a trade finds
 *    the switches as they were left.
 * 2. `fetchTrades` loads the trades. The first ones may lead to others (`adaptToTrades`): to live trades that no bot told
 *    of, or to all days when today has none.
 * 3. Names or a summary that come after step 1 are made up for by `decideModeLate` and `decideScopeLate`.
 * 4. A link to another trade, bot or contract begins again with step 1's decisions (`followAddress`).
 * 5. `forgetAddress` clears the store of what only the address asked for, when the screen is left.
 */
export function useTradeList(markets: Readonly<Ref<readonly MarketType[]>>) {
  const store = useTradeListStore()
  const auth = useAuthStore()
  const bots = useBotListStore()
  const route = useRoute()
  const { path } = route
  const entry = historyEntry('choice')
  const leftChoice = isChoice(entry.found) ? entry.found : undefined

  const scope = ref<TradeScope>(leftChoice?.scope ?? 'overall')
  const mode = ref(leftChoice?.mode ?? modeOf(store.filters.isLive !== false))

  const isMarketOpen = computed(() => auth.AccountSnapshot?.isMarketOpen === true)
  const botsHaveLive = computed(() => hasLive(bots.names))
  const tradesHaveLive = ref(hasLive(store.items))
  /** Whether the mode's switch is there. Without live bots and trades, all are paper trades. */
  const showsMode = computed(() => botsHaveLive.value || tradesHaveLive.value)

  /** The query of the address that the list shows. The route may be ahead of it until the next load. */
  let shownQuery = route.query
  /** The store's filter by mode from before that address: it comes back when the address is left. */
  let isLiveBefore = store.filters.isLive

  /** Whether the list has been asked for. What is learnt of the account from then on comes late. */
  let hasOpened = false
  /** Whether a filter or a scope has been chosen: a late summary then leaves the scope alone. */
  let hasChosen = leftChoice !== undefined
  /** Whether the scope's switch was used, as may happen while the list still waits to open. */
  let hasChosenScope = false
  /** Whether the mode's switch was used at this address: that choice outlasts the address. */
  let hasChosenMode = false
  /** Whether the mode is final. Until then the first trades may change it. */
  let isModeSettled = leftChoice !== undefined
  /** Whether only the trades can tell the mode, as with a trade's id in the address. They are loaded in either mode. */
  let modeFollowsTrades = false
  /** Whether the list may go on to all days, once, when today has no trades. */
  let mayShowAllDays = leftChoice === undefined
  let isGone = false

  const fields = computed(() =>
    tradeFilterFields({ bots: bots.names, markets: markets.value, leaveDay })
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
  /** Whether the address names any filter. */
  const isAddressed = () => fields.value.some(({ name, address }) => address && name in shownQuery)

  const list = useList(fetchTrades, {
    fields,
    values,
    perPage: PAGE_SIZE,
    immediate: false,
    report: 'none',
    failureText: 'The trades could not be loaded',
  })

  // Step 1: the list opens.

  async function open(): Promise<void> {
    useTradeCompareStore().setAdminMode(false)
    await briefly(
      Promise.all([
        bots.names.length ? undefined : bots.fetchNames(),
        auth.AccountSnapshot ? undefined : auth.fetchDashboard(),
      ]),
    )
    if (isGone) return
    if (!leftChoice) {
      if (!hasChosenMode) decideMode()
      if (!hasChosenScope) decideScope()
    }
    hasOpened = true
    allowPage(list.page)
    await list.load()
    startRefresh()
  }

  function decideMode(): void {
    const expected = expectedMode()
    modeFollowsTrades = !expected
    mode.value = expected ?? usualMode()
  }

  /** The mode that the address asks for, or else the usual one; undefined where only the trades can tell. */
  function expectedMode(): TradeMode | undefined {
    if (!isAddressed()) return usualMode()
    if ('isLive' in shownQuery) return modeOf(shownQuery.isLive === 'true')
    const { botId, tradeId, derivativeId } = store.filters
    const bot = bots.names.find(({ id }) => id === botId)
    if (bot) return modeOf(bot.isLive === true)
    const hasId = Boolean(botId ?? tradeId ?? derivativeId)
    return hasId ? undefined : usualMode()
  }

  /** The mode chosen last, or else live for somebody who has a live bot. */
  function usualMode(): TradeMode {
    return modeOf(isLiveBefore ?? botsHaveLive.value)
  }

  function decideScope(): void {
    const { dateFor, dateFrom, dateTo } = store.filters
    const hasOtherDates = dateFor === 'yesterday' || Boolean(dateFrom ?? dateTo)
    const isForToday = isMarketOpen.value && !isAddressed() && !hasOtherDates
    scope.value = isForToday ? 'today' : 'overall'
  }

  // Step 2: the trades are loaded.

  type Query = Pick<ListQuery<TradeFilters>, 'page' | 'silent' | 'isWanted'>
  async function fetchTrades({ page, silent, isWanted }: Query): Promise<PagedList<Trade>> {
    followAddress()
    store.pageMeta.current_page = page
    store.setFilters({ dateFor: dateWithin(scope.value, store.filters.dateFor) })
    if (showsMode.value && !modeFollowsTrades) store.setFilters({ isLive: mode.value === 'live' })
    if (!silent) store.items = []
    const isBeyondLast = page > store.pageMeta.last_page
    const isHeld = await store.fetchTrades(page, PAGE_SIZE, silent)
    if (store.itemsFailed) throw new Error('No trades came')
    // A screen left before has asked for another list meanwhile, which the store holds now or will hold.
    if (!isHeld && !isBeyondLast && isWanted()) {
      allowPage(page)
      return fetchTrades({ page, silent, isWanted })
    }
    if (isWanted() && adaptToTrades(silent)) return fetchTrades({ page: 1, silent, isWanted })
    if (isWanted() && !silent) entry.leave({ scope: scope.value, mode: mode.value })
    return { data: store.items.filter(isShowable), meta: store.pageMeta }
  }

  /** The store asks for no page beyond the last one it knows, which may be that of another, shorter list. */
  function allowPage(page: number): void {
    store.pageMeta.last_page = Math.max(page, store.pageMeta.last_page)
  }

  /** Lets the loaded trades change mode or scope. Tells whether the list has to be asked for again. */
  function adaptToTrades(silent: boolean): boolean {
    if (!isModeSettled && settleMode()) return true
    const isEmptyDay = scope.value === 'today' && isMarketOpen.value && store.pageMeta.total === 0
    if (silent || !mayShowAllDays || !isEmptyDay) return false
    mayShowAllDays = false
    scope.value = 'overall'
    store.setFilters(datesOf('overall'))
    return true
  }

  /** Lets the first trades tell the mode that the bots didn't. Tells whether the mode has to be loaded anew. */
  function settleMode(): boolean {
    isModeSettled = true
    const isLive = hasLive(store.items)
    if (isLive) tradesHaveLive.value = true
    if (modeFollowsTrades) {
      modeFollowsTrades = false
      if (store.items.length) mode.value = modeOf(isLive)
      return false
    }
    if (!isLive || store.filters.isLive === true || botsHaveLive.value) return false
    mode.value = 'live'
    return true
  }

  // Step 3: the account's data come after the list has opened.

  /** The mode's switch appears with the bots' names: it has to say what the list shows. */
  function decideModeLate(): void {
    if (!hasOpened || !showsMode.value) return
    const { isLive } = store.filters
    const isFiltered = typeof isLive === 'boolean'
    const wanted = isFiltered ? modeOf(isLive) : expectedMode()
    if (!wanted) return
    modeFollowsTrades = false
    mode.value = wanted
    if (!isFiltered) filterLate({ isLive: wanted === 'live' })
  }
  watch([showsMode, () => bots.names], decideModeLate)

  /** The account's summary tells whether the market is open. */
  function decideScopeLate(isSummaryThere: boolean): void {
    if (!isSummaryThere || !hasOpened || hasChosen || list.page > 1) return
    const before = scope.value
    decideScope()
    if (scope.value !== before) filterLate(datesOf(scope.value))
  }
  watch(() => Boolean(auth.AccountSnapshot), decideScopeLate)

  /** Sets filters that the account decides. They don't count as chosen by the person. */
  function filterLate(filters: Partial<TradeFilters>): void {
    const before = hasChosen
    press(list, filters)
    hasChosen = before
  }

  // Step 4: a link leads to other trades while the list is shown.

  /** Opens the list anew for an address with other ids. Does nothing while these are the same. */
  function followAddress(): void {
    if (route.path !== path || IDS.every((id) => route.query[id] === shownQuery[id])) return
    forgetMode()
    isLiveBefore = store.filters.isLive
    shownQuery = route.query
    if (isAddressed()) store.setFilters({ isLive: null })
    hasChosenMode = false
    isModeSettled = false
    hasChosen = false
    mayShowAllDays = true
    decideMode()
    decideScope()
  }

  function forgetMode(): void {
    if (isAddressed() && showsMode.value && !hasChosenMode) store.setFilters({ isLive: isLiveBefore })
  }

  // Step 5: the screen is left.

  /** Other screens show trades by the same filters: what only the address asked for ends with the visit. */
  function forgetAddress(): void {
    for (const id of IDS) {
      if (store.filters[id] === Number(shownQuery[id])) store.setFilters({ [id]: null })
    }
    forgetMode()
  }
  tryOnScopeDispose(() => {
    isGone = true
    forgetAddress()
  })

  function chooseScope(chosen: TradeScope): void {
    hasChosen = true
    hasChosenScope = true
    scope.value = chosen
    press(list, datesOf(chosen))
  }

  function leaveDay(day: TradeFilters['dateFor']): void {
    chooseScope(scopeWithout(day, scope.value))
  }

  const { start: startRefresh } = useAutoRefresh(() => !list.loading && list.load({ silent: true }), {
    isMarketOpen: () => isMarketOpen.value,
  })
  void open()

  return {
    list,
    isMarketOpen,
    showsMode,
    scope: computed({ get: () => scope.value, set: chooseScope }),
    mode: computed({
      get: () => mode.value,
      set(chosen) {
        hasChosenMode = true
        mode.value = chosen
        press(list, { isLive: chosen === 'live' })
      },
    }),
    reload: () => list.show({ page: 1 }),
  }
}
