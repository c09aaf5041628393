import { ref, watch } from 'vue'

const isVisible = () => document.visibilityState !== 'hidden'

/** Whether anybody can see the page: another tab may lie before it, or the phone be locked. */
export const isSeen = ref(isVisible())
/** When the page was last hidden, and last seen again, in epoch milliseconds; 0 = not yet. */
export const leftAt = ref(0)
export const returnedAt = ref(0)

/**
 * Waits until somebody opens the page. Chrome already runs the page of an address that is still being typed, and may
 * throw it away.
 */
export async function whenOpened(): Promise<void> {
  if (!('prerendering' in document && document.prerendering)) return
  await new Promise((open) => document.addEventListener('prerenderingchange', open, { once: true }))
}

/** Milliseconds out of sight after which the shown data may be out of date. */
const LONG_HIDDEN = 30_000

/** Calls `refresh` when the page is seen again after a while, for as long as the screen is there. */
export function onReturn(refresh: () => void): void {
  watch(isSeen, (seen) => {
    // The difference is taken without its sign, since the clock may have been set back.
    if (seen && Math.abs(Date.now() - leftAt.value) >= LONG_HIDDEN) refresh()
  })
}

document.addEventListener('visibilitychange', () => {
  if (isVisible() === isSeen.value) return
  const time = isSeen.value ? leftAt : returnedAt
  time.value = Date.now()
  isSeen.value = isVisible()
})
