/** The second half of a double click comes within this many milliseconds and pixels. */
const DOUBLE = { within: 500, near: 8 }

/** Pagers and steppers take fast clicks; they are in no row. */
const ROW = 'tbody tr, li, article'

/**
 * When a click makes a row leave its list, the next one moves under the pointer. The second half of a double click must
 * not act on that one.
 */
export function rowClicksBoot(): void {
  let last: { row: Element | null; time: number; x: number; y: number } | undefined

  document.addEventListener(
    'click',
    (event) => {
      const { clientX: x, clientY: y, timeStamp: time, target } = event
      // By keyboard, it goes where the focus is.
      if (!event.detail || !(target instanceof Element)) return
      const row = target.closest(ROW)
      const isSecond = last && time - last.time < DOUBLE.within && Math.hypot(x - last.x, y - last.y) < DOUBLE.near
      if (isSecond && last?.row && row && row !== last.row) {
        event.preventDefault()
        event.stopImmediatePropagation()
      } else last = { row, time, x, y }
    },
    { capture: true },
  )
}
