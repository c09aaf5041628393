import { createSharedComposable, useEventListener, useResizeObserver, useWindowSize } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'
import { usePrinting } from './usePrinting'

/** How many rows are drawn beyond the edges, so that a quick scroll or a step of the Tab key finds them. */
const MARGIN = 8
/**
 * Rows that were scrolled past stay until there are so many: taking away one costs nearly as much as taking away all.
 */
const KEPT = 12

/** In pixels. A shorter scroll shows no row that isn't drawn yet. */
const NEAR = 240

/**
 * How far the page has been scrolled, read once for all lists: after one has drawn its rows, reading it again costs a
 * layout.
 */
const useScrolled = createSharedComposable(() => {
  const scrolled = ref(window.scrollY)
  let place = scrolled.value
  const update = () => (scrolled.value = place)
  const follow = () => {
    place = window.scrollY
    // The browser paints the scrolled page first: the rows beyond its edges have time until the next frame.
    if (Math.abs(place - scrolled.value) < NEAR) setTimeout(update)
    else update()
  }
  useEventListener(window, 'scroll', follow, { passive: true })
  return scrolled
})

/**
 * Finds which rows of a list stand on the screen, where all rows have the same height. The others are not drawn, except
 * for the printer. The list has the class `row-window`, which gives it its form on paper.
 */
export function useRowWindow(list: Ref<HTMLElement | null>, options: () => { count: number; height: number }) {
  const { height: screenHeight } = useWindowSize()
  const scrolled = useScrolled()
  const isPrinting = usePrinting()
  /**
   * Where the list begins on the page. Measured only when the page changes: to measure it in each frame costs a layout.
   */
  const start = ref(0)

  // A change above the list moves it without a scroll.
  useResizeObserver(
    () => [document.body, list.value],
    () => {
      if (list.value) start.value = list.value.getBoundingClientRect().top + window.scrollY
    },
  )

  const rowAt = (line: number) => (scrolled.value + line - start.value) / options().height
  const clamp = (row: number) => Math.max(0, Math.min(options().count, row))
  const first = computed<number>((before = Infinity) => {
    if (isPrinting.value) return 0
    const wanted = clamp(Math.floor(rowAt(0)) - MARGIN)
    return before <= wanted && wanted - before < KEPT ? before : wanted
  })
  const last = computed<number>((before = 0) => {
    if (isPrinting.value) return options().count
    const wanted = clamp(Math.ceil(rowAt(screenHeight.value)) + MARGIN)
    return before >= wanted && before - wanted < KEPT ? clamp(before) : wanted
  })
  return { first, last }
}
