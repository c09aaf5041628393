import { unrefElement, type MaybeComputedElementRef } from '@vueuse/core'
import { watch, type WatchSource } from 'vue'

/** What stays in view at the top while the page scrolls. Rows disappear behind it. */
const PINNED = '.q-header, .page-top'

interface Held {
  row: HTMLElement
  /** Where the row stood in the page, and how far the page was scrolled, in pixels. */
  top: number
  scrolled: number
  neighbours: readonly (Element | null)[]
}

const neighboursOf = (row: Element) => [row.previousElementSibling, row.nextElementSibling] as const

/** Finds the first row in sight. There is none to hold while the list begins there: what comes is then to be seen. */
function firstInSight(rows: readonly HTMLElement[]): Held | undefined {
  const pinned = [...document.querySelectorAll(PINNED)]
  const line = Math.max(0, ...pinned.map((part) => part.getBoundingClientRect().bottom))
  const place = rows.findIndex((row) => row.getBoundingClientRect().top >= line)
  const row = rows[place]
  return row && place > 0
    ? { row, top: row.offsetTop, scrolled: window.scrollY, neighbours: neighboursOf(row) }
    : undefined
}

/**
 * Keeps what is being read in its place when rows come or go above it, in a list that scrolls with the page. Safari
 * doesn't do so by itself. Each change of `changes` costs a layout, so it should tell of nothing but rows that come, go
 * or move. Rows that aren't the list's own children are found by the selector `among`.
 */
export function useSteadyRows(list: MaybeComputedElementRef, changes: WatchSource, among = ':scope > *'): void {
  if (CSS.supports('overflow-anchor', 'auto')) return
  let held: Held | undefined

  watch(changes, () => {
    held = firstInSight([...(unrefElement(list)?.querySelectorAll<HTMLElement>(among) ?? [])])
  })
  watch(
    changes,
    () => {
      if (!held?.row.isConnected) return
      const { row, top, scrolled, neighbours } = held
      // A row that has moved within the list, as one does once it is read, is not followed.
      const hasMoved = neighboursOf(row).every((neighbour, side) => neighbour !== neighbours[side])
      const distance = row.offsetTop - top
      // A page that has become shorter than it was scrolled has moved by itself, so the distance counts from before.
      if (distance && !hasMoved) window.scrollTo(0, scrolled + distance)
    },
    { flush: 'post' },
  )
}
