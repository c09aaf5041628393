import { lastClick, nextClick } from '@/shared/steps/lastClick'
import { hasMovedSince, watchRows } from './movedRows'

interface Click {
  thing: Element | null
  time: number
  x: number
  y: number
}

/** What is pressed, as a person would say. A press on a label is followed by one on its field. */
const thingAt = (target: Element): Element | null =>
  target.closest('label')?.control ??
  target.closest('button, a, input, select, textarea, [tabindex], tr, li, article, [role="dialog"]')

/** Nobody has read within so many milliseconds what a press has done. */
const QUICK = 500
/** A finger comes back within so many pixels, and a mouse that stays on one thing. */
const NEAR = 24
/** A mouse goes on from one thing to the next, as into the menu that it has opened, unless it has hardly moved. */
const STILL = 8

/** The system counts the clicks of a mouse that slips or takes its time as two, and may not count the taps of a finger. */
function isSecondHalf({ detail, pointerType }: PointerEvent, { thing, time, x, y }: Click, last: Click): boolean {
  if (detail > 1) return true
  const isElsewhere = pointerType === 'mouse' && thing !== last.thing
  return time - last.time < QUICK && Math.hypot(x - last.x, y - last.y) < (isElsewhere ? STILL : NEAR)
}

function ignore(click: Event): void {
  click.preventDefault()
  click.stopImmediatePropagation()
}

/**
 * The second half of a double click does nothing once the first one has begun a step, or has put something else under the
 * pointer: a question, another screen, the next row. Pagers, steppers and checkboxes do neither and take fast clicks.
 * Nor does any click on a row that has only just moved there: it was meant for the one that stood in its place.
 */
export function doubleClicksBoot(): void {
  let last: Click | undefined
  watchRows()

  document.addEventListener(
    'click',
    (event) => {
      const { clientX: x, clientY: y, timeStamp: time, detail, target } = event
      // A click by keyboard goes where the focus is.
      if (!detail || !(target instanceof Element)) return
      const thing = thingAt(target)
      const click = { thing, time, x, y }
      const hasActed = lastClick().hasBegunStep || thing !== last?.thing
      if (last && hasActed && isSecondHalf(event, click, last)) {
        // A third click that soon after the second is none of its own either.
        last.time = time
        ignore(event)
        return
      }
      last = click
      nextClick()
      if (hasMovedSince(time - QUICK, target)) ignore(event)
    },
    { capture: true },
  )
}
