import { isRecord } from '@/shared/answers/rows'
import { storedJson } from '@/shared/page/storedJson'

/** The button with the label under it. */
const BOX = 72
const MARGIN = 8
/** Windows below this width keep the header and the bottom bar free. */
const WIDE = 768
const NARROW_TOP = 72
const NARROW_BOTTOM = 80

export interface Place {
  x: number
  y: number
}

interface Area {
  width: number
  height: number
}

export interface Placement {
  /** Where the browser keeps the position. */
  storageKey: string
  /** How far above the window's bottom the button stands until somebody moves it. */
  offset: number
  /** Stays at the right side wherever it is dropped. */
  alwaysRight?: boolean
}

const isPlace = (value: unknown): value is Place =>
  isRecord(value) && typeof value.x === 'number' && typeof value.y === 'number'

const rightSide = ({ width }: Area) => width - BOX - MARGIN

/** At the side nearer to the chosen place, clear of the window's edges. */
export function placeIn(area: Area, { offset, alwaysRight }: Placement, chosen: Place | null): Place {
  const { x, y } = chosen ?? { x: rightSide(area), y: area.height - BOX - offset }
  const isNarrow = area.width < WIDE
  const top = isNarrow ? NARROW_TOP : MARGIN
  const bottom = area.height - BOX - (isNarrow ? NARROW_BOTTOM : MARGIN)
  const goesLeft = !alwaysRight && x + BOX / 2 < area.width / 2
  return { x: goesLeft ? MARGIN : rightSide(area), y: Math.max(top, Math.min(y, bottom)) }
}

export const storedPlace = ({ storageKey }: Placement) => storedJson<Place | null>(storageKey, isPlace, null)

export function savePlace(storageKey: string, place: Place): void {
  try {
    localStorage.setItem(storageKey, JSON.stringify(place))
  } catch {
    // The button then starts from its usual place next time.
  }
}
