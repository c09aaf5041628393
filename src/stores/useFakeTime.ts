import { createSharedComposable } from '@vueuse/core'
import { storeToRefs } from 'pinia'
import { computed, ref, watch } from 'vue'
import {
  TIME_FORMS,
  formatHoldingDuration,
  formatRelativeTime,
  formatTime,
  parseServerTime,
  startOfDay,
  toDate,
  type TimeLike,
} from '@/shared/formats/times'
import { useAppStore } from './appStore'

const SECOND = 1000
const MINUTE = 60 * SECOND
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/**
 * The clock of all screens and cards that show the time. One timer serves them all, and rests while the simulated
 * market sets the time.
 */
const useClock = createSharedComposable(() => {
  const appStore = useAppStore()
  const now = ref(new Date())
  const isTicking = () => appStore.simulatedTime === null
  const tick = () => {
    now.value = new Date()
  }
  watch(
    isTicking,
    (ticking, _, onCleanup) => {
      if (!ticking) return
      tick()
      const timer = setInterval(tick, SECOND)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )
  return now
})

/** The market's time as a screen shows it, and what is worked out from it. */
export function useFakeTime() {
  const appStore = useAppStore()
  const clock = useClock()
  const { isFakeMarket } = storeToRefs(appStore)

  const currentTime = computed(() => appStore.simulatedTime ?? appStore.rightTime(clock.value))
  const currentTimeISO = computed(() => currentTime.value.toISOString())
  const currentTimeFormatted = computed(() => formatTime(currentTime.value, TIME_FORMS.clock))
  const currentDateFormatted = computed(() => formatTime(currentTime.value, TIME_FORMS.date))
  const currentDateTimeFormatted = computed(() => `${currentDateFormatted.value} ${currentTimeFormatted.value}`)

  function isDaysAgo(time: TimeLike, days: number): boolean {
    const date = toDate(time)
    return date !== null && startOfDay(date) === startOfDay(currentTime.value) - days * DAY
  }
  const isToday = (time: TimeLike) => isDaysAgo(time, 0)
  const isYesterday = (time: TimeLike) => isDaysAgo(time, 1)

  /** Tells how long ago a time is, in whole units. A time that can't be read counts as now. */
  function getTimeDifference(time: TimeLike) {
    const passed = currentTime.value.getTime() - (toDate(time) ?? currentTime.value).getTime()
    return {
      days: Math.floor(passed / DAY),
      hours: Math.floor((passed % DAY) / HOUR),
      minutes: Math.floor((passed % HOUR) / MINUTE),
      seconds: Math.floor((passed % MINUTE) / SECOND),
      totalMinutes: Math.floor(passed / MINUTE),
    }
  }

  const calculateHoldingDuration = (from: TimeLike, to?: TimeLike) =>
    appStore.calculateHoldingDuration(from, to ?? currentTime.value)

  return {
    isFakeMarket,
    currentTime,
    currentTimeISO,
    currentTimeFormatted,
    currentDateFormatted,
    currentDateTimeFormatted,
    isToday,
    isYesterday,
    getTimeDifference,
    calculateHoldingDuration,
    formatHoldingDuration,
    formatRelativeTime: (time: TimeLike) => formatRelativeTime(time, currentTime.value),
    parseDate: parseServerTime,
    appStore,
  }
}
