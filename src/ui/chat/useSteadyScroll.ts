import { useEventListener, useResizeObserver } from '@vueuse/core'
import { readonly, ref, type Ref } from 'vue'

/**
 * In pixels. A reader who is nearer than this to the end follows new messages; near the beginning, earlier ones are
 * asked for.
 */
const NEAR = 60

/**
 * Keeps a conversation still under its reader. At the end, the view follows what is added there. Further up, the
 * message at the upper edge stays in its place, whatever comes above or below it and however much room the keyboard
 * leaves.
 */
export function useSteadyScroll(
  scroller: Ref<HTMLElement | null>,
  content: Ref<HTMLElement | null>,
  reachTop: () => void,
) {
  const atEnd = ref(true)
  /** The heights of the content and of the room for it, as last seen. */
  let seen = ''
  let held: { message: HTMLElement; top: number } | null = null

  const topOf = (message: HTMLElement) =>
    message.getBoundingClientRect().top - (scroller.value?.getBoundingClientRect().top ?? 0)

  const heights = () => `${scroller.value?.scrollHeight} ${scroller.value?.clientHeight}`

  function scrollToEnd(): void {
    atEnd.value = true
    if (scroller.value) scroller.value.scrollTop = scroller.value.scrollHeight
    seen = heights()
  }

  function remember(): void {
    const box = scroller.value
    if (!box) return
    // If the heights have changed, the reader hasn't left the end: more has come, or the room has changed.
    if (atEnd.value && seen !== heights()) return
    atEnd.value = box.scrollHeight - box.scrollTop - box.clientHeight < NEAR
    const messages = [...box.querySelectorAll<HTMLElement>('article')]
    const message = messages.find((one) => topOf(one) + one.offsetHeight > 0)
    held = message ? { message, top: topOf(message) } : null
    // This comes last, since the messages that it adds must find the place remembered.
    if (box.scrollTop <= NEAR) reachTop()
  }

  function hold(): void {
    seen = heights()
    // Without messages there is only a welcome, which is read from its beginning.
    if (!scroller.value?.querySelector('article')) return
    if (atEnd.value) scrollToEnd()
    else if (held?.message.isConnected) {
      scroller.value.scrollTop += topOf(held.message) - held.top
    }
  }

  useEventListener(scroller, 'scroll', remember, { passive: true })
  useResizeObserver([scroller, content], hold)

  return { atEnd: readonly(atEnd), scrollToEnd }
}
