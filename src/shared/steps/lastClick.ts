interface Click {
  /** Whether the click has begun a step: the second half of a double click must then begin none. */
  hasBegunStep: boolean
  /**
   * When the page began to paint what the click has led to, on the clock of `performance.now()`, which events use too.
   * Infinity until then: on a slow phone, that takes a while.
   */
  shownAt: number
}

let last: Click = { hasBegunStep: false, shownAt: 0 }

export const lastClick = (): Click => last

/**
 * Called where a question comes up, since that may be long after the click that has led to it: nobody can have read it
 * before.
 */
export function noteShown(): void {
  const click = last
  click.shownAt = Infinity
  requestAnimationFrame(() => (click.shownAt = performance.now()))
}

/** Called at each click that is not the second half of a double click. */
export function nextClick(): void {
  last = { hasBegunStep: false, shownAt: Infinity }
  noteShown()
}
