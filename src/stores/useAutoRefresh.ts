import { computed, onMounted, onUnmounted, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { offAppResume, onAppResume } from '@/app/appResumer'
import { tellDataAge } from '@/shared/dataAge'
import { isNativeApp } from '@/shared/nativeApp'
import { oneAtATime } from '@/shared/oneAtATime'
import { onReturn } from '@/shared/pageSight'
import { usePolling } from '@/shared/usePolling'
import { useAuthStore } from './authStore'
import { useSettingsStore } from './settingsStore'

/** Loads silently. It answers `false` when it failed. */
type Load = () => unknown

interface AutoRefreshOptions {
  isMarketOpen: () => boolean
  /** Milliseconds between two refreshes, for a screen that has its own setting; 0 = none. */
  every?: () => number
  /** What else to do when the phone app returns to the foreground; without it, the loads alone. */
  onResume?: () => unknown
}

/** So many refreshes may fail, and at least so long it may take, before the screen says how old its figures are. */
const ROUNDS = 3
const PATIENCE = 15_000
/**
 * When the market closes, open trades are still being closed: so many milliseconds later all is loaded once more. What
 * fails then, or for who comes back, is tried again as often.
 */
const AFTER_CLOSING = 30_000

/**
 * Keeps a screen's data fresh: at the interval of the settings, while auto refresh is on, the market is open and the
 * screen's own path is shown and can be seen; and whenever the phone app comes back. Once the market has closed, the
 * day's last figures are loaded in any case: no button offers them any more. So are those for who comes back to the page
 * after a while: the frame's are new by then. Each load goes its own way: one that hangs holds up no other. When one stops
 * succeeding, the frame says how old its figures are.
 *
 * Call `start` when the first load has ended, or at once where `refresh` makes the first load. For a screen that has
 * gone meanwhile it does nothing.
 */
export function useAutoRefresh(
  load: Load | readonly Load[],
  { isMarketOpen, every, onResume }: AutoRefreshOptions,
): { start: () => void; refresh: () => Promise<void> } {
  const authStore = useAuthStore()
  const settings = useSettingsStore()
  const route = useRoute()
  const ownPath = route.path
  const started = ref(false)
  const loads = [load].flat()
  const rounds = loads.map((each) => oneAtATime(each, 'Error refreshing:'))
  /** For each load, when it last succeeded; 0 = not yet. */
  const updatedAt = ref(loads.map(() => 0))
  const dueSince = ref(0)
  let loadsHere = false

  /** What begins from then on brings the figures that are due in any case; 0 = they are there. */
  const owedFrom = ref(0)
  watch(
    isMarketOpen,
    (isOpen) => {
      if (!isOpen) owedFrom.value = Date.now() + 0.9 * AFTER_CLOSING
    },
    { flush: 'sync' },
  )

  const isShown = computed(() => started.value && route.path === ownPath)
  const chosenPeriod = () => every?.() ?? (settings.autoRefreshEnabled ? settings.refreshIntervalMs : 0)
  /** Milliseconds between two refreshes; 0 = none. */
  const period = computed(() => {
    if (!isShown.value) return 0
    return (isMarketOpen() && chosenPeriod()) || (owedFrom.value && AFTER_CLOSING)
  })

  /** Runs every load that isn't under way. */
  async function refresh(): Promise<void> {
    loadsHere = true
    const begunAt = Date.now()
    const results = await Promise.all(
      rounds.map(async (round, place) => {
        const isDone = await round()
        if (isDone) updatedAt.value[place] = Date.now()
        return isDone
      }),
    )
    if (begunAt >= owedFrom.value && results.every(Boolean)) owedFrom.value = 0
  }

  watch(period, () => (dueSince.value = Date.now()))
  usePolling(() => void refresh(), { every: period })
  onReturn(() => {
    // What has a period refreshes by itself, and the phone app when it resumes.
    if (!isShown.value || period.value || isNativeApp()) return
    owedFrom.value = Date.now()
    void refresh()
  })

  tellDataAge(() => {
    const oldest = Math.min(...updatedAt.value.filter(Boolean))
    if (!period.value || !Number.isFinite(oldest)) return null
    const patience = Math.max(PATIENCE, ROUNDS * period.value)
    return { updatedAt: oldest, lateAt: Math.max(oldest, dueSince.value) + patience }
  })

  function start(): void {
    if (!loadsHere) updatedAt.value = loads.map(() => Date.now())
    started.value = true
  }

  function resume(): void {
    if (!authStore.isUserLoggedIn) return
    if (onResume) void onResume()
    else for (const each of loads) void each()
  }

  onMounted(() => {
    settings.loadFromLocalStorage()
    void onAppResume(resume)
  })
  onUnmounted(() => offAppResume(resume))

  return { start, refresh }
}
