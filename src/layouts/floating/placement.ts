import { isRecord } from '@/shared/answers/rows'
import { storedJson } from '@/shared/page/storedJson'

/** Width and height of the button with its label, in pixels. */
const BOX = 72
const MARGIN = 8
/** In windows below this width, in pixels, the button keeps clear of the header and the bottom bar. */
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
  /** Storage key of the button's place. */
  storageKey: string
  /** How many pixels above the window's bottom the button stands until somebody moves it. */
  offset: number
  /** Whether the button stays at the right side wherever it is dropped. */
  alwaysRight?: boolean
}

const isPlace = (value: unknown): value is Place =>
  isRecord(value) && typeof value.x === 'number' && typeof value.y === 'number'

const rightSide = ({ width }: Area) => width - BOX - MARGIN

/** Returns the button's place at the side nearer to the chosen one, clear of the window's edges. */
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
