import type { Placement } from './tourCatalogue'

export interface Box {
  left: number
  top: number
  width: number
  height: number
}

type Size = Pick<Box, 'width' | 'height'>

/** Pixels between the element and the card, and between the card and the window's edges. */
const GAP = 12
const FRAME = 6

const OPPOSITE: Record<Placement, Placement> = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' }

/** Returns the bright frame round an element. */
export const spotlightRound = ({ left, top, width, height }: Box): Box => ({
  left: Math.round(left - FRAME),
  top: Math.round(top - FRAME),
  width: Math.round(width + 2 * FRAME),
  height: Math.round(height + 2 * FRAME),
})

/** Places the card beside an element: on the preferred side, unless only the opposite side has room. */
export function placeCard(element: Box, card: Size, area: Size, preferred: Placement = 'bottom') {
  const { left, top, width, height } = element
  const room: Record<Placement, number> = {
    top,
    left,
    bottom: area.height - top - height,
    right: area.width - left - width,
  }
  const isUpright = preferred === 'top' || preferred === 'bottom'
  const other = OPPOSITE[preferred]
  const isShort = room[preferred] < (isUpright ? card.height : card.width) + GAP
  const side = isShort && room[other] > room[preferred] ? other : preferred

  const centred = { left: left + (width - card.width) / 2, top: top + (height - card.height) / 2 }
  const beside: Record<Placement, Partial<typeof centred>> = {
    bottom: { top: top + height + GAP },
    top: { top: top - card.height - GAP },
    right: { left: left + width + GAP },
    left: { left: left - card.width - GAP },
  }
  const place = { ...centred, ...beside[side] }
  return {
    left: Math.round(within(place.left, area.width - card.width - GAP)),
    top: Math.round(within(place.top, area.height - card.height - GAP)),
  }
}

/** Keeps the card inside the window. Where the window is too small for both edges, the left or upper one counts. */
const within = (value: number, most: number) => Math.max(GAP, Math.min(value, most))
