import { AROUND_BARS, type AxisSpace, type ShownChart } from './axisSpace'
import { formatOf, isScatter, kindOf, spotOf, type ChartAxis, type ChartProps, type ChartSeries } from './chart'
import type { ChartLook } from './chartLook'
import { textWidth } from './chartTexts'
import { leastStep, rangesOnOneZero, roundedRange, type ValueRange } from './valueRanges'

/** The gap between the names and the axis, in pixels. */
const NAMES_GAP = 8

type Extent = readonly [low: number, high: number]

/** The room for figures beyond the least and the greatest value, in pixels. */
interface EndRoom {
  below: number
  above: number
}

/** Where a value axis ends. `ticks` are the amounts to label on an axis that ends between two round numbers. */
export interface AxisRange {
  range?: Partial<ValueRange>
  ticks?: number[]
}

/** Lists the value axes. A chart that describes none has a plain one. */
export const valueAxesOf = ({ axes }: ChartProps): readonly ChartAxis[] => (axes?.length ? axes : [{}])

/** Finds how an axis writes its amounts. */
export const tickFormat = (chart: ChartProps, axis: ChartAxis) => formatOf({ ...chart, axes: [axis] })

/** Finds into how many parts a value axis of this height is divided at most. */
export const mostPartsOf = ({ height }: ChartLook) => Math.max(2, Math.min(5, Math.floor((height - 50) / 32)))

/** Whether the values of a series are drawn from zero on, so that its axis must show the zero. */
export const isFromZero = (chart: ChartProps, series: ChartSeries) => ['bar', 'area'].includes(kindOf(chart, series))

const seriesOn = (axis: number, shown: readonly ChartSeries[]) => shown.filter((series) => (series.axis ?? 0) === axis)

/** Finds the least step between the labels of a value axis, so that each amount is written exactly. */
export function leastStepOf({ chart, shown }: ShownChart, axis: ChartAxis, index: number, parts: number): number {
  const [low, high] = extentOf(chart, seriesOn(index, shown))
  // The chart library may divide the axis into a few parts more.
  return leastStepIn(chart, axis, [axis.min ?? low, axis.max ?? high], 2 * parts)
}

/** Does the same for an x axis with values. Users may zoom into it, where the labels stand closer. */
export function leastXStep({ formatX, series }: ChartProps): number {
  const places = series.flatMap(({ data }) => data.map((point, index) => Number(spotOf(point, index).x)))
  return formatX ? leastStep(Math.min(...places), Math.max(...places), 1000, formatX) : 0
}

function leastStepIn(chart: ChartProps, axis: ChartAxis, [low, high]: Extent, parts: number): number {
  return Math.max(axis.whole ? 1 : 0, leastStep(low, high, parts, tickFormat(chart, axis)))
}

/** Finds the ranges of the value axes, in their order. The chart library chooses those that are missing. */
export function axisRanges(drawn: ShownChart, space: AxisSpace): AxisRange[] {
  const { chart, shown } = drawn
  const axes = valueAxesOf(chart)
  const isStacked = shown.some(({ stack }) => stack)
  const hasFixedEnd = axes.some(({ min, max }) => (min ?? max) !== undefined)
  if (isScatter(chart) || isStacked || hasFixedEnd) return []
  if (axes.length > 1) return rangesSideBySide(drawn, axes)
  if (!chart.valueLabels) return []
  return [chart.horizontal ? rangeOfRows(drawn, space) : rangeOfColumns(drawn, space)]
}

function rangesSideBySide({ chart, shown, look }: ShownChart, axes: readonly ChartAxis[]): AxisRange[] {
  if (!shown.some((series) => isFromZero(chart, series))) return []
  const extents = axes.map((_, index) => extentOf(chart, seriesOn(index, shown)))
  const ranges = rangesOnOneZero(extents, Math.max(3, mostPartsOf(look)), (low, high, parts, index) =>
    leastStepIn(chart, axes[index] ?? {}, [low, high], parts),
  )
  return ranges.map((range) => ({ range }))
}

/** Extends the axis of horizontal bars so far that the figure of the longest one has room beside it. */
function rangeOfRows({ chart, shown, look }: ShownChart, { figureRoom, namesWidth }: AxisSpace): AxisRange {
  const extent = extentOf(chart, shown)
  const [low, high] = extent
  const [axis = {}] = valueAxesOf(chart)
  const write = tickFormat(chart, axis)
  // Half of the outer amounts on the axis stands beyond its ends.
  const halfOf = (amount: number) => textWidth(write(amount), look) / 2
  const left = Math.max(namesWidth, halfOf(low) - NAMES_GAP)
  const right = Math.max(halfOf(0), halfOf(high))
  const length = look.width - left - right - AROUND_BARS

  const room = roomAtEnds(chart, shown, extent, figureRoom)
  // Where there is no room for figures at both ends, those of losses stand on the other side of zero.
  if (room.above > 0 && length < 2.5 * figureRoom) room.below = 0
  const [min, max] = extended(extent, room, amountPerPixel(extent, room, length))
  // Horizontal bars need every pixel: the axis ends where the room is needed, also between two round numbers.
  const { min: first, interval } = roundedRange(min, max, Math.min(6, Math.floor(length / 80)))
  const ticks = Array.from({ length: 9 }, (_, at) => first + at * interval)
  return { range: { min, max }, ticks: ticks.filter((tick) => tick >= min && tick <= max) }
}

/** Extends the axis of upright bars, or of a line, so far that the figure of the highest value has room above it. */
function rangeOfColumns({ chart, shown, look }: ShownChart, space: AxisSpace): AxisRange {
  const { bottom, figureRoom, namesHeight, top } = space
  const extent = extentOf(chart, shown)
  const [axis = {}] = valueAxesOf(chart)
  const parts = mostPartsOf(look)
  const length = look.height - top - bottom - namesHeight - NAMES_GAP

  const room = roomAtEnds(chart, shown, extent, figureRoom)
  const [min, max] = extended(extent, room, amountPerPixel(extent, room, length))
  const least = leastStepIn(chart, axis, [min, max], parts)
  const rounded = roundedRange(min, max, parts, least)
  // An axis that ends at round numbers is longer, which leaves less room for the figures than was reckoned with.
  const [lower, higher] = extended(extent, room, (rounded.max - rounded.min) / length)
  return { range: roundedRange(lower, higher, parts, least) }
}

/** Bars have their figures at the end away from zero: an axis that ends at zero needs no room there. */
function roomAtEnds(
  chart: ChartProps,
  shown: readonly ChartSeries[],
  [low, high]: Extent,
  figureRoom: number,
): EndRoom {
  const isBased = shown.some((series) => isFromZero(chart, series))
  return {
    below: isBased && low === 0 ? 0 : figureRoom,
    above: isBased && high === 0 && low < 0 ? 0 : figureRoom,
  }
}

/** Finds the amount that a pixel stands for when the values share an axis of this length with their figures. */
function amountPerPixel([low, high]: Extent, { below, above }: EndRoom, length: number): number {
  const amount = high - low || Math.abs(high) || 1
  return amount / Math.max(length - below - above, length / 8)
}

function extended([low, high]: Extent, { below, above }: EndRoom, perPixel: number): Extent {
  return [low - below * perPixel, high + above * perPixel]
}

/** Finds the least and the greatest value. Series that stand on each other count as far as they reach together. */
function extentOf(chart: ChartProps, shown: readonly ChartSeries[]): Extent {
  const known = reachedAmounts(shown).filter((amount) => !Number.isNaN(amount))
  if (!known.length || shown.some((series) => isFromZero(chart, series))) known.push(0)
  return [Math.min(...known), Math.max(...known)]
}

/** Lists the amounts at which the points are drawn. On a stack, gains add up above zero and losses below. */
function reachedAmounts(shown: readonly ChartSeries[]): number[] {
  const reached = new Map<string, number>()
  return shown.flatMap(({ data, stack }) =>
    data.flatMap((point, index) => {
      const { x, y } = spotOf(point, index)
      if (y === null) return []
      if (!stack) return [y]
      const column = `${stack}:${x}:${y < 0}`
      const amount = (reached.get(column) ?? 0) + y
      reached.set(column, amount)
      return [amount]
    }),
  )
}
