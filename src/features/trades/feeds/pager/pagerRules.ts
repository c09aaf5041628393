type Move = 'next' | 'previous' | 'first' | 'last'

/** How a stack of pages answers to fingers, wheels and keys. */
export interface PagerRules {
  keys: Partial<Record<string, Move>>
  /** How the stack travels to another page. */
  glide: { ms: number; easing: string }
  /** Whether a finger that went so many pixels turns the page. */
  isSwipe: (pixels: number) => boolean
  isWheelTurn: (delta: number) => boolean
  /**
   * How many milliseconds the wheel has to rest before it counts, by its last event alone. Left out, each event counts
   * at once.
   */
  wheelRest?: number
  /** How many milliseconds after a swipe or a turn of the wheel further ones change nothing. */
  lock?: number
}

export const placeAfter = (move: Move, index: number, count: number): number =>
  ({ next: index + 1, previous: index - 1, first: 0, last: count - 1 })[move]

/**
 * Tells whether something under the finger or the pointer can still scroll by itself. `way` is 1 for on, -1 for back.
 */
export function scrollsInside(target: EventTarget | null, stage: Element, way: number): boolean {
  for (let box = target instanceof Element ? target : null; box && box !== stage; box = box.parentElement) {
    const room = way > 0 ? box.scrollHeight - box.clientHeight - box.scrollTop : box.scrollTop
    if (room > 1 && /auto|scroll/.test(getComputedStyle(box).overflowY)) return true
  }
  return false
}
