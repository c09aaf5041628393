import { format as texts } from 'echarts/core'
import type { ChartProps } from './chart'
import type { ChartLook } from './chartLook'

/** The font size of labels and axes, in pixels. */
export const LABEL_SIZE = 11
/** The height of a line of text, in pixels. */
export const LINE_HEIGHT = LABEL_SIZE + 3
/** The height of the strip above the chart for the labels of vertical lines, in pixels. */
export const TOP_LABEL = LABEL_SIZE + 5

export const labelFont = ({ font }: ChartLook) => `${LABEL_SIZE}px ${font}`

/** Measures the longest line of a text, in pixels. */
export const textWidth = (text: string, look: ChartLook) => texts.getTextRect(text, labelFont(look)).width

export const lineCount = (text: string) => text.split('\n').length

/** Whether the strip above the chart is needed. */
export const hasTopLabel = ({ lines = [] }: ChartProps) => lines.some(({ x, label }) => x !== undefined && label)
