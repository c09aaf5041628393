import type { Tone } from '@/shared/tones'

/** A tone follows light and dark; any other text is a CSS colour. */
export type ChartColor = Tone | (string & {})

type Point = number | null | readonly [x: number | string, y: number | null]

export interface ChartSeries {
  name: string
  /** One value for each category, or pairs where the x axis is one of times or values. */
  data: readonly Point[]
  kind?: 'line' | 'area' | 'bar' | 'scatter'
  /** One colour, or one for each value, as for profit and loss. */
  color?: ChartColor | ((value: number, index: number) => ChartColor)
  smooth?: boolean
  dashed?: boolean
  /** Marks every point of a line, also where no values are written beside them. */
  points?: boolean
  /** Line width in pixels. */
  width?: number
  /** Series of the same stack stand on each other. */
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
}

/** A line across the chart at a value, or down it at a category, time or x value. */
export interface ChartLine {
  y?: number
  x?: number | string
  label?: string
  color?: ChartColor
  dashed?: boolean
}

/** A marked point with its label above or below it. */
export interface ChartMark {
  x: number | string
  y: number
  label?: string
  color?: ChartColor
  below?: boolean
  size?: number
}

export interface ChartProps {
  /** `pie` and `donut` draw the first series, one piece for each category. */
  kind?: 'line' | 'area' | 'bar' | 'scatter' | 'pie' | 'donut'
  series: readonly ChartSeries[]
  categories?: readonly string[]
  /** `time` takes milliseconds. */
  x?: 'category' | 'time' | 'value'
  xTitle?: string
  /** Labels of the x axis and the head of the tooltip. */
  formatX?: (value: number | string) => string
  /** The heads of the tooltips, one for each category, where they tell more than the axis. */
  heads?: readonly string[]
  /** Values on the axis, in tooltips and in labels, where a series or an axis has no format of its own. */
  format?: (value: number) => string
  /** The value axes; a second one stands at the right. */
  axes?: readonly ChartAxis[]
  /** Bars run from left to right. */
  horizontal?: boolean
  lines?: readonly ChartLine[]
  marks?: readonly ChartMark[]
  zoom?: boolean
  valueLabels?: boolean
  /** Values beside their bar or point, where they are written shorter than elsewhere. */
  formatLabel?: (value: number) => string
  /** Areas fade out downwards. */
  gradient?: boolean
  legend?: boolean | 'top'
  /** Offers the picture under this file name. */
  download?: string
  /** Degrees by which the category labels are turned. */
  rotate?: number
  /** The colours of pieces and of series without their own. */
  palette?: readonly ChartColor[]
}

export interface ChartPick {
  series: number
  index: number
  name: string
}
