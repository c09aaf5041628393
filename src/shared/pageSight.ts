import { ref } from 'vue'

const isVisible = () => document.visibilityState !== 'hidden'

/** Whether anybody can see the page: another tab may lie before it, or the phone be locked. */
export const isSeen = ref(isVisible())
/** When it was last left, and last seen again; 0 = not yet. */
export const leftAt = ref(0)
export const returnedAt = ref(0)

document.addEventListener('visibilitychange', () => {
  if (isVisible() === isSeen.value) return
  const time = isSeen.value ? leftAt : returnedAt
  time.value = Date.now()
  isSeen.value = isVisible()
})
