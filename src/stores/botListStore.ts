import { defineStore } from 'pinia'
import { reactive, ref, shallowRef } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { logFailure, logged } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { newestOnly, sessionGuard } from '@/shared/loads/sessionGuard'
import { reloadable } from '@/shared/steps/reloads'
import type { ActionAnswer, DateScope, PageMeta } from '@/types/api'
import type { Bot, BotFilters, BotListStats, BotQuickActionAnswer, BotSaveAnswer } from '@/types/bot'
import type { PeriodArgs } from '@/types/remote/bot'
import type { Trade, TradeFilters } from '@/types/trade'
import { exampleBot, noBot } from './placeholders'
import { newestOfEach, sharedLoads } from './sharedLoads'
import { holdsUserData } from './userData'

type BotTradeFilters = Partial<
  Pick<TradeFilters, 'derivativeType' | 'tradeType' | 'pnlFilter' | 'tradeStatus' | 'dateFor' | 'dateFrom' | 'dateTo'>
>

const MOST_TRADES_PER_PAGE = 100

const noFilters = (): BotFilters => ({
  statusFilter: null,
  botTypeId: null,
  pnlFilter: null,
  isLiveFilter: null,
  safeModeFilter: null,
  dateFrom: null,
  dateTo: null,
  dateFor: 'today',
  idFilter: null,
})

export const noStats = (): BotListStats => ({
  activeCount: 0,
  inactiveCount: 0,
  liveCount: 0,
  totalPnl: 0,
  totalBots: 0,
})

const noPages = (): PageMeta => ({ current_page: 1, from: null, last_page: 1, per_page: 10, to: null, total: 0 })

/** Returns the filters under the names that `botList` takes. Keys left undefined are not sent. */
export function listArguments(filters: Partial<BotFilters>) {
  return {
    statusFilter: filters.statusFilter || undefined,
    isLiveFilter: filters.isLiveFilter || undefined,
    safeModeFilter: filters.safeModeFilter || undefined,
    botTypeId: filters.botTypeId || undefined,
    pnlFilter: filters.pnlFilter || undefined,
    idFilter: filters.idFilter || undefined,
    for: filters.dateFor || undefined,
    from: filters.dateFrom || undefined,
    to: filters.dateTo || undefined,
  } satisfies Record<Exclude<keyof BotFilters, `date${string}`> | keyof PeriodArgs, unknown>
}

/** The part of a bot that choices and copies need. */
export type BotName = Pick<Bot, 'id' | 'name' | 'isLive'>

/** The signed-in user's bots, the bot that a screen has opened, and its trades. */
export const useBotListStore = defineStore('botListStore', () => {
  /** The rows are plain records, replaced with each answer. To change one, assign a new list. */
  const items = shallowRef<Bot[]>([])
  /** The names of all bots, whatever the filters of `items`. Empty until a screen has asked for them. */
  const names = shallowRef<BotName[]>([])
  const itemsLoading = ref(false)
  /** Whether the last request for `items` has failed: an empty list doesn't mean then that there are no bots. */
  const itemsFailed = ref(false)
  const editLoading = ref(false)
  const filters = ref(noFilters())
  const selectedBot = ref<Bot>(noBot())
  const trades = shallowRef<Trade[]>([])
  const tradesPageMeta = ref(noPages())
  const stats = ref(noStats())

  const startList = sharedLoads(itemsLoading)
  const startTrades = sharedLoads(itemsLoading)
  const startBot = sharedLoads(itemsLoading)
  const startRecord = newestOfEach()
  const startNames = newestOnly()

  function selectBot(bot: Bot): void {
    startBot.cancel()
    selectedBot.value = bot
  }

  /** Loads the list. Tells whether `items` now holds this answer. */
  async function loadBots(silent = false): Promise<boolean> {
    if (!silent) console.log('Fetching bots list...::')
    const { isNewest, finish } = startList(silent)
    try {
      const args = listArguments(filters.value)
      const answer = await remoteCall('bot', 'botList', args)
      if (!isNewest()) return false
      items.value = recordsOf(answer.data)
      itemsFailed.value = false
      if (answer.meta?.stats) stats.value = answer.meta.stats
      return true
    } catch (error) {
      if (!isNewest()) return false
      logFailure(error)
      itemsFailed.value = true
      if (!silent) items.value = []
      return false
    } finally {
      finish()
    }
  }

  const { load: fetchBots } = reloadable(loadBots, [true])

  /** Loads the names of all bots. Tells whether they are up to date. */
  async function fetchNames(): Promise<boolean> {
    const isNewest = startNames()
    try {
      const { data } = await remoteCall('bot', 'botList')
      if (isNewest()) names.value = recordsOf(data).map(({ id, name, isLive }) => ({ id, name, isLive }))
      return isNewest()
    } catch (error) {
      if (isNewest()) logFailure(error, 'Error fetching bot names:')
      return false
    }
  }

  /** Loads a page of the selected bot's trades. Tells whether `trades` now holds this answer. */
  async function fetchBotTrades(
    page = 1,
    perPage = 10,
    silent = false,
    wanted: BotTradeFilters = {},
  ): Promise<boolean> {
    if (page > 1 && page > tradesPageMeta.value.last_page) return false
    const botId = selectedBot.value.id
    const { isNewest, finish } = startTrades(silent)
    const isWanted = () => isNewest() && selectedBot.value.id === botId
    try {
      const answer = await remoteCall('bot', 'botTrades', {
        data: { botId },
        page,
        perPage: Math.min(perPage, MOST_TRADES_PER_PAGE),
        derivativeType: wanted.derivativeType || undefined,
        tradeType: wanted.tradeType || undefined,
        pnlFilter: wanted.pnlFilter || undefined,
        tradeStatus: wanted.tradeStatus || undefined,
        for: wanted.dateFor || undefined,
        from: wanted.dateFrom || undefined,
        to: wanted.dateTo || undefined,
      })
      if (!isWanted()) return false
      if (answer.meta) tradesPageMeta.value = answer.meta
      trades.value = recordsOf(answer.data)
      return true
    } catch (error) {
      if (!isWanted()) return false
      logFailure(error)
      if (!silent && page === 1) trades.value = []
      return false
    } finally {
      finish()
    }
  }

  async function fetchBot(id: number, silent = false, period: DateScope | null = null): Promise<Bot> {
    const { isNewest, finish } = startBot(silent)
    const isNewestOfBot = startRecord(id)
    try {
      const data = { botId: id, for: period ?? undefined }
      const bot = answerData(await remoteCall('bot', 'botShow', { data }))
      if (!bot?.id) throw new Error('Bot data not found in response')
      if (isNewestOfBot()) {
        items.value = items.value.map((held) => (held.id === bot.id ? bot : held))
        if (isNewest()) selectedBot.value = bot
      }
      return bot
    } catch (error) {
      logFailure(error, 'Error fetching bot:')
      throw error
    } finally {
      finish()
    }
  }

  /**
   * Awaits the change of a bot. Answers that were asked for before it are dropped from then on, since they would bring
   * the bot's former settings back.
   */
  async function changed<Answer>(botId: number | undefined, request: Promise<Answer>, label?: string): Promise<Answer> {
    const answer = await logged(request, label)
    if (botId) startRecord(botId)
    return answer
  }

  /** Sends a change, and does what has to follow before the change counts as done. */
  async function edit<Answer>(send: () => Promise<Answer>, follow: () => unknown): Promise<Answer> {
    const isSameSession = sessionGuard()
    editLoading.value = true
    try {
      const answer = await send()
      if (isSameSession()) await follow()
      return answer
    } finally {
      if (isSameSession()) editLoading.value = false
    }
  }

  const refreshNames = () => names.value.length > 0 && fetchNames()
  const refreshLists = () => Promise.all([fetchBots(), refreshNames()])

  /**
   * Creates a bot, or changes the one whose `id` is given. This doesn't wait for the list: a screen that shows it loads
   * it anew.
   */
  function updateBots(bot: Partial<Bot>): Promise<BotSaveAnswer> {
    console.log('Updating bot...::')
    return edit(
      () => changed(bot.id, remoteCall('bot', 'saveBot', { data: bot })),
      () => void refreshNames(),
    )
  }

  function duplicateBot(botId: number, name: string): Promise<BotSaveAnswer> {
    return edit(
      () => logged(remoteCall('bot', 'duplicateBot', { data: { botId, name } }), 'Error duplicating bot:'),
      refreshLists,
    )
  }

  function deleteBot(id: number, confirm: string): Promise<ActionAnswer> {
    console.log('Deleting bot...::', id)
    return edit(() => changed(id, remoteCall('bot', 'deleteBot', { data: { id, confirm } })), refreshLists)
  }

  async function toggle(id: number, flag: 'status' | 'isLive', current: boolean, label: string): Promise<void> {
    try {
      const bot = items.value.find((held) => held.id === id)
      if (!bot) throw new Error('Bot not found')
      await updateBots({ id, [flag]: !current })
      await fetchBots()
      // The list holds fresh records by now, but the old one may still be shown as the selected bot, which notices a
      // change only through `reactive`.
      reactive(bot)[flag] = !current
    } catch (error) {
      logFailure(error, label)
      throw error
    }
  }

  function toggleBotStatus(id: number, current: boolean): Promise<void> {
    return toggle(id, 'status', current, 'Error toggling bot status:')
  }

  function toggleBotLive(id: number, current: boolean): Promise<void> {
    return toggle(id, 'isLive', current, 'Error toggling bot live status:')
  }

  function fetchBotSuggestedScripts(botId: number) {
    const request = remoteCall('bot', 'botSuggestedScripts', { data: { botId } })
    return logged(request, 'Error fetching suggested scripts:')
  }

  function performBotQuickAction(botId: number, action: string): Promise<BotQuickActionAnswer> {
    const request = remoteCall('bot', 'botQuickAction', { data: { botId, action } })
    return changed(botId, request, 'Error performing bot quick action:')
  }

  function setFilters(partial: Partial<BotFilters>): void {
    Object.assign(filters.value, partial)
  }

  function clearFilters(): void {
    setFilters(noFilters())
  }

  function resetStore(): void {
    startList.cancel()
    startTrades.cancel()
    selectBot(exampleBot())
    startNames()
    items.value = []
    names.value = []
    trades.value = []
    itemsLoading.value = false
    itemsFailed.value = false
    editLoading.value = false
    clearFilters()
    tradesPageMeta.value = noPages()
  }

  holdsUserData(() => {
    resetStore()
    stats.value = noStats()
  })

  return {
    items,
    names,
    itemsLoading,
    itemsFailed,
    editLoading,
    filters,
    selectedBot,
    trades,
    tradesPageMeta,
    stats,
    selectBot,
    fetchBots,
    fetchNames,
    fetchBotTrades,
    fetchBot,
    updateBots,
    duplicateBot,
    deleteBot,
    toggleBotStatus,
    toggleBotLive,
    fetchBotSuggestedScripts,
    performBotQuickAction,
    setFilters,
    clearFilters,
    resetStore,
  }
})
