import { useEventListener, useMutationObserver } from '@vueuse/core'

/** Layers that give the focus back themselves when they close. */
const LAYERS = '.q-dialog, .q-menu'
/** A list's pager is a row of buttons too. */
const ROWS = 'tr, li, article, nav'
const LISTS = 'table, ul'

/**
 * A control that is disabled, inert or taken away loses the focus, and the keyboard would begin again at the top of the
 * page. This gives the focus back as soon as the control can take it. Where it can't any more, its row or its list
 * stands in for it.
 */
export function useFocusReturn(): void {
  let control: HTMLElement | null = null
  /** The row and the list that hold the control. */
  let around: HTMLElement[] = []
  let standIn: HTMLElement | null = null

  useEventListener(document, 'focusin', ({ target }) => {
    if (!(target instanceof HTMLElement) || target === standIn || target.closest(LAYERS)) return
    control = target
    around = [ROWS, LISTS].map((names) => target.closest<HTMLElement>(names)).filter((place) => place !== null)
    standIn = null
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

  /** The control if it can take the focus, else what stands in for it. */
  function presentPlace(): HTMLElement | null | undefined {
    if (!control?.isConnected) return control && around.find(({ isConnected }) => isConnected)
    if (!control.matches(':disabled')) return control
    // While a step is under way, all of its row's buttons are disabled.
    const row = control.closest<HTMLElement>(ROWS)
    return row?.querySelector('button:enabled') ? row : null
  }

  function giveBack(): void {
    const { activeElement } = document
    const isLost = activeElement === document.body || activeElement === standIn
    if (!isLost || !document.hasFocus() || document.querySelector(LAYERS)) return
    const place = presentPlace()
    if (!place || place === activeElement || place.closest('[inert]')) return
    standIn = place === control ? null : place
    // A row or a list takes the focus only with this attribute.
    if (place.tabIndex < 0) place.tabIndex = -1
    place.focus({ preventScroll: true })
  }
  useMutationObserver(document.body, giveBack, { subtree: true, attributeFilter: ['disabled', 'inert'] })
  // Layers are put into the body and taken from it.
  useMutationObserver(document.body, giveBack, { childList: true })
}
