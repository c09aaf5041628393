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
  /** The bar's own colour. An area has one for all points. */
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
  /** A marker with one shows its rows while it is pointed at; the others when the pointer comes near. */
  id?: string
  /** The price at which it stands, where its position is one "at price". */
  value?: number
  tooltipRows?: readonly TooltipRow[]
}

export interface ChartSeries {
  /** Anything but "Histogram" is drawn as an area. */
  type: string
  data: readonly ChartPoint[]
  /** Laid over the series' usual style. */
  options?: Readonly<Record<string, unknown>>
  markers?: readonly ChartMarker[]
}

export interface SeriesProps {
  /** What the chart shows, for those who don't see it. */
  label: string
  series: readonly ChartSeries[]
  height?: number
  dark?: boolean
  /** The time of day stands on the time scale. */
  timeVisible?: boolean
  secondsVisible?: boolean
  priceFormatter?: (value: number) => string
  /** Names what is shown, as a range or a period. Another one begins with all of it; the same one stays as scrolled. */
  view?: string | number
}
