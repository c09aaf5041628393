import { createSharedComposable, useEventListener, useResizeObserver, useWindowSize } from '@vueuse/core'
import { computed, ref, type Ref } from 'vue'

/** Rows drawn beyond the edges, so that a quick scroll or a step of the Tab key finds them. */
const MARGIN = 8
/** Rows that were scrolled past stay until there are so many: to take away one costs nearly as much as all of them. */
const KEPT = 12

/** A scroll by less pixels shows no row that isn't drawn yet. */
const NEAR = 240

/** Read once for all lists: after one has drawn its rows, to ask again costs a layout. */
const useScrolled = createSharedComposable(() => {
  const scrolled = ref(window.scrollY)
  let place = scrolled.value
  const update = () => (scrolled.value = place)
  const follow = () => {
    place = window.scrollY
    // The frame that scrolls is painted first: the rows beyond its edges have time until the next one.
    if (Math.abs(place - scrolled.value) < NEAR) setTimeout(update)
    else update()
  }
  useEventListener(window, 'scroll', follow, { passive: true })
  return scrolled
})

/** Which rows of a list with rows of one height stand on the screen. The others are not drawn. */
export function useRowWindow(list: Ref<HTMLElement | null>, options: () => { count: number; height: number }) {
  const { height: screenHeight } = useWindowSize()
  const scrolled = useScrolled()
  /** Where the list begins on the page. Measured only when the page changes: to ask in each frame costs a layout. */
  const start = ref(0)

  // What stands above the list moves it without a scroll.
  useResizeObserver(
    () => [document.body, list.value],
    () => {
      if (list.value) start.value = list.value.getBoundingClientRect().top + window.scrollY
    },
  )

  const rowAt = (line: number) => (scrolled.value + line - start.value) / options().height
  const clamp = (row: number) => Math.max(0, Math.min(options().count, row))
  const first = computed<number>((before = Infinity) => {
    const wanted = clamp(Math.floor(rowAt(0)) - MARGIN)
    return before <= wanted && wanted - before < KEPT ? before : wanted
  })
  const last = computed<number>((before = 0) => {
    const wanted = clamp(Math.ceil(rowAt(screenHeight.value)) + MARGIN)
    return before >= wanted && before - wanted < KEPT ? clamp(before) : wanted
  })
  return { first, last }
}
