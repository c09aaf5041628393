type Move = 'next' | 'previous' | 'first' | 'last'

/** How a stack of pages answers to fingers, wheels and keys. */
export interface PagerRules {
  keys: Partial<Record<string, Move>>
  /** How the stack travels to another page. */
  glide: { ms: number; easing: string }
  /** Whether a finger that went so many pixels turns the page. */
  isSwipe: (pixels: number) => boolean
  isWheelTurn: (delta: number) => boolean
  /** The wheel counts once it has rested for so many milliseconds, by its last event alone; without it, at once. */
  wheelRest?: number
  /** For so many milliseconds after a swipe or a turn of the wheel, others change nothing. */
  lock?: number
}

export const placeAfter = (move: Move, index: number, count: number): number =>
  ({ next: index + 1, previous: index - 1, first: 0, last: count - 1 })[move]

/** Whether something under the finger or the pointer can still scroll that way itself: 1 is on, -1 back. */
export function scrollsInside(target: EventTarget | null, stage: Element, way: number): boolean {
  for (let box = target instanceof Element ? target : null; box && box !== stage; box = box.parentElement) {
    const room = way > 0 ? box.scrollHeight - box.clientHeight - box.scrollTop : box.scrollTop
    if (room > 1 && /auto|scroll/.test(getComputedStyle(box).overflowY)) return true
  }
  return false
}
