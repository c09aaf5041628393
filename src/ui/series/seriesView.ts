/** Places along the time scale: 0 is the first point. */
export interface VisibleRange {
  from: number
  to: number
}

/** Edges are told in fractions. */
const NEAR = 0.5

/**
 * What to show of new points (their times, in seconds) when a part of the former ones was in view: all of them again,
 * the newest again, or the same part of time, although the window has moved on. null: all, as
 * when that part has gone.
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

/** Places between two points count in part, those beyond the ends as if the points went on. */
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
