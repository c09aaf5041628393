import { useEventListener, useMutationObserver, useTimeoutFn } from '@vueuse/core'

/** Layers that give the focus back themselves when they close. */
const LAYERS = '.q-dialog, .q-menu'
/** A list's pager is a row of buttons too. */
const ROWS = 'tr, li, article, nav, [role=row], [role=listitem]'
/** What holds the focus for a control that has gone from inside it. */
const LISTS = `${ROWS}, table, ul`

/** An element, and how many others stand before it in the one around it. */
interface Spot {
  part: Element
  before: number
}

/** Lists a control and all that it stands in up to the screen, from near to far. */
function spotsOf(control: Element): Spot[] {
  const spots: Spot[] = []
  for (let part: Element | null = control; part; part = part.parentElement) {
    spots.push({ part, before: [...(part.parentElement?.children ?? [])].indexOf(part) })
    if (part.matches('main')) break
  }
  return spots
}

/**
 * Finds where the keyboard goes on after a control that is gone: at the row that has come to the place of its row, else
 * at what still stands around it. That is never another button: an impatient Enter would press it, and may delete the
 * next record. If the whole screen is gone, the keyboard goes on in the next one.
 */
function successorAmong(spots: readonly Spot[]): HTMLElement | null {
  const kept = spots.findIndex(({ part }) => part.isConnected)
  if (spots.length && kept < 0) return document.querySelector('main')
  const around = spots[kept]?.part
  const removed = spots[kept - 1]
  if (!around || !removed) return null
  const next = around.children[removed.before] ?? around.lastElementChild
  const isNextRow = removed.part.matches(ROWS) && next instanceof HTMLElement && next.matches(ROWS)
  if (isNextRow) return next
  return around.closest<HTMLElement>(LISTS) ?? (around instanceof HTMLElement ? around : null)
}

/**
 * A control that is disabled, inert or taken away loses the focus, and the keyboard would begin again at the top of the
 * page. This gives the focus back as soon as the control can take it; until then, its row stands in for it. Once the
 * control is gone, the next row does, from which the Tab key leads to its buttons.
 */
export function useFocusReturn(): void {
  let control: HTMLElement | null = null
  /**
   * Where the control stands. Only the screen, unless the control got the focus by keyboard: a mouse or a finger needs
   * no other successor.
   */
  let spots: Spot[] = []
  let standIn: HTMLElement | null = null
  /** Whether the focus is on its way from one element to another. */
  let isMoving = false

  useEventListener(document, 'focusin', ({ target }) => {
    isMoving = false
    if (!(target instanceof HTMLElement) || target === standIn || target.closest(LAYERS)) return
    control = target
    spots = spotsOf(target).slice(target.matches(':focus-visible') ? 0 : -1)
    standIn = null
  })
  // Captured, this comes before the field itself hears that it is left.
  useEventListener(document, 'blur', ({ relatedTarget }) => (isMoving = relatedTarget !== null), { capture: true })
  // A field also loses the focus when a phone's keyboard is put away. Given back, it would bring the keyboard up again.
  useEventListener(document, 'focusout', async ({ target }) => {
    if (!(target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)) return
    if (target.matches(':disabled') || target.closest('[inert]')) return
    // The browser tells of a field that is taken away before it is gone.
    await Promise.resolve()
    if (control === target && target.isConnected && document.activeElement === document.body) control = null
  })
  /**
   * A press or a turn of the wheel elsewhere means that the user has left the control. The mouse that answers a question
   * doesn't, though a finger does: it needs no keyboard to come up again.
   */
  function leaveUnlessAnswering(event: MouseEvent): void {
    const isFinger = event instanceof PointerEvent && event.pointerType !== 'mouse'
    const isAnswer = event.target instanceof Element && event.target.closest(LAYERS) !== null
    if (!isAnswer || isFinger) control = null
  }
  useEventListener(document, ['pointerdown', 'wheel'], leaveUnlessAnswering, { passive: true })

  /** The control if it can take the focus, else what stands in for it. */
  function presentPlace(wanted: HTMLElement): HTMLElement | null {
    if (!wanted.isConnected) return successorAmong(spots)
    if (!wanted.matches(':disabled')) return wanted
    // While a step is under way, all of its row's buttons are disabled.
    const row = wanted.closest<HTMLElement>(ROWS)
    return row?.querySelector('button:enabled') ? row : null
  }

  function giveBack(): void {
    const { activeElement } = document
    const isLost = activeElement === document.body || activeElement === standIn
    if (!control || !isLost || !document.hasFocus() || document.querySelector(LAYERS)) return
    const place = presentPlace(control)
    if (!place || place === activeElement || place.closest('[inert]')) return
    // The successor of a control that is gone is held on to like any control: it stays when the rows change again.
    standIn = place !== control && control.isConnected ? place : null
    if (place.tabIndex < 0 && !place.hasAttribute('tabindex')) {
      // A row or a list takes the focus only with this attribute. Kept, it would draw the focus at every press inside.
      place.tabIndex = -1
      place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true })
    }
    place.focus({ preventScroll: true })
  }
  const { start: giveBackSoon } = useTimeoutFn(giveBack, 0, { immediate: false })
  /**
   * A quick Tab key may follow at once, so the focus is given back without a pause. Only while it moves it is nowhere for
   * a moment, in which the field that is left may already change the page.
   */
  function giveBackInTime(): void {
    if (isMoving) giveBackSoon()
    else giveBack()
  }
  // Rows come and go as children, and so do layers, which lie in the body.
  useMutationObserver(document.body, giveBackInTime, {
    subtree: true,
    childList: true,
    attributeFilter: ['disabled', 'inert'],
  })
}
