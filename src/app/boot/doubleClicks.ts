import { lastClick, nextClick } from '@/shared/steps/lastClick'
import { hasMovedSince, watchRows } from './movedRows'

interface Click {
  thing: Element | null
  time: number
  x: number
  y: number
  isByMouse: boolean
}

/**
 * Finds the control, row or dialog that a click belongs to. A label stands for its field, since the browser sends a
 * click on a label to the field as well.
 */
const thingAt = (target: Element): Element | null =>
  target.closest('label')?.control ??
  target.closest('button, a, input, select, textarea, [tabindex], tr, li, article, [role="dialog"]')

/** Milliseconds within which nobody can have read what a click did, from the moment at which it is shown. */
const DOUBLE_CLICK_TIME = 500
/** How far apart, in pixels, two taps of a finger, or two clicks of a mouse on one thing, still make a double click. */
const DOUBLE_CLICK_DISTANCE = 24

/**
 * Like `DOUBLE_CLICK_DISTANCE`, for a mouse that has come to another thing. People do click on quickly, as into a menu
 * that has just opened, so only a mouse that has hardly moved counts.
 */
const DISTANCE_TO_ANOTHER = 8

/**
 * Tells whether a click is the second half of a double click. The system's own count (`detail`) takes the clicks of a
 * mouse that slips or is slow for two single ones, and may not count taps at all: time and distance decide then.
 */
function isSecondHalf({ detail }: MouseEvent, { thing, time, x, y, isByMouse }: Click, last: Click): boolean {
  if (detail > 1) return true
  const isUnread = time - Math.max(last.time, lastClick().shownAt) < DOUBLE_CLICK_TIME
  const isElsewhere = isByMouse && thing !== last.thing
  const farthest = isElsewhere ? DISTANCE_TO_ANOTHER : DOUBLE_CLICK_DISTANCE
  return isUnread && Math.hypot(x - last.x, y - last.y) < farthest
}

function ignore(click: Event): void {
  click.preventDefault()
  click.stopImmediatePropagation()
}

/**
 * Ignores the repeats of an Enter that is held down in a list of choices. Like the second half of a double click, they
 * would take off what the first press has chosen.
 */
function ignoreHeldEnter(event: KeyboardEvent): void {
  const { key, repeat, target } = event
  if (key === 'Enter' && repeat && target instanceof Element && target.matches('[role="combobox"]')) ignore(event)
}

/** The buttons that answer a question or send a form. */
const ANSWERS = '.q-dialog-plugin button, [role="dialog"] footer button'

/**
 * Ignores a key that answers a dialog before anybody can have read it. A question takes the focus as it comes up, and an
 * Enter that was meant to hurry a slow step would say yes. A key that is held down would, too. The cross and the
 * choices among the fields answer nothing, so they take every key.
 */
function ignoreUnreadAnswer(event: KeyboardEvent): void {
  const { key, repeat, target, timeStamp } = event
  const isPress = key === 'Enter' || key === ' '
  if (!isPress || !(target instanceof Element) || !target.closest(ANSWERS)) return
  if (repeat || timeStamp - lastClick().shownAt < DOUBLE_CLICK_TIME) ignore(event)
}

/**
 * Ignores the second half of a double click once the first one has begun a step, or has put something else under the
 * pointer: a question, another screen, the next row. Pagers, steppers and checkboxes do neither, so they take fast
 * clicks. An option of a list doesn't: the second half would take off what the first has chosen. Where nothing chosen
 * means all, as in the dialogs that delete trades, too much would be deleted.
 *
 * A click on a row that has only just moved there is ignored too: it was meant for the row that stood in its place.
 */
export function doubleClicksBoot(): void {
  let last: Click | undefined
  // A press is asked, since the clicks of Safari up to 17 don't tell what has made them.
  let isByMouse = false
  watchRows()

  document.addEventListener('pointerdown', ({ pointerType }) => (isByMouse = pointerType === 'mouse'), {
    capture: true,
  })
  document.addEventListener(
    'click',
    (event) => {
      const { clientX: x, clientY: y, timeStamp: time, detail, target } = event
      // A click by keyboard has no `detail`, and goes where the focus is rather than where the pointer happens to be.
      if (!detail || !(target instanceof Element)) return
      const thing = thingAt(target)
      const click = { thing, time, x, y, isByMouse }
      const isOption = thing?.matches('[role="option"]')
      const hasActed = lastClick().hasBegunStep || thing !== last?.thing || isOption
      if (last && hasActed && isSecondHalf(event, click, last)) {
        // A third click soon after the second is ignored as well.
        last.time = time
        ignore(event)
        return
      }
      last = click
      nextClick()
      if (hasMovedSince(time - DOUBLE_CLICK_TIME, target)) ignore(event)
    },
    { capture: true },
  )
  document.addEventListener('keydown', ignoreHeldEnter, { capture: true })
  document.addEventListener('keydown', ignoreUnreadAnswer, { capture: true })
}
