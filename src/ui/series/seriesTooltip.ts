import type { ChartMarker, TooltipRow } from './series'

export interface Spot {
  x: number
  y: number
}

interface Size {
  width: number
  height: number
}

export interface Tooltip extends Spot {
  head: string
  rows: readonly TooltipRow[]
  /** Pixels between the spot and the box. */
  offset: number
}

/** Places a tooltip above and to the right of its spot, unless it would leave the chart there. */
export function tooltipPlace({ x, y, offset }: Tooltip, box: Size, chart: Size): { left: number; top: number } {
  const isTooWide = x + offset + box.width + 14 > chart.width
  const left = isTooWide ? x - box.width - offset : x + offset
  const above = y - box.height - offset
  const top = above < 0 ? y + offset : above
  const isTooHigh = top + box.height + 14 > chart.height
  return { left: left < 0 ? 4 : left, top: isTooHigh ? Math.max(4, chart.height - box.height - 8) : top }
}

/** A marker with its place in the chart, which is null off the scale. */
export interface PlacedMarker {
  marker: ChartMarker
  x: number | null
  /** The height of the marker's price; null if it has none. */
  y: number | null
}

const SIDE: Partial<Record<ChartMarker['position'], number>> = {
  aboveBar: -1,
  atPriceTop: -1,
  belowBar: 1,
  atPriceBottom: 1,
}

export const MARKER_SIZE = 2

/**
 * The library draws markers by the room that a point has, between 12 and 30 pixels high, times their size. This makes
 * up for it.
 */
export const markerScaleAt = (pointWidth = 0) => 12 / Math.min(30, Math.max(12, pointWidth))

/** How far from the middle of a marker a finger may come down, in pixels. */
const FINGER = 24

/** Finds the marker that a tap means, since nothing can be pointed at before a finger comes down. */
export function tappedMarker(markers: readonly PlacedMarker[], finger: Spot) {
  const near = markers.flatMap(({ marker, x, y: price }) => {
    if (x === null || price === null) return []
    const y = price + (SIDE[marker.position] ?? 0) * ((marker.size ?? MARKER_SIZE) * 6 + 3)
    const distance = Math.hypot(x - finger.x, y - finger.y)
    return distance > FINGER ? [] : [{ marker, x, y, distance }]
  })
  return near.sort((one, other) => one.distance - other.distance)[0]
}

/** Finds the marker that the pointer is near enough to mean. */
export function nearestMarker(markers: readonly PlacedMarker[], pointer: Spot) {
  const near = markers.flatMap(({ marker, x, y: price }) => {
    const { size = MARKER_SIZE, position } = marker
    if (x === null || Math.abs(x - pointer.x) > 14) return []
    const y = price === null ? pointer.y : price + (SIDE[position] ?? 0) * (size * 14 + 3)
    if (Math.abs(y - pointer.y) > size * 5 + 10) return []
    return [{ marker, x, y, distance: (x - pointer.x) ** 2 + (y - pointer.y) ** 2 }]
  })
  return near.sort((one, other) => one.distance - other.distance)[0]
}
