import { useElementBounding, useResizeObserver, useWindowSize } from '@vueuse/core'
import { computed, type Ref } from 'vue'

/** Rows drawn beyond the edges, so that a quick scroll or a step of the Tab key finds them. */
const MARGIN = 8

/** Which rows of a list with rows of one height stand on the screen. The others are not drawn. */
export function useRowWindow(list: Ref<HTMLElement | null>, options: () => { count: number; height: number }) {
  const { top, update } = useElementBounding(list, { updateTiming: 'next-frame' })
  const { height: screenHeight } = useWindowSize()
  // What stands above the list moves it without a scroll.
  useResizeObserver(
    () => document.body,
    () => update(),
  )

  const clamp = (row: number) => Math.max(0, Math.min(options().count, row))
  const first = computed(() => clamp(Math.floor(-top.value / options().height) - MARGIN))
  const last = computed(() => clamp(Math.ceil((screenHeight.value - top.value) / options().height) + MARGIN))
  return { first, last }
}
