import { computed } from 'vue'
import { useFakeTime } from '@/stores/useFakeTime'

/** The market's day. It changes at midnight alone, and with it what is told from it. */
export function useToday() {
  const { currentTime } = useFakeTime()
  const day = computed(() => currentTime.value.toDateString())
  return computed(() => new Date(day.value))
}
