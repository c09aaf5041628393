import { defineStore } from 'pinia'
import { computed, reactive, ref, toRefs } from 'vue'
import { remoteCall, resultOf } from '@/app/remoteCall'
import { logFailure } from '@/shared/answers/failures'
import { formatTime, toDate } from '@/shared/formats/times'
import { newestOnly } from '@/shared/loads/sessionGuard'
import type { BotLimitStatus, PlanAnswer, PlanState } from '@/types/plan'
import type { AccountSnapshot } from '@/types/snapshot'
import { holdsUserData } from './userData'

const UNLOCK_TIME = { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit', hour12: true } as const

const unknownPlan = (): PlanState => ({
  isLiveAllowed: null,
  isLiveTradingCoolingOff: false,
  liveTradingAvailableAt: null,
  planId: null,
  planName: null,
  cost: null,
  validityInDays: null,
  maxBotLimit: null,
  limit: null,
  loaded: false,
  loading: false,
})

/** The user's plan, and what it allows. */
export const usePlanStore = defineStore('planStore', () => {
  const state = reactive(unknownPlan())
  /**
   * Whether the plan's limits are known. `loaded` is true after a snapshot alone, which tells neither the bot limit nor
   * the maximums, so code that judges by them awaits `ensureLimits` first.
   */
  const areLimitsKnown = ref(false)
  /**
   * Whether the last load has failed and nothing has told of the plan since. What it allows is unknown then, which
   * doesn't mean that it allows nothing.
   */
  const hasFailed = ref(false)
  /**
   * The id of the plan that the limits belong to, or null for no plan. A snapshot that names another plan puts the
   * limits out of date.
   */
  let limitsOf: number | null = null

  const begin = newestOnly()
  let pending: Promise<void> | undefined

  const canToggleLive = computed(() => state.isLiveAllowed === true)
  const hasLiveEligiblePlan = computed(() => state.isLiveAllowed === true || state.isLiveTradingCoolingOff)
  const isPlanLoaded = computed(() => state.loaded)

  /** Tells until when a new subscriber waits for live trading. */
  const liveTradingWait = computed(() => {
    const time = toDate(state.liveTradingAvailableAt)
    const text = 'Live trading unlocks after the 24-hour verification period'
    return time ? `${text} on ${formatTime(time, UNLOCK_TIME)}` : text
  })
  /** Tells why nothing can trade live. */
  const whyNotLive = computed(() => {
    if (state.isLiveTradingCoolingOff) return liveTradingWait.value
    return state.loaded
      ? 'Upgrade plan to enable live trading'
      : 'It is not known yet whether your plan allows live trading'
  })

  const getBotLimitStatus = computed(() => (count: number): BotLimitStatus => {
    const max = state.maxBotLimit
    if (max === null) return { canAdd: true, current: count, max, remaining: Infinity }
    return { canAdd: count < max, current: count, max, remaining: Math.max(0, max - count) }
  })

  function setFromApi(answer?: PlanAnswer | null): void {
    const plan = answer?.plan
    Object.assign(state, {
      isLiveAllowed: Boolean(answer?.isLiveAllowed ?? plan?.isLiveAllowed),
      isLiveTradingCoolingOff: Boolean(answer?.isLiveTradingCoolingOff),
      liveTradingAvailableAt: answer?.liveTradingAvailableAt ?? null,
      planId: answer?.planId ?? plan?.id ?? null,
      planName: answer?.planName ?? plan?.name ?? null,
      cost: answer?.cost ?? plan?.cost ?? null,
      validityInDays: answer?.validityInDays ?? plan?.validityInDays ?? null,
      maxBotLimit: answer?.maxBotLimit ?? plan?.maxBotLimit ?? null,
      limit: answer?.limit ?? null,
      loaded: true,
    } satisfies Partial<PlanState>)
    areLimitsKnown.value = true
    hasFailed.value = false
    limitsOf = state.planId
  }

  function setFromDashboard(snapshot?: AccountSnapshot | null): void {
    const planId = snapshot?.planId ?? null
    if (String(planId) !== String(limitsOf)) areLimitsKnown.value = false
    Object.assign(state, {
      isLiveAllowed: Boolean(snapshot?.isLiveAllowed),
      isLiveTradingCoolingOff: Boolean(snapshot?.isLiveTradingCoolingOff),
      liveTradingAvailableAt: snapshot?.liveTradingAvailableAt ?? null,
      planId,
      planName: snapshot?.planName ?? null,
      loaded: true,
    } satisfies Partial<PlanState>)
    hasFailed.value = false
  }

  async function load(isSilent: boolean): Promise<void> {
    const isNewest = begin()
    state.loading = true
    try {
      const plan = resultOf(await remoteCall('users', 'getPlan', {}, { keepsSession: true }))
      if (isNewest()) setFromApi(plan)
    } catch (error) {
      if (!isNewest()) return
      logFailure(error, 'Failed to fetch plan')
      if (isSilent && state.loaded) return
      Object.assign(state, unknownPlan())
      areLimitsKnown.value = false
      hasFailed.value = true
    } finally {
      if (isNewest()) {
        state.loading = false
        pending = undefined
      }
    }
  }

  /**
   * Loads the plan. A silent load that fails leaves what is known, since nobody has done anything that could have
   * changed it.
   */
  function fetchPlan({ silent = false } = {}): Promise<void> {
    pending = load(silent)
    return pending
  }

  /** Loads the plan unless its limits are known, or joins a load under way. Tells whether they are known now. */
  async function ensureLimits(): Promise<boolean> {
    if (areLimitsKnown.value) return true
    do {
      await (pending ?? fetchPlan())
    } while (pending)
    return areLimitsKnown.value
  }

  function clear(): void {
    begin()
    pending = undefined
    Object.assign(state, unknownPlan())
    hasFailed.value = false
    areLimitsKnown.value = false
  }

  holdsUserData(clear)

  return {
    ...toRefs(state),
    areLimitsKnown,
    hasFailed,
    canToggleLive,
    hasLiveEligiblePlan,
    isPlanLoaded,
    liveTradingWait,
    whyNotLive,
    getBotLimitStatus,
    fetchPlan,
    ensureLimits,
    setFromApi,
    setFromDashboard,
    clear,
  }
})
