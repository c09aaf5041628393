import { useEventListener, useResizeObserver } from '@vueuse/core'
import { ref, type Ref } from 'vue'

/** Tells whether a table that scrolls sideways has more columns to the right than it shows. */
export function useMoreBeyond(
  scroller: Ref<HTMLElement | null>,
  table: Ref<HTMLElement | null>,
): Readonly<Ref<boolean>> {
  const hasMore = ref(false)
  function look(): void {
    const { scrollLeft = 0, clientWidth = 0, scrollWidth = 0 } = scroller.value ?? {}
    hasMore.value = scrollLeft + clientWidth < scrollWidth - 1
  }
  useResizeObserver([scroller, table], look)
  useEventListener(scroller, 'scroll', look, { passive: true })
  return hasMore
}
