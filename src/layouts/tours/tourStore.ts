import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { isRecord } from '@/shared/answers/rows'
import { isAnythingTyped } from '@/shared/forms/typing'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { isAnythingOpen } from '@/shared/page/isAnythingOpen'
import { useAuthStore } from '@/stores/authStore'
import { useOnboardingStore } from '@/stores/onboardingStore'
import { TOURS, tourForPath, tourSeenKey, type TourId } from './tourCatalogue'

type TourStatus = 'completed' | 'skipped'

interface TourSeenRecord {
  status: TourStatus
  /** ISO 8601, in UTC. */
  at: string
}

type SeenTours = Record<string, TourSeenRecord>

/** Storage key of the seen tours, which everyone who uses this browser shares. */
const SEEN_KEY = 'orvixbot.ui_tours_seen'
const TIMEOUT = 5000

/**
 * Tells whether somebody is at something that a tour would interrupt, or has yet to answer a notice, which would cover
 * the tour.
 */
const isOccupied = () =>
  isAnythingOpen() ||
  isAnythingTyped() ||
  document.querySelector('.q-notification__actions') !== null ||
  document.activeElement?.matches('input, textarea, select') === true

const isSeenTours = (value: unknown): value is SeenTours => isRecord(value)

/** Which guided tour runs, at which step, and which ones have been seen. */
export const useTourStore = defineStore('tourStore', () => {
  const seen = ref<SeenTours>({})
  const activeTourId = ref<TourId | null>(null)
  const stepIndex = ref(0)
  /** Whether the running tour has started by itself. */
  const isOffered = ref(false)
  /** Whether the service has been asked for the seen tours. It need not have answered. */
  const serverChecked = ref(false)
  const newestSeen = newestOnly()

  const activeTour = computed(() => (activeTourId.value ? TOURS[activeTourId.value] : null))
  const activeStep = computed(() => activeTour.value?.steps[stepIndex.value] ?? null)
  const isActive = computed(() => activeTourId.value !== null)
  const stepCount = computed(() => activeTour.value?.steps.length ?? 0)
  const currentStepNumber = computed(() => stepIndex.value + 1)
  const isFirstStep = computed(() => stepIndex.value === 0)
  const isLastStep = computed(() => stepIndex.value >= stepCount.value - 1)

  function hydrate(): void {
    loadFromLocalStorage()
    void fetchSeenFromServer()
  }

  function loadFromLocalStorage(): void {
    try {
      const held: unknown = JSON.parse(localStorage.getItem(SEEN_KEY) ?? 'null')
      if (isSeenTours(held)) seen.value = held
    } catch {
      seen.value = {}
    }
  }

  function persistLocal(): void {
    try {
      localStorage.setItem(SEEN_KEY, JSON.stringify(seen.value))
    } catch {
      // Without storage the records are held until the page is left.
    }
  }

  async function fetchSeenFromServer(): Promise<void> {
    const isNewest = newestSeen()
    // An earlier check may have been for another user, and says nothing of this one.
    serverChecked.value = false
    try {
      const answer = await remoteCall('users', 'getUiTourState', {}, { timeout: TIMEOUT })
      const tours = answer.data?.tours
      if (isNewest() && isSeenTours(tours)) {
        seen.value = { ...tours, ...seen.value }
        persistLocal()
      }
    } catch {
      // Without an answer this browser's own records decide.
    } finally {
      if (isNewest()) serverChecked.value = true
    }
  }

  const isSeen = (id: TourId) => tourSeenKey(id) in seen.value

  function markSeen(id: TourId, status: TourStatus): void {
    const key = tourSeenKey(id)
    seen.value = { ...seen.value, [key]: { status, at: new Date().toISOString() } }
    persistLocal()
    void syncSeenToServer(key, status)
  }

  async function syncSeenToServer(key: string, status: TourStatus): Promise<void> {
    try {
      await remoteCall('users', 'markUiTourSeen', { data: { tour_key: key, status } }, { timeout: TIMEOUT })
    } catch {
      // The record stays in this browser.
    }
  }

  function start(id: TourId): void {
    if (!Object.hasOwn(TOURS, id)) return
    activeTourId.value = id
    stepIndex.value = 0
    isOffered.value = false
  }

  function next(): void {
    if (!isActive.value) return
    if (isLastStep.value) finish()
    else stepIndex.value += 1
  }

  function prev(): void {
    if (stepIndex.value > 0) stepIndex.value -= 1
  }

  /** Ends the tour without a record, so that it starts again at the next visit. */
  function stop(): void {
    activeTourId.value = null
    stepIndex.value = 0
  }

  function end(status: TourStatus): void {
    if (activeTourId.value) markSeen(activeTourId.value, status)
    stop()
  }

  const finish = () => end('completed')
  const skip = () => end('skipped')

  /**
   * Starts the tour of a screen that a new user opens, until their setup is complete. Staff who act as the user are
   * shown none: it would count as seen by that user.
   */
  function autoStartIfEligible(path: string): void {
    const auth = useAuthStore()
    const onboarding = useOnboardingStore()
    if (isActive.value || !serverChecked.value || !auth.isUserLoggedIn || auth.isAdmin || auth.isImpersonating) return
    if (onboarding.totalSteps <= 0 || onboarding.isComplete) return
    const id = tourForPath(path)
    if (!id || isSeen(id) || isOccupied()) return
    start(id)
    isOffered.value = true
  }

  /** Ends a tour that has started by itself if somebody turns to something else before its first step is shown. */
  function giveWay(): void {
    if (isOffered.value && isOccupied()) stop()
  }

  return {
    seen,
    activeTourId,
    stepIndex,
    serverChecked,
    activeTour,
    activeStep,
    isActive,
    stepCount,
    currentStepNumber,
    isFirstStep,
    isLastStep,
    hydrate,
    loadFromLocalStorage,
    persistLocal,
    fetchSeenFromServer,
    isSeen,
    markSeen,
    syncSeenToServer,
    start,
    next,
    advanceOrFinish: next,
    prev,
    stop,
    finish,
    skip,
    autoStartIfEligible,
    giveWay,
  }
})
