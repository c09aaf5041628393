import { computed, onMounted, onUnmounted, reactive, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { offAppResume, onAppResume } from '@/app/appResumer'
import { tellDataAge } from '@/shared/loads/dataAge'
import { oneAtATime } from '@/shared/loads/oneAtATime'
import { usePolling } from '@/shared/loads/usePolling'
import { isNativeApp } from '@/shared/page/nativeApp'
import { onReturn, returnedAt } from '@/shared/page/pageSight'
import { useAuthStore } from './authStore'
import { useSettingsStore } from './settingsStore'

/** Loads silently, and returns `false` when that has failed. */
type Load = () => unknown

interface AutoRefreshOptions {
  isMarketOpen: () => boolean
  /** Milliseconds between two refreshes, for a screen that has its own setting. 0 means none. */
  every?: () => number
  /** Called when the phone app returns to the foreground. Without it, the loads run. */
  onResume?: () => unknown
}

/**
 * The screen says how old its figures are once this many refreshes have failed, but not before `PATIENCE` milliseconds.
 */
const ROUNDS = 3
const PATIENCE = 15_000

/**
 * How many milliseconds after the market's close the day's last figures are there. Open trades are still being closed
 * until then.
 */
const SETTLING = 25_000

/**
 * Milliseconds before missing figures are looked for. Each further pause is twice as long, and after `LAST_PAUSE` the
 * search ends.
 */
const FIRST_PAUSE = 30_000
const LAST_PAUSE = 120_000

/**
 * Keeps a screen's data fresh while the screen's own path is shown and somebody can see it:
 * - While the market is open, the loads run at the interval of the settings, or of the screen. Each runs by itself, so
 *   that one that hangs holds up no other. When one stops succeeding, the frame says how old its figures are.
 * - Where nothing refreshes by itself, they run once after the market has closed, and once when somebody comes back
 *   after a while, since the frame's figures are new by then. Only a load that fails is repeated, for a few minutes.
 * - Whenever the phone app comes back, they run as well.
 *
 * Call `start` when the first load has ended, or at once where `refresh` makes the first load. For a screen that has
 * gone meanwhile, `start` does nothing.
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
  /** For each load, when its figures came and when they were asked for, in milliseconds. 0 means not yet. */
  const parts = reactive(
    loads.map((each) => ({ run: oneAtATime(each, 'Error refreshing:'), updatedAt: 0, askedAt: 0 })),
  )
  let loadsHere = false

  const isShown = computed(() => started.value && route.path === ownPath)
  /** Milliseconds between two refreshes. 0 means that nothing refreshes by itself. */
  const period = computed(() => {
    if (!isShown.value || !isMarketOpen()) return 0
    return every?.() ?? (settings.autoRefreshEnabled ? settings.refreshIntervalMs : 0)
  })

  /** Runs each of these loads that isn't under way. */
  async function refresh(chosen = parts): Promise<void> {
    loadsHere = true
    await Promise.all(
      chosen.map(async (part) => {
        const askedAt = Date.now()
        if (await part.run()) {
          part.askedAt = askedAt
          part.updatedAt = Date.now()
        }
      }),
    )
  }
  usePolling(() => void refresh(), { every: period })

  /** The earliest time, in milliseconds, at which the figures that are due may have been asked for. */
  let dueFrom = 0
  /**
   * Milliseconds until the next look for missing figures. 0 means that all are there, or were asked for often enough.
   */
  const pause = ref(0)
  function demand(from: number): void {
    dueFrom = from
    pause.value = FIRST_PAUSE
  }
  function loadMissing(): void {
    const missing = parts.filter(({ askedAt }) => askedAt < dueFrom)
    pause.value = missing.length && pause.value < LAST_PAUSE ? 2 * pause.value : 0
    void refresh(missing)
  }
  usePolling(loadMissing, { every: () => (isShown.value && !period.value ? pause.value : 0) })
  watch(isMarketOpen, (isOpen) => {
    if (!isOpen) demand(Date.now() + SETTLING)
  })
  onReturn(() => {
    // A screen with a period refreshes by itself, and the phone app does so when it resumes.
    if (!isShown.value || period.value || isNativeApp()) return
    demand(returnedAt.value)
    void refresh()
  })

  const refreshesSince = ref(0)
  watch(period, () => {
    refreshesSince.value = Date.now()
  })
  tellDataAge(() => {
    const oldest = Math.min(...parts.map(({ updatedAt }) => updatedAt).filter(Boolean))
    // Figures that needn't move have no age. But until the account's snapshot has come, nobody knows whether the market
    // is open, and the figures shown may have to move.
    const isAtRest = !period.value && (authStore.AccountSnapshot || !isShown.value)
    if (isAtRest || !Number.isFinite(oldest)) return null
    const patience = Math.max(PATIENCE, ROUNDS * period.value)
    return { updatedAt: oldest, lateAt: Math.max(oldest, refreshesSince.value) + patience }
  })

  function start(): void {
    if (!loadsHere) for (const part of parts) part.updatedAt = Date.now()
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
