import { useDebounceFn, useNow } from '@vueuse/core'
import { computed, watch } from 'vue'
import { onRemoteCallEnd } from '@/app/remoteCall'
import { isSeen, leftAt } from '@/shared/pageSight'
import { useAppStore } from '@/stores/appStore'
import { useAuthStore } from '@/stores/authStore'
import { useOnboardingStore } from '@/stores/onboardingStore'
import { indianMinutes } from './maintenanceWindow'

/** Calls that change how many bots, positions and broker accounts there are, or which of them run. */
const CHANGES = new Set([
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

const OPENING = 9 * 60 + 15
const CLOSING = 15 * 60 + 30
/** A minute later once more: the clocks of device and service differ. */
const MARKS = [OPENING, OPENING + 1, CLOSING, CLOSING + 1]

/** After so many milliseconds out of sight, what the frame shows may have changed. */
const LONG_HIDDEN = 30_000
/** Several changes in a row are one. */
const PAUSE = 300

/**
 * The frame shows the market's state and the account's counts on every screen. They are asked for again when the market
 * opens or closes, when the page is seen again after a while, and after the user has changed something.
 */
export function useFreshSnapshot(): void {
  const app = useAppStore()
  const auth = useAuthStore()

  const refreshNow = () => {
    if (auth.isUserLoggedIn) void auth.refreshDashboard()
  }
  const refresh = useDebounceFn(refreshNow, PAUSE)

  onRemoteCallEnd((method) => {
    if (CHANGES.has(method)) void refresh()
  })

  const onboarding = useOnboardingStore()
  /** What the first steps bring about, whoever takes them: a bot opens its first trade by itself. */
  const reached = computed(() => {
    const { botsCount, activeBotsCount, demateAccountsCount, todayTotalTrades } = auth.AccountSnapshot ?? {}
    return [botsCount, activeBotsCount, demateAccountsCount, todayTotalTrades].map(Boolean).join()
  })
  watch(reached, () => {
    // The end of a session leaves no summary: that is no step either.
    if (auth.isUserLoggedIn && onboarding.hasIncompleteSteps) void onboarding.fetchOnboardingStatus()
  })

  const now = useNow({ interval: 5000 })
  const marksPassed = computed(() => MARKS.filter((mark) => mark <= indianMinutes(now.value)).length)
  watch(marksPassed, refresh)

  watch(isSeen, (seen) => {
    if (!seen || Date.now() - leftAt.value < LONG_HIDDEN) return
    // At the same moment as the screen's own refresh, whose answer it shares.
    refreshNow()
    void app.fetchAppStatus(true)
  })
}
