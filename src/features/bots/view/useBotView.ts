import { computed, inject, provide, ref, watch, type InjectionKey } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { readFirst } from '@/shared/forms/changes'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import { useBotListStore } from '@/stores/botListStore'
import { fetchMarketTypes } from '@/stores/marketTypes'
import { usePlanStore } from '@/stores/planStore'
import { useAutoRefresh } from '@/stores/useAutoRefresh'
import type { Bot, BotModification } from '@/types/bot'
import type { MarketType } from '@/types/market'
import type { Trade } from '@/types/trade'
import { keysIn, normaliseBot } from './botRecord'
import type { BotMode } from './modes'

const MOST_CHANGES = 20

/** The bot's figures of all time, and those of today. */
interface Records {
  overall: Bot
  today: Bot
}

/** The state of one bot's page: what the panels show, and how they change the bot. */
function createBotView(mode: BotMode, id: number) {
  const auth = useAuthStore()
  const bots = useBotListStore()
  const plan = usePlanStore()

  const records = useLoad<Records>(
    async ({ silent }): Promise<Records> => {
      const [overall, today] = await Promise.all([mode.show(id, undefined, silent), mode.show(id, 'today', true)])
      const held = records.data.value
      return {
        overall: overall ? normaliseBot(overall) : held.overall,
        today: today ? normaliseBot(today) : held.today,
      }
    },
    {
      initial: { overall: normaliseBot(), today: normaliseBot() },
      immediate: false,
      report: 'none',
      failureText: 'The bot could not be loaded',
    },
  )
  const latest = useLoad<Trade[]>(() => mode.latestTrades(id), {
    initial: [],
    immediate: false,
    report: 'none',
    beside: true,
  })
  const marketTypes = useLoad<MarketType[]>(fetchMarketTypes, { initial: [], beside: true })
  const changes = useLoad<BotModification[]>(
    async () =>
      recordsOf((await remoteCall('bot', 'botModifications', { data: { botId: id, limit: MOST_CHANGES } })).data),
    { initial: [], immediate: false, beside: true },
  )

  const bot = computed(() => records.data.value.overall)
  const today = computed(() => records.data.value.today)
  const isLoaded = computed(() => bot.value.id > 0)
  const isMarketOpen = computed(() => auth.AccountSnapshot?.isMarketOpen === true)
  /** The plan's limits for the bot's settings; null for staff, whom the owner's plan doesn't bind. */
  const limits = computed(() => (mode.isBoundByPlan ? plan.limit : null))

  /** The markets that the bot trades, in the order in which the service lists them. */
  const markets = computed(() => {
    const keys = keysIn(bot.value.enableMarkets)
    const types = marketTypes.data.value
    return types.length ? types.filter(({ key }) => keys.includes(key)) : keys.map((key) => ({ key, name: key }))
  })

  async function loadBotView(): Promise<boolean> {
    if (!(await records.load())) {
      if (records.failed.value) notify('negative', 'Failed to load bot')
      return false
    }
    if (!isLoaded.value) return false
    bots.selectBot(bot.value)
    void latest.load()
    return true
  }

  /**
   * Loads the page's data anew, and tells whether the bot itself is up to date. The answers of earlier refreshes are
   * dropped.
   */
  async function refreshBot(silent = true): Promise<boolean> {
    if (!marketTypes.data.value.length) void marketTypes.load()
    if (!isLoaded.value) return loadBotView()
    if (auth.isAdmin) void changes.load({ silent: true })
    void latest.load({ silent })
    const isDone = await records.load({ silent })
    if (!isDone && !silent && records.failed.value) notify('negative', 'Failed to load bot')
    return isDone
  }

  /** Shows a saved change at once, before the bot has been loaded anew. */
  function changed(change: Partial<Bot>): void {
    records.data.value = { ...records.data.value, overall: { ...bot.value, ...change } }
    bots.selectBot(bot.value)
  }

  /**
   * Reads the bot as it is by now, for a change that depends on that: another tab, the phone or the bot itself may have
   * changed it.
   */
  async function readBot(): Promise<Bot> {
    return normaliseBot((await readFirst(mode.show(id, undefined, true))) ?? bot.value)
  }

  const reload = () => refreshBot()

  const isRefreshing = ref(false)
  const seconds = ref(5)
  useKeptChoice('refreshes the bot', isRefreshing)
  useKeptChoice('refreshes the bot every', seconds)
  watch(isMarketOpen, (isOpen) => {
    if (!isOpen) isRefreshing.value = false
  })
  // A bot that could not be loaded is loaded again only by hand.
  const { start } = useAutoRefresh(() => !isLoaded.value || refreshBot(), {
    isMarketOpen: () => isMarketOpen.value,
    every: () => (isRefreshing.value ? seconds.value * 1000 : 0),
  })

  void plan.ensureLimits()

  return {
    id,
    mode,
    bot,
    today,
    isLoaded,
    loading: records.loading,
    failed: records.failed,
    latest,
    marketTypes,
    markets,
    changes,
    limits,
    isMarketOpen,
    autoRefresh: { isOn: isRefreshing, seconds, start },
    loadBotView,
    refreshBot,
    changed,
    readBot,
    saveBotChange: (change: Partial<Bot>) => mode.save(id, change),
    /**
     * The options of `useAction` that all steps here share: each of them acts on this bot, whatever its arguments are.
     */
    onBot: { record: () => `${mode.record} ${id}`, shows: reload, recheck: reload },
  }
}

export type BotView = ReturnType<typeof createBotView>

const BOT_VIEW: InjectionKey<BotView> = Symbol('bot view')

export function provideBotView(mode: BotMode, id: number): BotView {
  const view = createBotView(mode, id)
  provide(BOT_VIEW, view)
  return view
}

/** Returns the state of the page that the calling panel stands on. */
export function useBotView(): BotView {
  const view = inject(BOT_VIEW)
  if (!view) throw new Error("A panel of a bot's page stands outside of it")
  return view
}
