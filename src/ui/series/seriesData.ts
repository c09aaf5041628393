import type { ChartMarker, ChartPoint, ChartTime } from './series'
import { secondOf } from './seriesTimes'

const wholeSeconds = <Entry extends { time: ChartTime }>(entry: Entry): Entry =>
  typeof entry.time === 'number' ? { ...entry, time: secondOf(entry.time) } : entry

const byTime = (one: { time: ChartTime }, other: { time: ChartTime }) => secondOf(one.time) - secondOf(other.time)

/** Sorts points by time and keeps only the last one for each second, since the library draws nothing else. */
export function drawablePoints(points: readonly ChartPoint[]): ChartPoint[] {
  const found = new Map<number, ChartPoint>()
  for (const point of points) {
    const second = secondOf(point.time)
    if (Number.isFinite(second) && Number.isFinite(point.value)) found.set(second, wholeSeconds(point))
  }
  return [...found.values()].sort(byTime)
}

/** Sorts markers by time. Those outside the series are left out: the library would pile them up at its edge. */
export function drawableMarkers(markers: readonly ChartMarker[], points: readonly ChartPoint[]): ChartMarker[] {
  const first = points[0]
  const last = points.at(-1)
  if (!first || !last) return []
  return markers
    .filter(({ time }) => secondOf(time) >= secondOf(first.time) && secondOf(time) <= secondOf(last.time))
    .map(wholeSeconds)
    .sort(byTime)
}
