import { useRafFn } from '@vueuse/core'
import { ref } from 'vue'

/** Counts milliseconds, anew for each frame of the display, up to an end. */
export function usePlayClock(onEnd?: () => void) {
  const elapsed = ref(0)
  let began = 0
  let end = 0

  const { pause, resume } = useRafFn(
    ({ timestamp }) => {
      elapsed.value = Math.min(end, Math.max(0, timestamp - began))
      if (elapsed.value < end) return
      pause()
      onEnd?.()
    },
    { immediate: false },
  )

  return {
    elapsed,
    start(length: number): void {
      began = performance.now()
      end = length
      elapsed.value = 0
      resume()
    },
    /** Lets a running clock go on until this moment and no further. */
    endAt(moment: number): void {
      end = moment
    },
    /** Stops the clock and sets it to this moment. */
    stand(moment = elapsed.value): void {
      pause()
      elapsed.value = moment
    },
  }
}
