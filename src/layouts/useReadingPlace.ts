import { useEventListener, useResizeObserver, useTimeoutFn } from '@vueuse/core'
import { nextTick, watch, type Ref } from 'vue'
import { useRoute } from 'vue-router'

/** So many milliseconds after the page has come back to the place, parts that still load no longer move it. */
const SETTLING = 3000

/**
 * A screen that begins anew is short until its data has come, and the browser moves up with its end. This puts the page
 * back where its person was reading, unless they have scrolled, pressed or typed something by then.
 */
export function useReadingPlace(begun: Readonly<Ref<number>>): void {
  const route = useRoute()
  let wanted: number | null = null
  /** Where the page was left by the last change of its height. */
  let left = 0

  function forget(): void {
    wanted = null
    settled.stop()
  }
  const settled = useTimeoutFn(forget, SETTLING, { immediate: false })

  watch(begun, async () => {
    // After a second sleep, the place of the first may still be waited for.
    wanted ??= window.scrollY
    settled.stop()
    await nextTick()
    left = window.scrollY
  })

  useResizeObserver(document.body, () => {
    if (wanted === null) return
    // A page that is still too short goes to its end.
    window.scrollTo({ top: wanted, behavior: 'instant' })
    left = window.scrollY
    if (left < wanted - 1) settled.stop()
    else if (!settled.isPending.value) settled.start()
  })

  useEventListener(window, 'scroll', () => {
    const place = window.scrollY
    const lowest = document.documentElement.scrollHeight - window.innerHeight
    const isMovedByEnd = place < left && place > lowest - 1
    if (Math.abs(place - left) > 1 && !isMovedByEnd) forget()
  })
  useEventListener(window, ['wheel', 'touchstart', 'pointerdown', 'keydown'], forget, { capture: true, passive: true })
  watch(() => route.path, forget)
}
