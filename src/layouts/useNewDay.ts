import { useNow } from '@vueuse/core'
import { readonly, ref, watch, type Ref } from 'vue'
import { startOfDay } from '@/shared/times'
import { isAnythingUnsaved } from '@/shared/useUnsaved'

const PERIOD = 5000
/** Timers of a hidden page run once a minute. With a longer gap, the device has slept. */
const LONGEST_GAP = 5 * 60_000

/**
 * Counts the days and sleeps that the page has outlived. Everything that a screen shows is then of yesterday, "Today"
 * too, so that it has to begin anew. An open dialog is finished first, and so is what would be lost.
 */
export function useNewDay(): Readonly<Ref<number>> {
  const begun = ref(0)
  const now = useNow({ interval: PERIOD })
  let isDue = false

  watch(now, (time, before) => {
    const gap = time.getTime() - before.getTime()
    isDue ||= gap > LONGEST_GAP || startOfDay(time) !== startOfDay(before)
    if (!isDue || document.querySelector('.q-dialog') || isAnythingUnsaved()) return
    isDue = false
    begun.value += 1
  })
  return readonly(begun)
}
