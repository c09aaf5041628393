import { useElementSize } from '@vueuse/core'
import { ref, watch, type Ref, type WatchSource } from 'vue'

/**
 * Tells whether a part of a list has too little room for its text, as where people have enlarged the text. The parts can
 * then break into more lines. `content` is what the list shows.
 */
export function useCrowded(list: Ref<HTMLElement | null>, content: WatchSource): Readonly<Ref<boolean>> {
  const isCrowded = ref(false)
  const { width, height } = useElementSize(list)

  function look(): void {
    // Once broken, the parts no longer tell how much room they need. They stay so until the list's width changes.
    if (isCrowded.value || !list.value) return
    // A text may reach into the gap beside it. Without one, a pixel allows for rounding.
    const spare = parseFloat(getComputedStyle(list.value).columnGap) || 1
    isCrowded.value = [...list.value.children].some((part) => part.scrollWidth > part.clientWidth + spare)
  }

  watch(width, () => (isCrowded.value = false))
  watch([width, height, content], look, { flush: 'post' })
  return isCrowded
}
