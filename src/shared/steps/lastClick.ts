interface Click {
  /** The second half of a double click must not begin another one. */
  hasBegunStep: boolean
}

let last: Click = { hasBegunStep: false }

export const lastClick = (): Click => last

export const nextClick = (): void => void (last = { hasBegunStep: false })
