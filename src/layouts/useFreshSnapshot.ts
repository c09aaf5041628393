import { useDebounceFn, useNow } from '@vueuse/core'
import { computed, ref, watch } from 'vue'
import { onRemoteCallEnd } from '@/app/remoteCall'
import { usePolling } from '@/shared/loads/usePolling'
import { onReturn } from '@/shared/page/pageSight'
import { showsRecords } from '@/shared/steps/shownRecords'
import { useAppStore } from '@/stores/appStore'
import { useAuthStore } from '@/stores/authStore'
import { useOnboardingStore } from '@/stores/onboardingStore'
import { usePlanStore } from '@/stores/planStore'
import { usePlanNews } from '@/stores/usePlanNews'
import type { Method } from '@/types/remote/contract'
import { indianMinutes } from './maintenanceWindow'

/** Calls that change how many bots, positions and broker accounts there are, or which of them run. */
const CHANGES: ReadonlySet<string> = new Set<Method>([
  'saveBot',
  'createBot',
  'duplicateBot',
  'deleteBot',
  'botQuickAction',
  'updateUserBot',
  'openTrade',
  'closeTrade',
  'closeSingleTrade',
  'bulkCloseTrades',
  'closeAllOpenTrades',
  'resetTodayTrades',
  'resetAllTrades',
  'resetAllBotTrades',
  'deleteTradesAndBotData',
  'connectBroker',
])

/**
 * Lists whose length the menu tells, too. Bots trade by themselves, so a list that has just loaded may be newer than the
 * menu's counts.
 */
const COUNTED: ReadonlySet<string> = new Set<Method>(['botList', 'tradeList'])
/** For how many milliseconds the counts are taken for new. */
const NEW_FOR = 60_000

const OPENING = 9 * 60 + 15
const CLOSING = 15 * 60 + 30

/**
 * The minutes of the day at which the market opens and closes, and each a minute later once more, since the clocks of
 * device and service differ.
 */
const MARKS = [OPENING, OPENING + 1, CLOSING, CLOSING + 1]

/**
 * For how many minutes after the market should have opened or closed the service is asked again, while it still tells
 * the former state.
 */
const LONGEST_TURN = 30
const TURN_PERIOD = 3 * 60_000

/** In milliseconds. Timers of a hidden page still run once a minute: after another gap, the clock has been set. */
const CLOCK_STEP = 2 * 60_000

/** Milliseconds within which several changes count as one. */
const PAUSE = 300
/** Milliseconds before a failed refresh is tried again. Each further pause is twice as long, up to `LONGEST_RETRY`. */
const FIRST_RETRY = 3000
const LONGEST_RETRY = 30_000

/**
 * Keeps the market's state and the account's counts fresh, which the frame shows on every screen. They are asked for
 * again when the market opens or closes, when the page is seen again after a while, and after the user has changed
 * something. Returns a function that asks for them until an answer comes: a device that wakes may have no network yet,
 * and screens that take the market for closed don't ask by themselves.
 */
export function useFreshSnapshot(): () => Promise<void> {
  const app = useAppStore()
  const auth = useAuthStore()

  /** Milliseconds until the next try. 0 means that nothing has failed. */
  const retryAfter = ref(0)
  async function refreshNow(): Promise<void> {
    const isDone = !auth.isUserLoggedIn || (await auth.refreshDashboard())
    retryAfter.value = isDone ? 0 : Math.min(2 * retryAfter.value || FIRST_RETRY, LONGEST_RETRY)
  }
  usePolling(refreshNow, { every: retryAfter })
  const refresh = useDebounceFn(refreshNow, PAUSE)

  let countedAt = 0
  watch(
    () => auth.AccountSnapshot,
    () => (countedAt = Date.now()),
    { immediate: true },
  )
  /** Asks for the counts once they are old. Many screens load them together with their list. */
  const recount = useDebounceFn(() => {
    // The difference is taken without its sign, since the clock may have been set back.
    const isOld = Math.abs(Date.now() - countedAt) > NEW_FOR
    // After a failure they are asked for again anyway.
    if (isOld && !retryAfter.value) void refreshNow()
  }, PAUSE)
  onRemoteCallEnd((method) => {
    if (CHANGES.has(method)) void refresh()
    if (COUNTED.has(method)) void recount()
  })

  const plan = usePlanStore()
  usePlanNews(() => {
    void refreshNow()
    void plan.fetchPlan({ silent: true })
  })
  // The menu names the plan, so it follows a cancellation even if that is answered after its own screen was left.
  showsRecords(
    () => ['own plan'],
    () => Promise.all([refreshNow(), plan.fetchPlan()]),
  )

  const onboarding = useOnboardingStore()
  /** Changes when one of the first steps is done, whoever has done it: a bot opens its first trade by itself. */
  const reached = computed(() => {
    const { botsCount, activeBotsCount, demateAccountsCount, todayTotalTrades } = auth.AccountSnapshot ?? {}
    return [botsCount, activeBotsCount, demateAccountsCount, todayTotalTrades].map(Boolean).join()
  })
  watch(reached, () => {
    // The end of a session empties the snapshot, which is no step either.
    if (auth.isUserLoggedIn && onboarding.hasIncompleteSteps) void onboarding.fetchOnboardingStatus()
  })

  const now = useNow({ interval: 5000 })
  const minutesAt = (time: Date) => indianMinutes(app.rightTime(time))
  const marksPassedAt = (time: Date) => MARKS.filter((mark) => mark <= minutesAt(time)).length
  watch(now, (time, before) => {
    if (Math.abs(time.getTime() - before.getTime()) > CLOCK_STEP) void app.fetchAppStatus(true)
    if (marksPassedAt(time) !== marksPassedAt(before)) void refresh()
  })
  const isTurnAwaited = computed(() => {
    const isOpen = auth.AccountSnapshot?.isMarketOpen
    if (isOpen === undefined) return false
    const passed = minutesAt(now.value) - (isOpen ? CLOSING : OPENING)
    return passed >= 0 && passed < LONGEST_TURN
  })
  usePolling(refreshNow, { every: () => (isTurnAwaited.value ? TURN_PERIOD : 0) })

  onReturn(() => {
    // The screen refreshes at the same moment, and both share one answer.
    void refreshNow()
    void app.fetchAppStatus(true)
  })

  return refreshNow
}
