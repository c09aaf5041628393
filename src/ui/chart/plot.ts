import type { CustomSeriesRenderItemAPI } from 'echarts'
import type { ChartProps } from './chart'
import type { ChartLook } from './chartLook'
import { LINE_HEIGHT, lineCount, textWidth } from './chartTexts'
import type { Box } from './labelPlaces'

/** A chart while it is drawn. */
export interface Plot {
  chart: ChartProps
  look: ChartLook
  /** The area between the axes. */
  area: Box
  api: CustomSeriesRenderItemAPI
}

/** A text that wants to stand at one of its places, the best one first. */
export interface PlotLabel {
  text: string
  places: Box[]
  color: string
  background?: string
  /** Whether the label is written even where it covers bars and lines. */
  stays?: boolean
}

/** Whether a point is between the axes, or at most a pixel beyond them. */
export function isInside({ area }: Plot, { x, y }: { x: number; y: number }): boolean {
  const isAcross = x >= area.x - 1 && x <= area.x + area.width + 1
  const isDown = y >= area.y - 1 && y <= area.y + area.height + 1
  return isAcross && isDown
}

/** Measures a label. The padding is that of its background, in pixels. */
export function labelSize(text: string, look: ChartLook, padding = 0) {
  return { width: textWidth(text, look) + 2 * padding + 4, height: LINE_HEIGHT * lineCount(text) + padding }
}
