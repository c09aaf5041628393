import { useNow } from '@vueuse/core'
import { readonly, ref, watch, type Ref } from 'vue'
import { startOfDay } from '@/shared/formats/times'
import { remakeScreen } from '@/shared/forms/keptChoice'
import { isAnythingTyped, isTyping, watchTyping } from '@/shared/forms/typing'
import { isAnythingUnsaved } from '@/shared/forms/useUnsaved'
import { isAnythingOpen } from '@/shared/page/isAnythingOpen'
import { isAnyStepRunning } from '@/shared/steps/records'

const PERIOD = 5000
/**
 * In milliseconds. Timers of a hidden page still run once a minute, so after a longer gap the device has slept, or its
 * clock was set. Set back, it would leave all ages of the screen's figures in the future.
 */
const LONGEST_GAP = 5 * 60_000

/**
 * Counts the days and sleeps that the page has outlived. Each time the screen has to begin anew, since all that it
 * shows is of yesterday, "Today" included. An open dialog is finished first, and so are a step and what somebody writes.
 */
export function useNewDay(): Readonly<Ref<number>> {
  const begun = ref(0)
  const now = useNow({ interval: PERIOD })
  let isDue = false
  watchTyping()

  watch(now, (time, before) => {
    const gap = time.getTime() - before.getTime()
    isDue ||= Math.abs(gap) > LONGEST_GAP || startOfDay(time) !== startOfDay(before)
    const isBusy = isAnythingTyped() || isTyping() || isAnythingOpen() || isAnythingUnsaved() || isAnyStepRunning()
    if (!isDue || isBusy) return
    isDue = false
    remakeScreen(() => {
      begun.value += 1
    })
  })
  return readonly(begun)
}
