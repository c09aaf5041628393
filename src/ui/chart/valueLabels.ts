import { formatOf, spotOf, type ChartProps, type ChartSeries } from './chart'
import { beside, type Side } from './labelPlaces'
import { isInside, labelSize, type Plot, type PlotLabel } from './plot'
import { pointPlaces, type DrawnPoint } from './pointPlaces'

/** More values than this never find room, and trying them all would make long series slow. */
const MOST_VALUES = 150

/** Writes the values at the ends of bars. Those of the longest bars come first. */
export function barLabels(plot: Plot, series: ChartSeries, ends: readonly DrawnPoint[]): PlotLabel[] {
  if (series.stack) return []
  return ends
    .filter((end) => isInside(plot, end))
    .sort((one, other) => Math.abs(other.value) - Math.abs(one.value))
    .slice(0, MOST_VALUES)
    .map((end) => valueLabel(plot, series, end, [sideOfBar(plot.chart, end.value)]))
}

function sideOfBar({ horizontal }: ChartProps, value: number): Side {
  if (horizontal) return value < 0 ? 'left' : 'right'
  return value < 0 ? 'below' : 'above'
}

/** Writes the values of a line's points, or of spots. The last one comes first, then the greatest and the least. */
export function pointLabels(plot: Plot, series: ChartSeries): PlotLabel[] {
  if (series.stack) return []
  const points = pointPlaces(plot.chart, series, plot.api)
  const values = points.map(({ value }) => value)
  const extremes = new Set([Math.max(...values), Math.min(...values)])
  function rankOf({ index, value }: DrawnPoint): number {
    if (index === series.data.length - 1) return 2
    return extremes.has(value) ? 1 : 0
  }
  return points
    .map((point, at) => ({ point, rank: rankOf(point), sides: sidesOfPoint(values, at) }))
    .filter(({ point }) => isInside(plot, point))
    .sort((one, other) => other.rank - one.rank)
    .slice(0, MOST_VALUES)
    .map(({ point, sides }) => valueLabel(plot, series, point, sides))
}

/** The line leaves more room below a point that lies lower than its neighbours, and above any other. */
function sidesOfPoint(values: readonly number[], at: number): Side[] {
  const value = values[at] ?? 0
  const before = values[at - 1] ?? value
  const after = values[at + 1] ?? value
  return value < (before + after) / 2 ? ['below', 'above'] : ['above', 'below']
}

function valueLabel(plot: Plot, series: ChartSeries, point: DrawnPoint, sides: readonly Side[]): PlotLabel {
  const { chart, look } = plot
  const { x, y, value, index, radius, from } = point
  const write = chart.formatLabel ?? formatOf(chart, series)
  const text = spotOf(series.data[index], index).name ?? write(value, index)
  const size = labelSize(text, look)
  const places = sides.map((side) => beside(x, side === 'above' ? y - radius : y + radius, side, size))
  // On a narrow screen there may only be room on the other side of zero.
  if (from !== undefined) places.push(beside(from, y, value < 0 ? 'right' : 'left', size))
  return { text, places, color: look.color('--ink-2') }
}
