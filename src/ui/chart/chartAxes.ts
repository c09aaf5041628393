import type { EChartsOption } from 'echarts'
import {
  axisRanges,
  isFromZero,
  leastStepOf,
  leastXStep,
  mostPartsOf,
  tickFormat,
  valueAxesOf,
  type AxisRange,
} from './axisRanges'
import { axisSpace, TILTED, type AxisSpace, type ShownChart } from './axisSpace'
import { isScatter, xKind, type ChartAxis, type ChartProps } from './chart'
import type { ChartLook } from './chartLook'
import { hasTopLabel, LABEL_SIZE, LINE_HEIGHT, TOP_LABEL } from './chartTexts'

/** Describes the axes and the room around them. Horizontal bars have their names on the y axis. */
export function chartAxes(chart: ChartProps, hidden: ReadonlySet<number>, look: ChartLook): EChartsOption {
  const shown = chart.series.filter((_, index) => !hidden.has(index))
  const drawn = { chart, shown, look }
  const space = axisSpace(drawn)
  const ranges = axisRanges(drawn, space)
  const names = nameAxis(chart, space, look)
  const values = valueAxesOf(chart).map((axis, index) => valueAxis(drawn, axis, index, ranges[index]))
  return {
    grid: gridOf(chart, space),
    ...(chart.horizontal ? { xAxis: values, yAxis: names } : { xAxis: names, yAxis: values }),
  }
}

function gridOf(chart: ChartProps, { bottom, top }: AxisSpace) {
  // Where the axis ends at a fixed value, the figure of the longest bar stands outside.
  const hasFigureOutside = chart.horizontal && chart.valueLabels && chart.axes?.[0]?.max !== undefined
  return {
    left: 4,
    right: hasFigureOutside ? 48 : 12,
    top,
    bottom,
    outerBoundsMode: 'same' as const,
    outerBoundsContain: 'axisLabel' as const,
  }
}

const textStyle = ({ color }: ChartLook) => ({
  color: color('--ink-2'),
  fontSize: LABEL_SIZE,
  lineHeight: LINE_HEIGHT,
})

const lineStyle = ({ color }: ChartLook) => ({ color: color('--line') })

/** Describes the axis of the categories, times or x values. */
function nameAxis(chart: ChartProps, space: AxisSpace, look: ChartLook) {
  const { categories = [], horizontal = false } = chart
  const kind = xKind(chart)
  return {
    id: 'along',
    type: kind,
    name: chart.xTitle,
    nameLocation: 'middle' as const,
    nameGap: space.rotate ? 44 : 26,
    nameTextStyle: textStyle(look),
    axisLine: { lineStyle: lineStyle(look) },
    axisTick: { show: false },
    splitLine: { show: kind === 'value', lineStyle: lineStyle(look) },
    axisLabel: nameLabels(chart, space, look),
    ...(kind === 'category' ? { data: [...categories], inverse: horizontal } : { scale: true }),
    ...(kind === 'value' && { minInterval: leastXStep(chart) }),
  }
}

function nameLabels(chart: ChartProps, { namesWidth, rotate, widestName }: AxisSpace, look: ChartLook) {
  const { categories = [], formatX, horizontal } = chart
  const isTiny = !horizontal && !rotate && look.width < 200
  const fitsAll = (widestName + 12) * categories.length < look.width
  return {
    ...textStyle(look),
    rotate,
    ...(formatX && { formatter: (value: number | string) => formatX(value) }),
    ...(horizontal ? { width: namesWidth + 1, overflow: 'truncate' as const } : { hideOverlap: true }),
    ...(rotate && { width: Math.min(TILTED, widestName + 1), overflow: 'truncate' as const }),
    // Half of the outer labels would stand over the edge of a tiny chart. The keys are always set, since the chart
    // may grow.
    alignMinLabel: isTiny ? ('left' as const) : undefined,
    alignMaxLabel: isTiny ? ('right' as const) : undefined,
    interval: isTiny && !fitsAll ? isOuterOf(categories) : nameInterval(chart),
  }
}

/** Lets a tiny chart write the first and the last name alone: one between them would be cut off at the edge. */
const isOuterOf = (names: readonly string[]) => (place: number) => place === 0 || place === names.length - 1

/** How many names are left out between two that are written. */
function nameInterval({ categories = [], horizontal, xLabels }: ChartProps): number | 'auto' {
  if (xLabels) return Math.ceil(categories.length / xLabels) - 1
  return horizontal ? 0 : 'auto'
}

function valueAxis(drawn: ShownChart, axis: ChartAxis, index: number, { range, ticks }: AxisRange = {}) {
  const { chart, look } = drawn
  const parts = axis.parts ?? mostPartsOf(look)
  return {
    id: `values${index}`,
    type: 'value' as const,
    name: axis.title,
    ...titlePlace(chart, index, look),
    scale: !chart.series.some((series) => isFromZero(chart, series)),
    ...(isScatter(chart) && { boundaryGap: ['5%', '5%'] as [string, string] }),
    splitNumber: parts,
    minInterval: leastStepOf(drawn, axis, index, parts),
    axisLabel: {
      ...textStyle(look),
      hideOverlap: true,
      formatter: tickFormat(chart, axis),
      customValues: ticks,
    },
    axisTick: { show: false, customValues: ticks },
    splitLine: { show: index === 0, lineStyle: lineStyle(look) },
    ...range,
    ...fixedEnds(axis),
  }
}

function titlePlace(chart: ChartProps, index: number, look: ChartLook) {
  const text = textStyle(look)
  // The title of an axis that runs across stands below it, since there is no room beside it.
  if (chart.horizontal) return { nameLocation: 'middle' as const, nameGap: 26, nameTextStyle: text }
  return {
    nameGap: hasTopLabel(chart) ? 8 + TOP_LABEL : 8,
    nameTextStyle: { ...text, align: index ? ('right' as const) : ('left' as const) },
  }
}

function fixedEnds({ max, min, parts }: ChartAxis) {
  return {
    ...(min !== undefined && { min }),
    ...(max !== undefined && { max }),
    ...(parts && max !== undefined && { interval: (max - (min ?? 0)) / parts }),
  }
}
