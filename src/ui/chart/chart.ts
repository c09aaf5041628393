import type { Tone } from '@/shared/formats/tones'

/** A tone or a theme variable (`--ink-2`), which follow light and dark, or any other CSS colour. */
export type ChartColor = Tone | (string & {})

/** A point of a scatter. Its mark grows with `size`, and `name` heads its tooltip. */
export interface ChartSpot {
  x: number | string
  y: number | null
  size?: number
  name?: string
}

export type ChartPoint = number | null | readonly [x: number | string, y: number | null] | ChartSpot

export interface ChartSeries {
  name: string
  /** One value for each category; pairs or spots where the x axis shows times or values. */
  data: readonly ChartPoint[]
  /** Unless a kind is given, the series has the chart's. Bars and lines may stand in one chart. */
  kind?: 'line' | 'area' | 'bar' | 'scatter'
  /** One colour, or one for each value, as for profit and loss. */
  color?: ChartColor | ((value: number, index: number) => ChartColor)
  smooth?: boolean
  /** Whether the line holds its value until the next point. */
  step?: boolean
  dashed?: boolean
  /** Whether every point of a line is marked. A point that stands alone is marked anyway. */
  points?: boolean
  /** Line width in pixels. */
  width?: number
  /** How dense the area below the line is, from 0 to 1. */
  fill?: number
  /** Series of the same stack stand on each other. They carry no value labels. */
  stack?: string
  /** 1 for a series that is measured on the second value axis, at the right. */
  axis?: 0 | 1
  format?: (value: number) => string
}

export interface ChartAxis {
  title?: string
  format?: (value: number) => string
  min?: number
  max?: number
  /** About how many parts the axis is divided into. */
  parts?: number
  /** Whether only whole numbers get a label, as for counts. */
  whole?: boolean
}

/** A line across the chart at a value (`y`), or down it at a category, time or x value (`x`). */
export interface ChartLine {
  y?: number
  x?: number | string
  label?: string
  color?: ChartColor
  dashed?: boolean
}

/** A marked point with its label above or below it. The first marks keep their labels where room is short. */
export interface ChartMark {
  x: number | string
  y: number
  label?: string
  color?: ChartColor
  below?: boolean
  size?: number
}

/** A line of a tooltip. */
export interface ChartDetail {
  label: string
  value?: string
  color?: ChartColor
}

export interface ChartPick {
  series: number
  index: number
  name: string
}

export interface ChartProps {
  /** `pie` and `donut` draw only the first series, with one piece for each category. */
  kind?: 'line' | 'area' | 'bar' | 'scatter' | 'pie' | 'donut'
  series: readonly ChartSeries[]
  categories?: readonly string[]
  /**
   * What the x axis shows. `time` takes milliseconds. Without it, a scatter shows values and other charts show
   * categories.
   */
  x?: 'category' | 'time' | 'value'
  xTitle?: string
  /** Writes the labels of the x axis and the heads of the tooltips. */
  formatX?: (value: number | string) => string
  /** Writes the heads of the tooltips, where they tell more than the axis. */
  formatHead?: (value: number | string) => string
  /** The highest number of labels along the x axis. Without it, there are as many as fit. */
  xLabels?: number
  /** By how many degrees the category labels are turned. */
  rotate?: number
  /** Like `rotate`, but only where the labels would not fit side by side. */
  rotateCrowded?: number
  /** Writes values on the axis, in tooltips and in labels, where a series or an axis has no format of its own. */
  format?: (value: number) => string
  /** The value axes; a second one stands at the right. */
  axes?: readonly ChartAxis[]
  /** Whether bars run from left to right. The chart then grows until each has room for its name. */
  horizontal?: boolean
  /** How much of its place a bar, or a group of bars, takes, in percent. */
  barWidth?: number
  lines?: readonly ChartLine[]
  marks?: readonly ChartMark[]
  /** Whether buttons, two fingers or a drag with the mouse show a part of the x axis. A scatter zooms on both axes. */
  zoom?: boolean
  /** Names what is shown, as a period or a user. After a change, all of it is in view; otherwise the zoom stays. */
  view?: string
  /**
   * Writes values beside bars and points, and names beside spots, as many as have room. `share` writes percents on
   * pieces.
   */
  valueLabels?: boolean | 'share'
  /** Writes the value labels, where they differ from the tooltips. A line break begins a second line. */
  formatLabel?: (value: number, index: number) => string
  /** The heads of the tooltips, one for each category, where they tell more than the axis. */
  heads?: readonly string[]
  /** The lines of a point's tooltip, which take the place of its values. */
  details?: (index: number, series: number) => readonly ChartDetail[]
  /** Written in the middle of a donut while the pointer is on no piece. */
  middle?: { label: string; value: string }
  /** Whether areas fade out downwards. */
  gradient?: boolean
  /**
   * Whether the names of series or pieces stand below the chart (`top`: above it), where a press hides or shows each.
   * Unless told, they do for pieces and for several series.
   */
  legend?: boolean | 'top'
  /** The file name under which the chart's picture is offered. Without it, there is no such button. */
  download?: string
  /** Other colours for tones, for a chart that has its own. */
  tones?: Partial<Record<Tone, string>>
  /** The colours of pieces and of series without their own. */
  palette?: readonly ChartColor[]
  /** Called for a click on a point, or in the row or column of a bar. */
  onPick?: (point: ChartPick) => void
}

const PALETTE: ChartColor[] = ['accent', 'profit', 'warn', 'info', 'loss', '#8b5cf6', '#14b8a6', '#ec4899', '#64748b']

export const isRound = ({ kind }: ChartProps) => kind === 'pie' || kind === 'donut'

export const kindOf = (chart: ChartProps, series: ChartSeries) =>
  series.kind ?? (chart.kind === 'pie' || chart.kind === 'donut' ? 'bar' : (chart.kind ?? 'line'))

export const isScatter = (chart: ChartProps) => chart.series.every((series) => kindOf(chart, series) === 'scatter')

export const xKind = (chart: ChartProps) => chart.x ?? (isScatter(chart) ? 'value' : 'category')

/** Finds where a point stands. The x of a plain value is its place in the list. */
export function spotOf(point: ChartPoint | undefined, index: number): ChartSpot {
  if (point === null || point === undefined || typeof point === 'number') return { x: index, y: point ?? null }
  return 'x' in point ? point : { x: point[0], y: point[1] }
}

function colorAt({ palette = PALETTE }: ChartProps, index: number): ChartColor {
  return palette[index % palette.length] ?? 'accent'
}

const toned = ({ tones }: ChartProps, color: ChartColor): ChartColor =>
  Object.entries(tones ?? {}).find(([tone]) => tone === color)?.[1] ?? color

/** Finds the colour of a series' point, or of a donut's piece. */
export function pointColor(chart: ChartProps, series: number, index: number): ChartColor {
  const one = chart.series[series]
  const color = typeof one?.color === 'function' ? one.color(spotOf(one.data[index], index).y ?? 0, index) : one?.color
  return toned(chart, color ?? colorAt(chart, isRound(chart) ? index : series))
}

const plain = (value: number) => value.toLocaleString('en-IN', { maximumFractionDigits: 2 })

export function formatOf(chart: ChartProps, series?: ChartSeries): (value: number) => string {
  return series?.format ?? chart.axes?.[series?.axis ?? 0]?.format ?? chart.format ?? plain
}

/** Lists what the legend names. A series whose colour follows its values shows the colours of a gain and of a loss. */
export function namedParts(chart: ChartProps): { name: string; colors: [ChartColor, ChartColor] }[] {
  const names = isRound(chart) ? (chart.categories ?? []) : chart.series.map(({ name }) => name)
  return names.map((name, index) => {
    const color = isRound(chart) ? undefined : chart.series[index]?.color
    if (typeof color === 'function') return { name, colors: [toned(chart, color(1, 0)), toned(chart, color(-1, 0))] }
    const one = isRound(chart) ? pointColor(chart, 0, index) : pointColor(chart, index, 0)
    return { name, colors: [one, one] }
  })
}
