import { computed } from 'vue'
import { startOfDay } from '@/shared/formats/times'
import { useFakeTime } from '@/stores/useFakeTime'

/** The market's day. It changes at midnight alone, and with it what is told from it. */
export function useToday() {
  const { currentTime } = useFakeTime()
  const day = computed(() => startOfDay(currentTime.value))
  return computed(() => new Date(day.value))
}
