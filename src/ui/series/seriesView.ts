/** Places along the time scale, where 0 is the first point. */
export interface VisibleRange {
  from: number
  to: number
}

/** A mouse reports 100 for each notch of its wheel, and a pad a few for each step of a pinch. */
const WHEEL_STEP = 100
/** The share of the view that one event adds or takes away at most. */
const MOST_ZOOM = 0.2

/**
 * Finds the range after a turn of the wheel by `delta`. The place under the pointer, given as a share of the width,
 * stays where it is.
 */
export function zoomedRange({ from, to }: VisibleRange, delta: number, share: number): VisibleRange {
  const growth = Math.max(-MOST_ZOOM, Math.min(MOST_ZOOM, delta / WHEEL_STEP)) * (to - from)
  return { from: from - growth * share, to: to + growth * (1 - share) }
}

/** A range rarely ends exactly at a point: this near to the first or last one, it counts as ending there. */
const NEAR = 0.5

/**
 * Finds what to show of new points (given by their times, in seconds) when only a part of the former ones was in view.
 * If that was the newest part, the newest is shown again; otherwise the same part of time, although the window has
 * moved on. Null stands for all points: all were in view before, or that part has gone.
 */
export function keptRange(
  { from, to }: VisibleRange,
  before: readonly number[],
  now: readonly number[],
): VisibleRange | null {
  const last = before.length - 1
  const isAtEnd = to > last - NEAR
  if (last < 1 || now.length < 2 || (from < NEAR && isAtEnd)) return null
  if (isAtEnd) {
    const moved = now.length - before.length
    return { from: from + moved, to: to + moved }
  }
  const kept = { from: placeOf(timeAt(from, before), now), to: placeOf(timeAt(to, before), now) }
  return kept.to < 1 || kept.from > now.length - 2 ? null : kept
}

/** Finds the time at a place. Between two points, and beyond the ends, time runs on evenly. */
function timeAt(place: number, times: readonly number[]): number {
  const left = Math.max(0, Math.min(times.length - 2, Math.floor(place)))
  const [start = 0, end = 0] = times.slice(left, left + 2)
  return start + (place - left) * (end - start)
}

function placeOf(time: number, times: readonly number[]): number {
  const next = times.findIndex((one) => one > time)
  const left = Math.max(0, next < 0 ? times.length - 2 : next - 1)
  const [start = 0, end = 0] = times.slice(left, left + 2)
  return left + (time - start) / (end - start)
}
