export interface Box {
  x: number
  y: number
  width: number
  height: number
}

export type Side = 'above' | 'below' | 'left' | 'right'

/** Finds the box of a text beside a point. */
export function beside(x: number, y: number, side: Side, { width, height }: { width: number; height: number }): Box {
  const gap = 4
  const size = { width, height }
  if (side === 'above') return { x: x - width / 2, y: y - height - gap, ...size }
  if (side === 'below') return { x: x - width / 2, y: y + gap, ...size }
  return { x: side === 'left' ? x - width - gap : x + gap, y: y - height / 2, ...size }
}

const touch = (one: Box, other: Box) =>
  one.x < other.x + other.width &&
  other.x < one.x + one.width &&
  one.y < other.y + other.height &&
  other.y < one.y + one.height

/** Moves a box along the chart's edge back inside. Undefined if it doesn't fit there. */
function inside(box: Box, room: Box): Box | undefined {
  const x = Math.max(room.x, Math.min(box.x, room.x + room.width - box.width))
  const fits = x >= room.x && box.y >= room.y && box.y + box.height <= room.y + room.height
  return fits && Math.abs(x - box.x) <= box.width / 2 ? { ...box, x } : undefined
}

/**
 * Gives each label the first of its places that is inside the room and free of bars, lines and earlier labels. The most
 * important labels come first. A label without a free place is left out, unless it `stays`: then it lies over bars and
 * lines.
 */
export function placeLabels<Label extends { places: Box[]; stays?: boolean }>(
  labels: Label[],
  taken: Box[],
  room: Box,
) {
  const full = [...taken]
  const placed: { label: Label; box: Box }[] = []
  for (const label of labels) {
    const places = label.places.flatMap((place) => inside(place, room) ?? [])
    const freeOf = (others: readonly Box[]) => places.find((place) => !others.some((other) => touch(place, other)))
    const box = freeOf(full) ?? (label.stays ? freeOf(placed.map((other) => other.box)) : undefined)
    if (!box) continue
    full.push(box)
    placed.push({ label, box })
  }
  return placed
}
