import { useTimeoutFn } from '@vueuse/core'
import { computed, onBeforeUnmount, ref, watch } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { notify } from '@/shared/notify'
import { newestOnly, onSessionEnd, sessionGuard } from '@/shared/sessionGuard'
import { useLoad } from '@/shared/useLoad'
import type { MarketKey } from '@/types/market'
import type { Trade } from '@/types/trade'
import { allMarkets, DESK_MARKETS } from './deskMarkets'
import { useLiveTradingStore } from './liveTradingStore'

/** Edits of the budgets are saved once they have rested this long. */
const REST = 1000

/** A budget field may be empty. */
interface DeskForm {
  total_budget: number | null
  script_budget: number | null
  enabled_markets: MarketKey[]
}

export type Desk = ReturnType<typeof useDesk>

/**
 * The bot that is traded by hand, what it may spend and what it holds. What was typed or asked for one bot never
 * reaches another. `refreshMarkets` brings the markets' figures up to date.
 */
export function useDesk(refreshMarkets: () => Promise<unknown>) {
  const store = useLiveTradingStore()
  const botId = ref<number | null>(null)
  const form = ref<DeskForm>({ total_budget: null, script_budget: null, enabled_markets: allMarkets() })
  /** Only then may the form be edited and sent. */
  const isConfigured = ref(false)
  const configurationFailed = ref(false)
  const saveFailed = ref(false)
  /** The market that narrow screens show. */
  const tab = ref<MarketKey>('nifty_50')
  const beginChoice = newestOnly()
  const saves = new Map<number, Promise<boolean>>()

  const bot = computed(() => store.manualTradeBots.find(({ id }) => id === botId.value))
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
      return { botId: id, trades: data }
    },
    {
      initial: null as { botId: number; trades: Trade[] } | null,
      immediate: false,
      label: 'Error fetching open trades:',
    },
  )
  /** Unknown until this bot's have been loaded. */
  const openTrades = computed(() => (held.value?.botId === botId.value ? held.value?.trades : undefined))
  const areTradesKnown = computed(() => openTrades.value !== undefined && !tradesFailed.value && !tradesLoading.value)

  async function refreshAll(): Promise<void> {
    const keys = markets.value.map(({ key }) => key)
    if (botId.value === null || !keys.length) return
    await Promise.all([loadOpenTrades(), store.fetchSuggestedScripts(keys), refreshMarkets()])
  }

  async function loadConfiguration(): Promise<void> {
    const id = botId.value
    if (id === null) return
    const isNewest = beginChoice()
    configurationFailed.value = false
    // Coming back to a bot must not bring back what a save of it is just replacing.
    await saves.get(id)
    if (!isNewest()) return
    const isLoaded = await store.loadConfiguration(id)
    if (!isNewest()) return
    isConfigured.value = isLoaded
    configurationFailed.value = !isLoaded
    if (!isLoaded) return
    const { total_budget, script_budget, enabled_markets } = store.configuration
    form.value = { total_budget, script_budget, enabled_markets: [...enabled_markets] }
    tab.value = enabled_markets[0] ?? tab.value
  }

  async function selectBot(id: number | null): Promise<void> {
    sendPending()
    botId.value = id
    // The markets stay until this bot's are known, so that nothing jumps; they are sent no more than the budgets.
    form.value = { ...form.value, total_budget: null, script_budget: null }
    isConfigured.value = configurationFailed.value = saveFailed.value = false
    beginChoice()
    store.updateConfigurationLocally({ bot_id: id })
    if (id === null) await loadOpenTrades()
    else await Promise.all([loadOpenTrades(), loadConfiguration(), store.fetchSuggestedScripts(), refreshMarkets()])
  }

  /** Until a new list has come the former one shows, from which a bot may be chosen: it stays chosen if it is there. */
  async function loadBots(): Promise<void> {
    await store.fetchManualTradeBots()
    if (gone || store.botsFailed || bot.value) return
    await selectBot(store.manualTradeBots[0]?.id ?? null)
  }

  async function saveConfigurationNow(): Promise<void> {
    const own = bot.value
    if (!own || !isConfigured.value) return
    const sameSession = sessionGuard()
    const saving = store.saveConfiguration(form.value)
    saves.set(own.id, saving)
    const isSaved = await saving
    if (!sameSession() || saves.get(own.id) !== saving) return
    saves.delete(own.id)
    const isShown = !gone && botId.value === own.id
    if (isShown) saveFailed.value = !isSaved
    else if (!isSaved) {
      notify('negative', `The configuration of ${own.name} could not be saved. ${store.saveRefusal}`.trim())
    }
    if (isShown && isSaved) await refreshAll()
  }

  const resting = useTimeoutFn(saveConfigurationNow, REST, { immediate: false })

  function sendPending(): void {
    if (!resting.isPending.value) return
    resting.stop()
    void saveConfigurationNow()
  }

  function setBudget(name: 'total_budget' | 'script_budget', value: number | null): void {
    form.value = { ...form.value, [name]: value }
    resting.start()
  }

  function setMarketEnabled(market: MarketKey, on: boolean): void {
    const others = form.value.enabled_markets.filter((key) => key !== market)
    form.value = { ...form.value, enabled_markets: on ? [...others, market] : others }
    void saveConfigurationNow()
  }

  watch(markets, ([first]) => {
    if (first && !form.value.enabled_markets.includes(tab.value)) tab.value = first.key
  })

  let gone = false
  onBeforeUnmount(() => {
    gone = true
    sendPending()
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
    isConfigured,
    configurationFailed,
    saveFailed,
    markets,
    tab,
    openTrades,
    areTradesKnown,
    tradesLoading,
    tradesFailed,
    loadOpenTrades,
    loadConfiguration,
    refreshAll,
    loadBots,
    selectBot,
    saveConfigurationNow,
    setBudget,
    setMarketEnabled,
  }
}
