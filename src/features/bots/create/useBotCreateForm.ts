import { computed, ref, watch } from 'vue'
import { toNumber } from '@/shared/formats/formatters'
import { useDraft } from '@/shared/forms/useDraft'
import { useLoad } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'
import { useBotListStore } from '@/stores/botListStore'
import { fetchDemateAccounts } from '@/stores/demateAccounts'
import { fetchMarketTypes } from '@/stores/marketTypes'
import { usePlanStore } from '@/stores/planStore'
import type { Bot } from '@/types/bot'
import type { MarketKey } from '@/types/market'
import { toldApart } from '@/ui/searchOptions'
import { botNameValid } from '../widgets/settings/botName'
import { defaultSettings, type SettingValues } from '../widgets/settings/catalogue'
import { blockedBy } from '../widgets/settings/checks'
import { useDashboardStore } from './dashboardStore'
import { marketCardInfo, withMarket } from './markets'
import { STEP_GROUPS } from './steps'

export type BotVariant = 'standard' | 'enterprise'

export interface NewBot extends SettingValues {
  name: string
  demateAccountId: number | null
  /** The first market is the bot's primary one. */
  enableMarkets: MarketKey[]
}

export type BotCreateForm = ReturnType<typeof useBotCreateForm>

/** The settings of a bot that is being created, and the limits that they have to keep. */
export function useBotCreateForm({ variant = 'standard' }: { variant?: BotVariant } = {}) {
  const planStore = usePlanStore()
  const botListStore = useBotListStore()
  const dashboardStore = useDashboardStore()

  const onDemand = { immediate: false, initial: [] }
  const markets = useLoad(fetchMarketTypes, onDemand)
  const accounts = useLoad(fetchDemateAccounts, onDemand)

  const marketTypeOptions = computed(() =>
    markets.data.value.filter(({ status, key }) => status && key).map(({ name, key }) => ({ label: name, value: key })),
  )
  const demateAccountOptions = computed(() =>
    toldApart(
      accounts.data.value.map(({ id, name, demate_provider_name: provider }) => ({
        id,
        name,
        label: provider ? `${name || 'Account'} (${provider})` : name || 'Account',
        value: id,
      })),
    ),
  )
  const onlyAccount = computed(() => (accounts.data.value.length === 1 ? (accounts.data.value[0]?.id ?? null) : null))

  /** A new bot begins with all markets on offer, and with the user's account if there is only one. */
  const draft = useDraft(`new-bot/${variant}`, (): NewBot => ({
    name: '',
    demateAccountId: onlyAccount.value,
    enableMarkets: marketTypeOptions.value.map(({ value }) => value),
    ...defaultSettings(),
  }))
  const { form } = draft

  const selectedDemateAccount = computed(() =>
    demateAccountOptions.value.find(({ value }) => value === form.value.demateAccountId),
  )
  const selectedMarkets = computed(() =>
    form.value.enableMarkets.map((key) =>
      marketCardInfo(key, marketTypeOptions.value.find(({ value }) => value === key)?.label),
    ),
  )

  /** A plan that could not be loaded forbids nothing. */
  const isLiveForbidden = () => planStore.isPlanLoaded && !planStore.canToggleLive
  /**
   * Makes a paper bot of a live one that the plan forbids. The choice may be older than the plan: made before it had
   * loaded, or on another day.
   */
  function forbidLive(): void {
    if (isLiveForbidden()) form.value.isLive = false
  }
  watch(isLiveForbidden, forbidLive)

  /** Until plan and bot count have been asked for, nobody can tell whether there is room for another bot. */
  const isLimitKnown = ref(false)
  const botCount = computed(() => {
    const { bots, botsCount } = dashboardStore.snapshot ?? {}
    return bots?.length ?? botsCount ?? (variant === 'standard' ? botListStore.items.length : 0)
  })
  const botLimitStatus = computed(() => planStore.getBotLimitStatus(toNumber(botCount.value)))

  const isStep1Valid = computed(() => {
    const { name, demateAccountId, enableMarkets } = form.value
    return botNameValid(name) && demateAccountId !== null && enableMarkets.length > 0
  })
  const isStep2Valid = computed(() => !blockedBy(STEP_GROUPS[2], form.value))
  const isFormValid = computed(() => isStep1Valid.value && isStep2Valid.value && !blockedBy(STEP_GROUPS[3], form.value))

  const ofCapitalPerTrade = (percentage: number | null) =>
    Math.round((toNumber(form.value.maxBudgetPerScript) * toNumber(percentage)) / 100)
  const profitPerTrade = computed(() => ofCapitalPerTrade(form.value.minProfitPercentage))
  const lossPerTrade = computed(() => ofCapitalPerTrade(form.value.maxHedge))

  function toggleMarket(key: MarketKey, on: boolean): void {
    form.value.enableMarkets = withMarket(form.value.enableMarkets, key, on)
  }

  async function loadMarketTypes(): Promise<void> {
    if (await markets.load()) draft.begin()
    else if (markets.failed.value) notify('negative', 'Failed to load market types')
  }

  async function loadDemateAccounts(): Promise<void> {
    if (await accounts.load()) {
      draft.begin()
      // The chosen account may have been removed since.
      if (!selectedDemateAccount.value) form.value.demateAccountId = onlyAccount.value
    } else if (accounts.failed.value) notify('negative', 'Failed to load demate accounts')
  }

  /**
   * Loads the plan's limits and the number of bots, and tells whether both are known. The number is asked for each
   * time: bots may have been created or deleted since.
   */
  async function loadLimits(): Promise<boolean> {
    const [isPlanKnown] = await Promise.all([planStore.ensureLimits(), dashboardStore.fetchDashboard()])
    isLimitKnown.value = true
    forbidLive()
    return isPlanKnown && !dashboardStore.error
  }

  async function initialize(): Promise<void> {
    await Promise.all([loadMarketTypes(), loadDemateAccounts(), loadLimits()])
  }

  /**
   * Returns the form as it travels, with every setting under its own name. Without an id, the service creates a new
   * bot.
   */
  function buildPayload(): Partial<Bot> {
    const { name, demateAccountId, enableMarkets, ...settings } = form.value
    const botTypeKey = enableMarkets[0]
    if (!botTypeKey) throw new Error('Bot type key cannot be resolved from enableMarkets')
    return {
      name,
      demate_accounts_model_id: demateAccountId,
      botTypeKey,
      enableMarkets: enableMarkets.join(','),
      ...settings,
    }
  }

  return {
    draft,
    form,
    loadingMarketTypes: markets.loading,
    marketTypesFailed: markets.failed,
    loadingDemateAccounts: accounts.loading,
    demateAccountsFailed: accounts.failed,
    marketTypeOptions,
    demateAccountOptions,
    selectedDemateAccount,
    selectedMarkets,
    canToggleLive: computed(() => planStore.canToggleLive),
    planFieldLimits: computed(() => planStore.limit),
    isLimitKnown,
    botLimitStatus,
    isStep1Valid,
    isStep2Valid,
    isFormValid,
    profitPerTrade,
    lossPerTrade,
    toggleMarket,
    loadMarketTypes,
    loadDemateAccounts,
    loadLimits,
    initialize,
    buildPayload,
  }
}
