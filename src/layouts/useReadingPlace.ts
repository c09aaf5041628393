import { useEventListener, useResizeObserver, useTimeoutFn } from '@vueuse/core'
import { nextTick, watch, type Ref } from 'vue'
import { useRoute } from 'vue-router'

/**
 * For how many milliseconds the page is held at its place once it is back there, since parts that still load may move
 * it.
 */
const SETTLING = 3000

/**
 * Puts the page back where its person was reading when a screen begins anew. Such a screen is short until its data has
 * come, and the browser moves up with its end. Nothing is moved once the person has scrolled, pressed or typed
 * something.
 */
export function useReadingPlace(begun: Readonly<Ref<number>>): void {
  const route = useRoute()
  let wanted: number | null = null
  /** How far the page was scrolled after the last change of its height, in pixels. */
  let left = 0

  function forget(): void {
    wanted = null
    settled.stop()
  }
  const settled = useTimeoutFn(forget, SETTLING, { immediate: false })

  watch(begun, async () => {
    // At a second sleep the page may still be waiting for the place of the first one.
    wanted ??= window.scrollY
    settled.stop()
    await nextTick()
    left = window.scrollY
  })

  useResizeObserver(document.body, () => {
    if (wanted === null) return
    // A page that is still too short scrolls to its end.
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
