import { useEventListener, useMutationObserver } from '@vueuse/core'

/** Layers that give the focus back themselves when they close. */
const LAYERS = '.q-dialog, .q-menu'
/** A list's pager is a row of buttons too. */
const ROWS = 'tr, li, article, nav'
/** What can take the focus where no button can. */
const PLACES = `${ROWS}, table, ul, section, main`
/** Fields are left out, since a phone would bring up its keyboard for them. */
const BUTTONS = 'a[href], button, [tabindex="0"]:not(input)'

/** In milliseconds. A key that is pressed so soon after another button got the focus was meant for the one before. */
const TOO_SOON = 500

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

const buttonsOf = (part: Element): HTMLElement[] =>
  part instanceof HTMLElement && part.matches(BUTTONS) ? [part] : [...part.querySelectorAll<HTMLElement>(BUTTONS)]

/**
 * A control that is disabled, inert or taken away loses the focus, and the keyboard would begin again at the top of the
 * page. This gives the focus back as soon as the control can take it; until then, its row stands in for it. Once the
 * control is gone, the focus goes to what has come to its place: the same button of the next row or, where there is
 * none, the list or panel around it.
 */
export function useFocusReturn(): void {
  let control: HTMLElement | null = null
  /** Where the control stands. Empty unless it got the focus by keyboard: a mouse or a finger needs no successor. */
  let spots: Spot[] = []
  let standIn: HTMLElement | null = null
  /** When a successor got the focus, on the clock of events. */
  let movedOnAt = -TOO_SOON

  useEventListener(document, 'focusin', ({ target }) => {
    if (!(target instanceof HTMLElement) || target === standIn || target.closest(LAYERS)) return
    control = target
    spots = target.matches(':focus-visible') ? spotsOf(target) : []
    standIn = null
    movedOnAt = -TOO_SOON
  })
  // A field also loses the focus when a phone's keyboard is put away. Given back, it would bring the keyboard up again.
  useEventListener(document, 'focusout', async ({ target }) => {
    if (!(target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)) return
    if (target.matches(':disabled') || target.closest('[inert]')) return
    // The browser tells of a field that is taken away before it is gone.
    await Promise.resolve()
    if (control === target && target.isConnected && document.activeElement === document.body) control = null
  })
  // A press or a turn of the wheel elsewhere means that the user has left the control.
  useEventListener(document, ['pointerdown', 'wheel'], () => (control = null), { passive: true })
  useEventListener(
    document,
    'keydown',
    (event) => {
      if (!['Enter', ' '].includes(event.key) || event.timeStamp - movedOnAt >= TOO_SOON) return
      event.preventDefault()
      event.stopImmediatePropagation()
    },
    { capture: true },
  )

  /** What has come to the place of a control that is gone. A screen that has gone as a whole leaves nothing. */
  function successor(gone: HTMLElement): HTMLElement | null {
    const kept = spots.findIndex(({ part }) => part.isConnected)
    const around = spots[kept]?.part
    const removed = spots[kept - 1]
    if (!around || !removed) return null
    const present = around.children[removed.before] ?? around.lastElementChild
    const buttons = present ? buttonsOf(present) : []
    return buttons[buttonsOf(removed.part).indexOf(gone)] ?? buttons[0] ?? around.closest<HTMLElement>(PLACES)
  }

  /** The control if it can take the focus, else what stands in for it. */
  function presentPlace(wanted: HTMLElement): HTMLElement | null {
    if (!wanted.isConnected) return successor(wanted)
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
    const movesOn = !control.isConnected && place.matches(BUTTONS)
    standIn = place === control || movesOn ? null : place
    if (place.tabIndex < 0 && !place.hasAttribute('tabindex')) {
      // A row or a list takes the focus only with this attribute. Kept, it would draw the focus at every press inside.
      place.tabIndex = -1
      place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true })
    }
    place.focus({ preventScroll: true })
    if (movesOn && document.activeElement === place) movedOnAt = performance.now()
  }
  // Layers, too, are put into the body and taken from it.
  useMutationObserver(document.body, giveBack, {
    subtree: true,
    childList: true,
    attributeFilter: ['disabled', 'inert'],
  })
}
