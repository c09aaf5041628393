import { computed } from 'vue'
import { startOfDay } from '@/shared/formats/times'
import { useFakeTime } from '@/stores/useFakeTime'

/** The market's day. The value changes only at midnight, so that what is worked out from it isn't with each second. */
export function useToday() {
  const { currentTime } = useFakeTime()
  const day = computed(() => startOfDay(currentTime.value))
  return computed(() => new Date(day.value))
}
