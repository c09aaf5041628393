import { formatOf, spotOf, xKind, type ChartProps, type ChartSeries } from './chart'
import type { ChartLook } from './chartLook'
import { hasTopLabel, LINE_HEIGHT, lineCount, textWidth, TOP_LABEL } from './chartTexts'

/** The room left and right of horizontal bars and their names, in pixels. */
export const AROUND_BARS = 34
/** The greatest length of a tilted name, in pixels. */
export const TILTED = 104
/** The share of a chart's width that the names of horizontal bars take at most. */
const NAMES_SHARE = 0.4
/** The share that wide figures leave to the names in any case. */
const LEAST_NAMES_SHARE = 0.2
/** The height of an axis title below the chart, in pixels. */
const TITLE_BELOW = 18

/** A chart with those of its series that aren't hidden. */
export interface ShownChart {
  chart: ChartProps
  shown: readonly ChartSeries[]
  look: ChartLook
}

/** The room that the texts around a chart take, in pixels. "Names" are the categories, "figures" the value labels. */
export interface AxisSpace {
  /** By how many degrees the names are turned. */
  rotate: number
  widestName: number
  /** The width that names get beside horizontal bars. */
  namesWidth: number
  /** The height of the names below a chart. */
  namesHeight: number
  /** The room that a figure needs beyond the end of its bar. */
  figureRoom: number
  /** The distance of the plot from the chart's upper edge. */
  top: number
  /** The distance of the names from the chart's lower edge. */
  bottom: number
}

export function axisSpace({ chart, shown, look }: ShownChart): AxisSpace {
  const names = writtenNames(chart)
  const nameLines = names.flatMap((name) => name.split('\n'))
  const widestName = Math.max(0, ...nameLines.map((line) => textWidth(line, look)))
  const rotate = rotationOf(chart, names.length, widestName, look)
  const figureRoom = figureRoomOf({ chart, shown, look })
  return {
    rotate,
    widestName,
    namesWidth: namesWidthBeside(figureRoom, widestName, look),
    namesHeight: namesHeightOf(names, widestName, rotate),
    figureRoom,
    top: topOf(chart),
    bottom: bottomOf(chart),
  }
}

function writtenNames(chart: ChartProps): readonly string[] {
  const { categories = [], formatX } = chart
  if (xKind(chart) !== 'category') return []
  return formatX ? categories.map((name) => formatX(name)) : categories
}

function rotationOf(chart: ChartProps, names: number, widestName: number, look: ChartLook): number {
  // All names get the same room, so that the widest one decides whether they fit side by side.
  const isCrowded = (widestName + 12) * names + 60 > look.width
  return chart.rotate ?? (isCrowded ? chart.rotateCrowded : 0) ?? 0
}

function figureRoomOf({ chart, shown, look }: ShownChart): number {
  const figures = chart.valueLabels ? shown.flatMap((series) => writtenFigures(chart, series)) : []
  if (!chart.horizontal) return LINE_HEIGHT * Math.max(1, ...figures.map(lineCount)) + 6
  return figures.length ? Math.max(...figures.map((figure) => textWidth(figure, look))) + 8 : 0
}

function writtenFigures(chart: ChartProps, series: ChartSeries): string[] {
  const write = chart.formatLabel ?? formatOf(chart, series)
  return series.data.map((point, index) => write(spotOf(point, index).y ?? 0, index))
}

/** Figures come before names: a name that is cut off can still be told from the others, a figure can't. */
function namesWidthBeside(figureWidth: number, widestName: number, { width }: ChartLook): number {
  const left = width - AROUND_BARS - 1.3 * figureWidth
  return Math.min(widestName, width * NAMES_SHARE, Math.max(width * LEAST_NAMES_SHARE, left))
}

function namesHeightOf(names: readonly string[], widestName: number, rotate: number): number {
  const mostLines = Math.max(1, ...names.map(lineCount))
  const tilt = (Math.abs(rotate) * Math.PI) / 180
  return Math.min(TILTED, widestName) * Math.sin(tilt) + mostLines * LINE_HEIGHT * Math.cos(tilt)
}

function topOf(chart: ChartProps): number {
  const hasTitle = !chart.horizontal && chart.axes?.some(({ title }) => title)
  return (hasTitle ? 24 : 8) + (hasTopLabel(chart) ? TOP_LABEL : 0)
}

function bottomOf({ axes, horizontal, xTitle }: ChartProps): number {
  const titleBelow = horizontal ? axes?.[0]?.title : xTitle
  return 4 + (titleBelow ? TITLE_BELOW : 0)
}
