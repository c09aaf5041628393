interface Click {
  /** Whether the click has begun a step: the second half of a double click must then begin none. */
  hasBegunStep: boolean
}

let last: Click = { hasBegunStep: false }

export const lastClick = (): Click => last

/** Called at each click that is not the second half of a double click. */
export const nextClick = (): void => void (last = { hasBegunStep: false })
