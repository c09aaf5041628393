import { useEventListener, useTimeoutFn } from '@vueuse/core'
import { computed, onBeforeUnmount, reactive, ref, shallowRef, watch } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { botName } from '@/shared/formats/botName'
import { withChanges } from '@/shared/forms/changes'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { newestOnly, onSessionEnd, sessionGuard } from '@/shared/loads/sessionGuard'
import { useLoad } from '@/shared/loads/useLoad'
import { askBeforeLeaving } from '@/shared/page/departure'
import { tellStepUndone } from '@/shared/steps/endedSession'
import { notify } from '@/shared/steps/notify'
import type { MarketKey } from '@/types/market'
import type { Trade } from '@/types/trade'
import { isEntered } from '../widgets/settings/checks'
import { allMarkets, DESK_MARKETS } from './deskMarkets'
import { allOf, useLiveTradingStore } from './liveTradingStore'

/** In milliseconds. Budgets are saved once nothing has been typed for this long. */
const BUDGETS_REST = 1000

export type BudgetName = 'total_budget' | 'script_budget'

/** A budget is null while its field is empty, and NaN while it holds a slip. */
interface DeskForm extends Record<BudgetName, number | null> {
  enabled_markets: MarketKey[]
}

type Typed = ReadonlyMap<BudgetName, number | null>
type Switched = ReadonlyMap<MarketKey, boolean>

/**
 * Returns the changes to the form as two records, for `withChanges` to apply the difference between them. A market that
 * was switched on is listed only in `edited`, and one that was switched off only in `before`. Markets and budgets that
 * are in neither stay as they are.
 */
function changesOf(typed: Typed, switched: Switched): { edited: Partial<DeskForm>; before: Partial<DeskForm> } {
  const changedMarkets = [...switched.keys()]
  return {
    edited: {
      total_budget: typed.get('total_budget'),
      script_budget: typed.get('script_budget'),
      enabled_markets: changedMarkets.filter((market) => switched.get(market)),
    },
    before: { enabled_markets: changedMarkets.filter((market) => !switched.get(market)) },
  }
}

const enteredIn = (typed: Typed): Typed => new Map([...typed].filter(([, budget]) => isEntered(budget)))

/** Removes saved changes from those to be saved, unless they were changed again meanwhile. */
function forget<Key, Value>(changes: Map<Key, Value>, saved: ReadonlyMap<Key, Value>): void {
  for (const [key, value] of saved) if (changes.get(key) === value) changes.delete(key)
}

export type Desk = ReturnType<typeof useDesk>

/**
 * The bot that is traded by hand, what it may spend and what it holds. Whatever was typed or loaded for one bot never
 * reaches another. `refreshMarkets` brings the markets' figures up to date.
 */
export function useDesk(refreshMarkets: () => Promise<unknown>) {
  const store = useLiveTradingStore()
  const botId = ref<number | null>(null)
  /** The form's values until the bot's own configuration has loaded. */
  const former = shallowRef<DeskForm>({ total_budget: null, script_budget: null, enabled_markets: allMarkets() })
  /** The budgets and markets that were changed here and aren't stored yet. */
  const typed = reactive(new Map<BudgetName, number | null>())
  const switched = reactive(new Map<MarketKey, boolean>())
  /** Whether the bot's configuration has loaded. Only then may the form be edited and sent. */
  const isConfigured = ref(false)
  const configurationFailed = ref(false)
  const saveFailed = ref(false)
  /** The market that narrow screens show. */
  const tab = ref<MarketKey>('nifty_50')
  useKeptChoice('bot traded by hand', botId)
  useKeptChoice('market traded by hand', tab)
  /** The bot that a kept tab was chosen for, until its configuration has loaded. */
  let tabKeptFor = botId.value
  const beginChoice = newestOnly()
  const saves = new Map<number, Promise<boolean>>()

  const bot = computed(() => store.manualTradeBots.find(({ id }) => id === botId.value))
  const form = computed(() => {
    const present: DeskForm = isConfigured.value ? store.configuration : former.value
    const { edited, before } = changesOf(typed, switched)
    return withChanges(present, edited, before)
  })
  /** False while the field of a budget is empty or wrong. The stored budget still holds then, but nobody sees it. */
  const areBudgetsEntered = computed(() => enteredIn(typed).size === typed.size)
  const markets = computed(() => DESK_MARKETS.filter(({ key }) => form.value.enabled_markets.includes(key)))

  const {
    data: held,
    loading: tradesLoading,
    failed: tradesFailed,
    load: loadOpenTrades,
  } = useLoad(
    async () => {
      const id = botId.value
      if (id === null) return null
      const { data } = await remoteCall('liveTrading', 'getOpenTrades', { data: { bot_id: id } })
      if (!data) throw new Error('The answer tells no trades')
      return { botId: id, trades: recordsOf(allOf(data)), at: new Date() }
    },
    {
      initial: null as { botId: number; trades: Trade[]; at: Date } | null,
      immediate: false,
      label: 'Error fetching open trades:',
    },
  )
  /** The open trades of the chosen bot, undefined until they have loaded. */
  const openTrades = computed(() => (held.value?.botId === botId.value ? held.value?.trades : undefined))
  /** When the open trades were loaded: their figures don't move by themselves. */
  const tradesLoadedAt = computed(() => (openTrades.value ? held.value?.at : undefined))
  const areTradesKnown = computed(() => openTrades.value !== undefined && !tradesFailed.value && !tradesLoading.value)

  const loadScripts = (options?: { silent?: boolean }) =>
    store.fetchSuggestedScripts(
      markets.value.map(({ key }) => key),
      options,
    )

  /** Loads trades, scripts and markets anew, and tells whether the trades are up to date. */
  async function refreshAll(): Promise<boolean> {
    if (botId.value === null || !markets.value.length) return false
    const [areTradesShown] = await Promise.all([loadOpenTrades(), loadScripts(), refreshMarkets()])
    return areTradesShown
  }

  async function loadConfiguration(): Promise<void> {
    const id = botId.value
    if (id === null) return
    const isNewest = beginChoice()
    configurationFailed.value = false
    // A save of this bot may still be under way. A load before its end would bring the former values back.
    await saves.get(id)
    if (!isNewest()) return
    const isLoaded = await store.loadConfiguration(id)
    if (!isNewest()) return
    isConfigured.value = isLoaded
    configurationFailed.value = !isLoaded
    if (!isLoaded) return
    if (id !== tabKeptFor) tab.value = form.value.enabled_markets[0] ?? tab.value
    tabKeptFor = null
  }

  async function selectBot(id: number | null): Promise<void> {
    sendPending()
    botId.value = id
    // The former bot's markets stay on the screen until this bot's are known, so that nothing jumps. They are not
    // saved.
    former.value = { ...form.value, total_budget: null, script_budget: null }
    typed.clear()
    switched.clear()
    saveFailed.value = false
    configurationFailed.value = false
    isConfigured.value = false
    beginChoice()
    store.updateConfigurationLocally({ bot_id: id })
    if (id === null) await loadOpenTrades()
    else await Promise.all([loadOpenTrades(), loadConfiguration(), store.fetchSuggestedScripts(), refreshMarkets()])
  }

  /**
   * Loads the list of bots, and chooses the first if none is chosen. While it loads, the former list shows, from which
   * a bot may be chosen: it stays chosen if the new list has it.
   */
  async function loadBots(): Promise<void> {
    await store.fetchManualTradeBots()
    if (gone || store.botsFailed || bot.value) return
    await selectBot(store.manualTradeBots[0]?.id ?? null)
  }

  async function saveConfigurationNow(): Promise<void> {
    const own = bot.value
    if (!own || !isConfigured.value) return
    const sameSession = sessionGuard()
    // A budget that is still being typed isn't saved yet.
    const budgets: Typed = resting.isPending.value ? new Map() : enteredIn(typed)
    const ticks: Switched = new Map(switched)
    const { edited, before } = changesOf(budgets, ticks)
    const saving = store.saveConfiguration(edited, before)
    saves.set(own.id, saving)
    const isSaved = await saving
    if (saves.get(own.id) !== saving) return
    saves.delete(own.id)
    if (!sameSession()) {
      // The bot goes on with its former budgets and markets.
      if (!isSaved) tellStepUndone()
      return
    }
    const isShown = !gone && botId.value === own.id
    if (isShown) saveFailed.value = !isSaved
    else if (!isSaved) {
      notify('negative', `The configuration of ${botName(own)} could not be saved. ${store.saveRefusal}`.trim())
    }
    if (!isShown || !isSaved) return
    forget(typed, budgets)
    forget(switched, ticks)
    await refreshAll()
  }

  const resting = useTimeoutFn(saveConfigurationNow, BUDGETS_REST, { immediate: false })

  function sendPending(): void {
    if (!resting.isPending.value) return
    resting.stop()
    void saveConfigurationNow()
  }

  function setBudget(name: BudgetName, value: number | null): void {
    typed.set(name, value)
    resting.start()
  }

  function setMarketEnabled(market: MarketKey, on: boolean): void {
    switched.set(market, on)
    void saveConfigurationNow()
  }

  watch(markets, ([first]) => {
    if (first && !form.value.enabled_markets.includes(tab.value)) tab.value = first.key
  })

  if (botId.value !== null) void selectBot(botId.value)

  let gone = false
  onBeforeUnmount(() => {
    gone = true
    sendPending()
  })
  // Nobody presses a button to save a budget: whoever closes the page takes it for saved.
  const isSameSession = sessionGuard()
  useEventListener(window, 'beforeunload', (event) => {
    if (isSameSession() && (resting.isPending.value || store.savingConfiguration)) askBeforeLeaving(event)
  })
  onSessionEnd(() => {
    resting.stop()
    botId.value = null
    isConfigured.value = false
  })

  return {
    botId,
    bot,
    form,
    areBudgetsEntered,
    isConfigured,
    configurationFailed,
    saveFailed,
    markets,
    tab,
    openTrades,
    tradesLoadedAt,
    areTradesKnown,
    tradesLoading,
    tradesFailed,
    loadOpenTrades,
    loadScripts,
    loadConfiguration,
    refreshAll,
    loadBots,
    selectBot,
    saveConfigurationNow,
    setBudget,
    setMarketEnabled,
  }
}
