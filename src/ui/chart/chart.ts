import type { Tone } from '@/shared/formats/tones'

/** A tone or a theme variable (`--ink-2`) follows light and dark; any other text is a CSS colour. */
export type ChartColor = Tone | (string & {})

/** A point of a scatter: its mark grows with `size`, and `name` heads its tooltip. */
export interface ChartSpot {
  x: number | string
  y: number | null
  size?: number
  name?: string
}

export type ChartPoint = number | null | readonly [x: number | string, y: number | null] | ChartSpot

export interface ChartSeries {
  name: string
  /** One value for each category, or pairs or spots where the x axis is one of times or values. */
  data: readonly ChartPoint[]
  /** Left out, it is the chart's; bars and lines may stand in one chart. */
  kind?: 'line' | 'area' | 'bar' | 'scatter'
  /** One colour, or one for each value, as for profit and loss. */
  color?: ChartColor | ((value: number, index: number) => ChartColor)
  smooth?: boolean
  /** A line that holds its value until the next point. */
  step?: boolean
  dashed?: boolean
  /** Marks every point of a line. A point that stands alone is marked anyway. */
  points?: boolean
  /** Line width in pixels. */
  width?: number
  /** How dense the area below it is, from 0 to 1. */
  fill?: number
  /** Series of the same stack stand on each other; they carry no value labels. */
  stack?: string
  /** 1: measured on the second value axis, at the right. */
  axis?: 0 | 1
  format?: (value: number) => string
}

export interface ChartAxis {
  title?: string
  format?: (value: number) => string
  min?: number
  max?: number
  /** Into how many parts the axis is divided, about. */
  parts?: number
  /** Counts have no labels between whole numbers. */
  whole?: boolean
}

/** A line across the chart at a value, or down it at a category, time or x value. */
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
  /** `pie` and `donut` draw the first series, one piece for each category. */
  kind?: 'line' | 'area' | 'bar' | 'scatter' | 'pie' | 'donut'
  series: readonly ChartSeries[]
  categories?: readonly string[]
  /** `time` takes milliseconds. A scatter has values unless told otherwise. */
  x?: 'category' | 'time' | 'value'
  xTitle?: string
  /** Labels of the x axis and the head of the tooltip. */
  formatX?: (value: number | string) => string
  /** The tooltip's head, where it tells more than the axis. */
  formatHead?: (value: number | string) => string
  /** At most so many labels along the x axis; without it, as many as fit. */
  xLabels?: number
  /** Degrees by which the category labels are turned. */
  rotate?: number
  /** Turns them only where they would not fit side by side. */
  rotateCrowded?: number
  /** Values on the axis, in tooltips and in labels, where a series or an axis has no format of its own. */
  format?: (value: number) => string
  /** The value axes; a second one stands at the right. */
  axes?: readonly ChartAxis[]
  /** Bars run from left to right, and the chart grows until each has room for its name. */
  horizontal?: boolean
  /** How much of its place a bar, or a group of bars, takes, in percent. */
  barWidth?: number
  lines?: readonly ChartLine[]
  marks?: readonly ChartMark[]
  /** Buttons, two fingers or a drag with the mouse show a part of the x axis; of a scatter, of both. */
  zoom?: boolean
  /** Names what is shown, as a period or a user. Another one begins with all of it; the same one stays as zoomed. */
  view?: string
  /** Writes values beside bars and points, names beside spots, as many as have room; `share`: percents on pieces. */
  valueLabels?: boolean | 'share'
  /** These values, where they are written otherwise than in tooltips. A line break begins a second line. */
  formatLabel?: (value: number, index: number) => string
  /** The heads of the tooltips, one for each category, where they tell more than the axis. */
  heads?: readonly string[]
  /** Takes the place of the values in a point's tooltip. */
  details?: (index: number, series: number) => readonly ChartDetail[]
  /** Written in a donut while no piece is pointed at. */
  middle?: { label: string; value: string }
  /** Areas fade out downwards. */
  gradient?: boolean
  /** Its names show and hide their series. Left open, it shows when there is more than one. */
  legend?: boolean | 'top'
  /** Offers the picture under this file name. */
  download?: string
  /** Other colours for tones, where a chart has its own. */
  tones?: Partial<Record<Tone, string>>
  /** The colours of pieces and of series without their own. */
  palette?: readonly ChartColor[]
  /** A click on a point, or on a bar's row or column. */
  onPick?: (point: ChartPick) => void
}

const PALETTE: ChartColor[] = ['accent', 'profit', 'warn', 'info', 'loss', '#8b5cf6', '#14b8a6', '#ec4899', '#64748b']

export const isRound = ({ kind }: ChartProps) => kind === 'pie' || kind === 'donut'

export const kindOf = (chart: ChartProps, series: ChartSeries) =>
  series.kind ?? (chart.kind === 'pie' || chart.kind === 'donut' ? 'bar' : (chart.kind ?? 'line'))

export const isScatter = (chart: ChartProps) => chart.series.every((series) => kindOf(chart, series) === 'scatter')

export const xKind = (chart: ChartProps) => chart.x ?? (isScatter(chart) ? 'value' : 'category')

/** Where a point stands; the x of a plain value is its place in the list. */
export function spotOf(point: ChartPoint | undefined, index: number): ChartSpot {
  if (point === null || point === undefined || typeof point === 'number') return { x: index, y: point ?? null }
  return 'x' in point ? point : { x: point[0], y: point[1] }
}

function colorAt({ palette = PALETTE }: ChartProps, index: number): ChartColor {
  return palette[index % palette.length] ?? 'accent'
}

const toned = ({ tones }: ChartProps, color: ChartColor): ChartColor =>
  Object.entries(tones ?? {}).find(([tone]) => tone === color)?.[1] ?? color

/** The colour of a series' point, or of a donut's piece. */
export function pointColor(chart: ChartProps, series: number, index: number): ChartColor {
  const one = chart.series[series]
  const color = typeof one?.color === 'function' ? one.color(spotOf(one.data[index], index).y ?? 0, index) : one?.color
  return toned(chart, color ?? colorAt(chart, isRound(chart) ? index : series))
}

const plain = (value: number) => value.toLocaleString('en-IN', { maximumFractionDigits: 2 })

export function formatOf(chart: ChartProps, series?: ChartSeries): (value: number) => string {
  return series?.format ?? chart.axes?.[series?.axis ?? 0]?.format ?? chart.format ?? plain
}

/** What the legend names. A series whose colour follows its values shows that of a gain and of a loss. */
export function namedParts(chart: ChartProps): { name: string; colors: [ChartColor, ChartColor] }[] {
  const names = isRound(chart) ? (chart.categories ?? []) : chart.series.map(({ name }) => name)
  return names.map((name, index) => {
    const color = isRound(chart) ? undefined : chart.series[index]?.color
    if (typeof color === 'function') return { name, colors: [toned(chart, color(1, 0)), toned(chart, color(-1, 0))] }
    const one = isRound(chart) ? pointColor(chart, 0, index) : pointColor(chart, index, 0)
    return { name, colors: [one, one] }
  })
}
