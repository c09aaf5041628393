import { ref, watch } from 'vue'

const isVisible = () => document.visibilityState !== 'hidden'

/** Whether anybody can see the page: another tab may lie before it, or the phone be locked. */
export const isSeen = ref(isVisible())
/** When it was last left, and last seen again; 0 = not yet. */
export const leftAt = ref(0)
export const returnedAt = ref(0)

/** After so many milliseconds out of sight, what is shown may have changed. */
const LONG_HIDDEN = 30_000

/** Runs when the page is seen again after a while, for as long as the screen is there. */
export function onReturn(refresh: () => void): void {
  watch(isSeen, (seen) => {
    // The clock may have been set back.
    if (seen && Math.abs(Date.now() - leftAt.value) >= LONG_HIDDEN) refresh()
  })
}

document.addEventListener('visibilitychange', () => {
  if (isVisible() === isSeen.value) return
  const time = isSeen.value ? leftAt : returnedAt
  time.value = Date.now()
  isSeen.value = isVisible()
})
