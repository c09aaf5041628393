import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { apiErrorMessage, failureBody, hasUnknownOutcome, logFailure, messageOf } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { isSame, readFirst, withChanges } from '@/shared/forms/changes'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { tellStepUndone } from '@/shared/steps/endedSession'
import { sharedLoads } from '@/stores/sharedLoads'
import { holdsUserData } from '@/stores/userData'
import type { LiveTradingConfiguration, ManualTradeAnswer, ManualTradeBot, ScriptsByMarket } from '@/types/liveTrading'
import type { MarketKey } from '@/types/market'
import type { Trade } from '@/types/trade'
import { allMarkets } from './deskMarkets'

export type TradeType = 'buy' | 'sell'

export type TradeActionResult =
  | { success: true; message: string; trade: Trade }
  /** `unanswered` is set when no answer came: the service may have done it all the same. */
  | { success: false; message: string; unanswered?: Error }

type Settings = Omit<LiveTradingConfiguration, 'bot_id'>
type Changes = { [Name in keyof Settings]?: Settings[Name] | null }

const noConfiguration = (): LiveTradingConfiguration => ({
  bot_id: null,
  total_budget: 0,
  script_budget: 0,
  enabled_markets: allMarkets(),
})

/**
 * Returns the entries of a list, even if it comes as an object: a service that filters a list may keep its keys. Trades
 * and budgets must not read as "none" because of that.
 */
export const allOf = <Entry>(list: readonly Entry[]): Entry[] => Object.values(list)

async function fetchConfiguration(botId: number | null): Promise<LiveTradingConfiguration> {
  const { data } = await remoteCall('liveTrading', 'getConfiguration', { data: { bot_id: botId } })
  if (!data) throw new Error('The answer tells no configuration')
  return {
    bot_id: data.bot_id ?? null,
    total_budget: toNumber(data.total_budget),
    script_budget: toNumber(data.script_budget),
    enabled_markets: allOf(data.enabled_markets ?? allMarkets()),
  }
}

/** Trading by hand: the bots that allow it, what the chosen one may spend, and contracts to trade. */
export const useLiveTradingStore = defineStore('liveTradingStore', () => {
  const scriptsByMarket = shallowRef<ScriptsByMarket>({})
  const scriptsLoadedAt = shallowRef<Date | null>(null)
  const configuration = ref(noConfiguration())
  const manualTradeBots = shallowRef<ManualTradeBot[]>([])
  const scriptsLoading = ref(false)
  const configurationLoading = ref(false)
  const savingConfiguration = ref(false)
  /** Why the last save failed, or that this is uncertain. Empty where the service gave no reason. */
  const saveRefusal = ref('')
  const botsLoading = ref(false)
  /** Whether the last load of the scripts, or of the bots, failed: that there are none to show means nothing then. */
  const scriptsFailed = ref(false)
  const botsFailed = ref(false)

  const startBots = sharedLoads(botsLoading)
  const startConfiguration = sharedLoads(configurationLoading)
  const startScripts = sharedLoads(scriptsLoading)
  const startSave = sharedLoads(savingConfiguration)

  async function fetchManualTradeBots(): Promise<void> {
    const { isNewest, finish } = startBots(false)
    try {
      const { data } = await remoteCall('liveTrading', 'getManualTradeBots')
      if (!isNewest()) return
      if (data) manualTradeBots.value = recordsOf(allOf(data))
      botsFailed.value = false
    } catch (error) {
      if (!isNewest()) return
      logFailure(error, 'Error fetching manual trade bots:')
      manualTradeBots.value = []
      botsFailed.value = true
    } finally {
      finish()
    }
  }

  /**
   * Loads a bot's configuration, and tells whether it is held now. An answer that comes after another bot was chosen is
   * dropped.
   */
  async function loadConfiguration(botId: number | null = null): Promise<boolean> {
    const { isNewest, finish } = startConfiguration(false)
    const chosen = configuration.value.bot_id
    const isWanted = () => isNewest() && configuration.value.bot_id === chosen
    try {
      const loaded = await fetchConfiguration(botId ?? chosen)
      if (!isWanted()) return false
      configuration.value = loaded
      return true
    } catch (error) {
      if (isWanted()) logFailure(error, 'Error loading configuration:')
      return false
    } finally {
      finish()
    }
  }

  /** The last save that was begun. The next one is sent after its answer, so that none overtakes another. */
  let lastSave: Promise<unknown> = Promise.resolve()

  /**
   * Saves what was changed since `before`, over what the service holds by then: the budgets are the bot's own, and may
   * have been changed elsewhere. Tells whether the service stored it. Once another bot is chosen, the answer changes
   * nothing here.
   */
  function saveConfiguration(changes: Changes, before?: Changes): Promise<boolean> {
    const { bot_id: botId } = configuration.value
    if (botId === null) {
      console.error('No bot selected')
      return Promise.resolve(false)
    }
    const sameSession = sessionGuard()
    const { finish } = startSave(false)
    const saving = lastSave.then(() => sameSession() && send(botId, changes, before, sameSession)).finally(finish)
    lastSave = saving
    return saving
  }

  async function send(
    botId: number,
    changes: Changes,
    before: Changes | undefined,
    sameSession: () => boolean,
  ): Promise<boolean> {
    const hold = (held: LiveTradingConfiguration) => {
      if (sameSession() && configuration.value.bot_id === botId) configuration.value = held
    }
    const entered = Object.fromEntries(Object.entries(changes).filter(([, value]) => value !== null))
    /** Loads what the service holds, and lays the changes over it. */
    async function layOver() {
      const present = { ...(await readFirst(fetchConfiguration(botId))), bot_id: botId }
      hold(present)
      return { present, changed: withChanges(present, entered, before) }
    }
    /** Tells whether the service has stored the changes, as it may have done without an answer. */
    async function isStored(): Promise<boolean> {
      try {
        const { present, changed } = await layOver()
        return isSame(present, changed)
      } catch (error) {
        logFailure(error, 'Error loading configuration:')
        saveRefusal.value = 'This is not certain, as the service did not answer.'
        return false
      }
    }
    try {
      const { changed } = await layOver()
      const { data: stored } = await remoteCall('liveTrading', 'saveConfiguration', { data: changed })
      if (stored) {
        const { total_budget, script_budget } = stored
        hold({ ...changed, total_budget: toNumber(total_budget), script_budget: toNumber(script_budget) })
      }
      saveRefusal.value = ''
      return Boolean(stored)
    } catch (error) {
      logFailure(error, 'Error saving configuration:')
      saveRefusal.value = apiErrorMessage(error, '')
      if (!hasUnknownOutcome(error)) return false
      if (sameSession()) return isStored()
      // Nobody can look any more, and an unknown outcome must not be told as a failure.
      tellStepUndone(true)
      return true
    }
  }

  /** Changes the held configuration without saving it. Another bot begins without the former one's values. */
  function updateConfigurationLocally(changes: Partial<LiveTradingConfiguration>): void {
    const isOther = changes.bot_id !== undefined && changes.bot_id !== configuration.value.bot_id
    configuration.value = { ...(isOther ? noConfiguration() : configuration.value), ...changes }
  }

  /**
   * Loads the suggested scripts, and tells whether they are up to date. A silent load that fails keeps those that are
   * held.
   */
  async function fetchSuggestedScripts(
    markets: readonly MarketKey[] = allMarkets(),
    { silent = false } = {},
  ): Promise<boolean> {
    const { isNewest, finish } = startScripts(silent)
    try {
      const { data } = await remoteCall('liveTrading', 'getSuggestedScripts', { data: { markets } })
      if (!isNewest()) return false
      if (data) {
        scriptsByMarket.value = data
        scriptsLoadedAt.value = new Date()
      }
      scriptsFailed.value = false
      return Boolean(data)
    } catch (error) {
      if (!isNewest()) return false
      logFailure(error, 'Error fetching suggested scripts:')
      if (!silent) scriptsByMarket.value = {}
      scriptsFailed.value = true
      return false
    } finally {
      finish()
    }
  }

  const openTrade = (
    botId: number,
    script: string,
    unit = 1,
    isLive = false,
    tradeType: TradeType = 'buy',
  ): Promise<TradeActionResult> =>
    resultOf('open', () =>
      remoteCall('liveTrading', 'openTrade', {
        data: { bot_id: botId, script, unit, is_live_trade: isLive, trade_type: tradeType },
      }),
    )

  const closeTrade = (tradeId: number, isLive = false): Promise<TradeActionResult> =>
    resultOf('close', () =>
      remoteCall('liveTrading', 'closeTrade', { data: { trade_id: tradeId, is_live_trade: isLive } }),
    )

  holdsUserData(() => {
    for (const start of [startBots, startConfiguration, startScripts, startSave]) start.cancel()
    scriptsByMarket.value = {}
    configuration.value = noConfiguration()
    manualTradeBots.value = []
    botsFailed.value = false
    scriptsFailed.value = false
    saveRefusal.value = ''
  })

  return {
    scriptsByMarket,
    scriptsLoadedAt,
    configuration,
    manualTradeBots,
    scriptsLoading,
    configurationLoading,
    savingConfiguration,
    saveRefusal,
    botsLoading,
    scriptsFailed,
    botsFailed,
    fetchManualTradeBots,
    loadConfiguration,
    saveConfiguration,
    updateConfigurationLocally,
    fetchSuggestedScripts,
    openTrade,
    closeTrade,
  }
})

const TEXTS = {
  open: { done: 'Trade opened successfully', failed: 'Failed to open trade', logged: 'Error opening trade:' },
  close: { done: 'Trade closed successfully', failed: 'Failed to close trade', logged: 'Error closing trade:' },
}

async function resultOf(
  action: keyof typeof TEXTS,
  request: () => Promise<ManualTradeAnswer>,
): Promise<TradeActionResult> {
  const { done, failed, logged } = TEXTS[action]
  try {
    const { data, message, error } = await request()
    if (!data) return { success: false, message: error || failed }
    return { success: true, message: message || done, trade: data }
  } catch (error) {
    logFailure(error, logged)
    const message = failureBody(error)?.error || messageOf(error, failed)
    if (!hasUnknownOutcome(error)) return { success: false, message }
    const unanswered = error instanceof Error ? error : new Error(String(error))
    return { success: false, message, unanswered }
  }
}
