import { unrefElement, type MaybeComputedElementRef } from '@vueuse/core'
import { watch, type WatchSource } from 'vue'

/**
 * Keeps what is being read in its place when rows come or go above it, in a list that scrolls with the page. Safari
 * doesn't do so by itself.
 */
export function useSteadyRows(list: MaybeComputedElementRef, rows: WatchSource): void {
  if (CSS.supports('overflow-anchor', 'auto')) return
  /** The first row that begins on the screen, unless the list itself does: what comes there is then to be seen. */
  let held: HTMLElement | undefined
  let next: Element | null | undefined
  let top = 0

  watch(rows, () => {
    const drawn = [...(unrefElement(list)?.children ?? [])].filter((row) => row instanceof HTMLElement)
    const place = drawn.findIndex((row) => row.getBoundingClientRect().top > 0)
    held = place > 0 ? drawn[place] : undefined
    next = held?.nextElementSibling
    top = held?.offsetTop ?? 0
  })
  watch(
    rows,
    () => {
      // A row that has moved within the list, as one does once it is read, is not followed.
      if (held?.isConnected && held.nextElementSibling === next) window.scrollBy(0, held.offsetTop - top)
    },
    { flush: 'post' },
  )
}
