import { computed, onMounted, onUnmounted, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { offAppResume, onAppResume } from '@/app/appResumer'
import { logFailure } from '@/shared/failures'
import { useAuthStore } from './authStore'
import { useSettingsStore } from './settingsStore'

interface AutoRefreshOptions {
  isMarketOpen: () => boolean
  /** What else to do when the phone app returns to the foreground; without it, `refresh` alone. */
  onResume?: () => unknown
}

/**
 * Keeps a screen's data fresh: at the interval of the settings, while auto refresh is on, the market is open and the
 * screen's own path is shown; and whenever the phone app comes back. `refresh` loads silently.
 *
 * Call `start` when the first load has ended. For a screen that has gone meanwhile it does nothing.
 */
export function useAutoRefresh(
  refresh: () => unknown,
  { isMarketOpen, onResume = refresh }: AutoRefreshOptions,
): { start: () => void } {
  const authStore = useAuthStore()
  const settings = useSettingsStore()
  const route = useRoute()
  const ownPath = route.path
  const started = ref(false)
  let running = false

  /** Milliseconds between two refreshes; 0 = none. */
  const period = computed(() => {
    const isWanted = started.value && settings.autoRefreshEnabled && isMarketOpen() && route.path === ownPath
    return isWanted ? settings.refreshIntervalMs : 0
  })

  async function tick(): Promise<void> {
    if (running) return
    running = true
    try {
      await refresh()
    } catch (error) {
      logFailure(error, 'Error refreshing:')
    } finally {
      running = false
    }
  }

  watch(period, (milliseconds, _, onCleanup) => {
    if (milliseconds <= 0) return
    const timer = setInterval(() => void tick(), milliseconds)
    onCleanup(() => clearInterval(timer))
  })

  function resume(): void {
    if (authStore.isUserLoggedIn) void onResume()
  }

  onMounted(() => {
    settings.loadFromLocalStorage()
    void onAppResume(resume)
  })
  onUnmounted(() => offAppResume(resume))

  return { start: () => (started.value = true) }
}
