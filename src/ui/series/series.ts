/** Whole seconds since 1970, or a calendar day: as year-month-day or as a record whose months count from 1. */
export type ChartTime = number | string | { year: number; month: number; day: number }

export interface TooltipRow {
  label: string
  value: string
  /** A class for the value, as "text-positive". */
  color?: string
}

export interface ChartPoint {
  time: ChartTime
  value: number
  /** The colour of a bar. An area has one colour for all points. */
  color?: string
  tooltipRows?: readonly TooltipRow[]
}

export interface ChartMarker {
  time: ChartTime
  position: 'aboveBar' | 'belowBar' | 'inBar' | 'atPriceTop' | 'atPriceBottom' | 'atPriceMiddle'
  shape: 'circle' | 'square' | 'arrowUp' | 'arrowDown'
  color: string
  size?: number
  text?: string
  /** A marker with an id shows its rows while the pointer is on it, and one without when the pointer comes near. */
  id?: string
  /** The price at which the marker stands, where its position is one "at price". */
  value?: number
  tooltipRows?: readonly TooltipRow[]
}

export interface ChartSeries {
  /** Anything but "Histogram" is drawn as an area. */
  type: string
  data: readonly ChartPoint[]
  /** Takes the place of the series' usual style, option by option. */
  options?: Readonly<Record<string, unknown>>
  markers?: readonly ChartMarker[]
}

export interface SeriesProps {
  /** The chart's name for screen readers. */
  label: string
  series: readonly ChartSeries[]
  height?: number
  dark?: boolean
  /** Whether the time scale shows times of day. */
  timeVisible?: boolean
  secondsVisible?: boolean
  priceFormatter?: (value: number) => string
  /**
   * Names what is shown, as a range or a period. After a change, all of it is in view; otherwise the chart stays as
   * scrolled.
   */
  view?: string | number
}
