import { defineStore } from 'pinia'
import { computed, ref, toRef } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { logFailure } from '@/shared/answers/failures'
import { TIME_FORMS, formatTime, parseServerTime, startOfDay, toDate, type TimeLike } from '@/shared/formats/times'
import { busyFlag } from './busyFlag'

const MINUTE = 60_000

/** The market's time: that of the simulated market while it is on, else the service's. */
export const useAppStore = defineStore('appStore', () => {
  const isFakeMarket = ref(false)
  const fakeTime = ref<string | null>(null)
  const fakeTimeDate = ref<Date | null>(null)
  const serverTime = ref<string | null>(null)
  const lastFetched = ref<Date | null>(null)
  const isLoading = ref(false)
  const pollingIntervalId = ref<number | null>(null)

  const whileLoading = busyFlag(isLoading)
  let newestRequest = 0

  const simulatedTime = computed(() => (isFakeMarket.value ? fakeTimeDate.value : null))

  /** How many milliseconds the device's clock is slow. */
  const slowBy = ref(0)
  /** Less than a minute may be the time that the answer took, and an hour or more is a matter of time zones. */
  function compareClocks(): void {
    const difference = (parseServerTime(serverTime.value)?.getTime() ?? Date.now()) - Date.now()
    const isDrift = Math.abs(difference) >= MINUTE && Math.abs(difference) < 60 * MINUTE
    slowBy.value = isDrift ? difference : 0
  }
  /** Returns the right time for a time of the device's clock, which may be fast or slow. */
  const rightTime = (time = new Date()): Date => (slowBy.value ? new Date(time.getTime() + slowBy.value) : time)

  // `toRef` reads the clock each time, while a computed value would keep the first time that it has read.
  const currentTime = toRef(() => simulatedTime.value ?? rightTime())
  const currentTimeISO = toRef(() => currentTime.value.toISOString())
  const currentTimeFormatted = toRef(() => formatTime(currentTime.value, TIME_FORMS.clock))
  const currentDateFormatted = toRef(() => formatTime(currentTime.value, TIME_FORMS.date))

  async function requestStatus(): Promise<void> {
    const own = ++newestRequest
    try {
      const status = answerData(await remoteCall('system', 'getAppStatus'))
      if (!status || own !== newestRequest) return
      isFakeMarket.value = status.isFakeMarket ?? false
      fakeTime.value = status.fakeTime ?? null
      serverTime.value = status.serverTime ?? null
      compareClocks()
      fakeTimeDate.value = parseServerTime(status.fakeTime)
      lastFetched.value = new Date()
    } catch (error) {
      logFailure(error, 'Error fetching app status:')
    }
  }

  const fetchAppStatus = (silent = false): Promise<void> => (silent ? requestStatus() : whileLoading(requestStatus))

  function startPolling(interval = 5000): void {
    stopPolling()
    void fetchAppStatus(true)
    pollingIntervalId.value = window.setInterval(() => void fetchAppStatus(true), interval)
  }

  function stopPolling(): void {
    if (pollingIntervalId.value !== null) window.clearInterval(pollingIntervalId.value)
    pollingIntervalId.value = null
  }

  const getTimeOffset = (): number => (simulatedTime.value ? simulatedTime.value.getTime() - Date.now() : 0)

  const toFakeTime = (time: Date): Date => (simulatedTime.value ? new Date(time.getTime() + getTimeOffset()) : time)

  function isToday(time: TimeLike): boolean {
    const date = toDate(time)
    return date !== null && startOfDay(date) === startOfDay(currentTime.value)
  }

  function calculateHoldingDuration(from: TimeLike, to?: TimeLike): number {
    const start = toDate(from)
    if (!start) return 0
    const end = toDate(to) ?? currentTime.value
    return Math.max(0, Math.floor((end.getTime() - start.getTime()) / MINUTE))
  }

  function resetStore(): void {
    stopPolling()
    isFakeMarket.value = false
    fakeTime.value = null
    fakeTimeDate.value = null
    serverTime.value = null
    slowBy.value = 0
    lastFetched.value = null
    isLoading.value = false
  }

  return {
    isFakeMarket,
    fakeTime,
    fakeTimeDate,
    serverTime,
    lastFetched,
    isLoading,
    pollingIntervalId,
    simulatedTime,
    rightTime,
    currentTime,
    currentTimeISO,
    currentTimeFormatted,
    currentDateFormatted,
    fetchAppStatus,
    startPolling,
    stopPolling,
    getTimeOffset,
    toFakeTime,
    isToday,
    calculateHoldingDuration,
    resetStore,
  }
})
