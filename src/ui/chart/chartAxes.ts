import type { EChartsOption } from 'echarts'
import { format as texts } from 'echarts/core'
import { formatOf, isScatter, kindOf, spotOf, xKind, type ChartAxis, type ChartProps, type ChartSeries } from './chart'
import type { ChartLook } from './chartLook'
import { LABEL_SIZE, TOP_LABEL } from './labelLayer'
import { leastStep, rangesOnOneZero, roundedRange, type ValueRange } from './valueRanges'

/** The share of a chart's width that the names of horizontal bars take at most. */
const NAMES_SHARE = 0.4
/** The share that wide figures leave to the names in any case. */
const LEAST_NAMES_SHARE = 0.2
/** The room left and right of horizontal bars and their names, in pixels. */
const AROUND_BARS = 34
/** The greatest length of a tilted name, in pixels. */
const TILTED = 104
/** The gap between the names and the axis, in pixels. */
const NAMES_GAP = 8

export function chartAxes(chart: ChartProps, hidden: ReadonlySet<number>, look: ChartLook): EChartsOption {
  const { categories = [], formatX, horizontal = false, xLabels } = chart
  const { color } = look
  const text = { color: color('--ink-2'), fontSize: LABEL_SIZE, lineHeight: LABEL_SIZE + 3 }
  const font = `${LABEL_SIZE}px ${look.font}`
  const widthOf = (label: string) => texts.getTextRect(label, font).width
  const line = { lineStyle: { color: color('--line') } }
  const kind = xKind(chart)
  const names = kind === 'category' ? categories.map((name) => (formatX ? formatX(name) : name)) : []
  const widest = Math.max(0, ...names.flatMap((name) => name.split('\n')).map(widthOf))
  const axes: readonly ChartAxis[] = chart.axes?.length ? chart.axes : [{}]
  const writeTick = (axis?: ChartAxis) => formatOf({ ...chart, axes: axis && [axis] })
  const shown = chart.series.filter((_, index) => !hidden.has(index))
  const figures = chart.valueLabels ? shown.flatMap(writtenFigures) : []
  const figureWidth = horizontal && figures.length ? Math.max(...figures.map(widthOf)) + 8 : 0
  // Figures come before names: a name that is cut off can still be told from the others, a figure can't.
  const namesWidth = Math.min(
    widest,
    look.width * NAMES_SHARE,
    Math.max(look.width * LEAST_NAMES_SHARE, look.width - AROUND_BARS - 1.3 * figureWidth),
  )
  /** Whether the names don't fit side by side. All get the same room, so that the widest one decides. */
  const isCrowded = (widest + 12) * names.length + 60 > look.width
  const rotate = chart.rotate ?? (isCrowded ? chart.rotateCrowded : 0) ?? 0
  const isTiny = !horizontal && !rotate && look.width < 200
  const mostLines = Math.max(1, ...names.map((name) => name.split('\n').length))
  const tilt = (Math.abs(rotate) * Math.PI) / 180
  const namesHeight = Math.min(TILTED, widest) * Math.sin(tilt) + mostLines * text.lineHeight * Math.cos(tilt)

  const along = {
    id: 'along',
    type: kind,
    name: chart.xTitle,
    nameLocation: 'middle' as const,
    nameGap: rotate ? 44 : 26,
    nameTextStyle: text,
    axisLine: line,
    axisTick: { show: false },
    splitLine: { show: kind === 'value', ...line },
    axisLabel: {
      ...text,
      rotate,
      ...(formatX && { formatter: (value: number | string) => formatX(value) }),
      ...(horizontal ? { interval: 0, width: namesWidth + 1, overflow: 'truncate' as const } : { hideOverlap: true }),
      ...(rotate && { width: Math.min(TILTED, widest + 1), overflow: 'truncate' as const }),
      // Half of the outer labels would stand over the edge of a tiny chart. The keys are always set, since the chart
      // may grow.
      alignMinLabel: isTiny ? ('left' as const) : undefined,
      alignMaxLabel: isTiny ? ('right' as const) : undefined,
      ...(xLabels && { interval: Math.ceil(categories.length / xLabels) - 1 }),
    },
    ...(kind === 'category' ? { data: [...categories], inverse: horizontal } : { scale: true }),
  }

  const hasTitle = !horizontal && axes.some(({ title }) => title)
  const hasTopLabel = chart.lines?.some(({ x, label }) => x !== undefined && label)
  const isFromZero = (series: ChartSeries) => ['bar', 'area'].includes(kindOf(chart, series))
  const mostParts = Math.max(2, Math.min(5, Math.floor((look.height - 50) / 32)))
  const top = (hasTitle ? 24 : 8) + (hasTopLabel ? TOP_LABEL : 0)
  const bottom = 4 + (along.name && !horizontal ? 18 : 0) + (horizontal && axes[0]?.title ? 18 : 0)
  const ranges = valueRanges()
  const values = axes.map((axis, index) => ({
    id: `values${index}`,
    type: 'value' as const,
    name: axis.title,
    // The title of an axis that runs across stands below it, since there is no room beside it.
    ...(horizontal
      ? { nameLocation: 'middle' as const, nameGap: 26, nameTextStyle: text }
      : {
          nameGap: hasTopLabel ? 8 + TOP_LABEL : 8,
          nameTextStyle: { ...text, align: index ? ('right' as const) : ('left' as const) },
        }),
    scale: !chart.series.some(isFromZero),
    ...(isScatter(chart) && { boundaryGap: ['5%', '5%'] as [string, string] }),
    splitNumber: axis.parts ?? mostParts,
    minInterval: leastStepOf(axis, index),
    axisLabel: {
      ...text,
      hideOverlap: true,
      formatter: writeTick(axis),
      customValues: ranges[index]?.ticks,
    },
    axisTick: { show: false, customValues: ranges[index]?.ticks },
    splitLine: { show: index === 0, ...line },
    ...ranges[index]?.range,
    ...(axis.min !== undefined && { min: axis.min }),
    ...(axis.max !== undefined && { max: axis.max }),
    ...(axis.parts && axis.max !== undefined && { interval: (axis.max - (axis.min ?? 0)) / axis.parts }),
  }))

  return {
    grid: {
      left: 4,
      // Where the axis ends at a fixed value, the figure of the longest bar stands outside.
      right: horizontal && chart.valueLabels && axes[0]?.max !== undefined ? 48 : 12,
      top,
      bottom,
      outerBoundsMode: 'same',
      outerBoundsContain: 'axisLabel',
    },
    ...(horizontal ? { xAxis: values, yAxis: along } : { xAxis: along, yAxis: values }),
  }

  function leastStepOf(axis: ChartAxis, index: number): number {
    const [low, high] = extentOf(chart.series.filter((series, at) => !hidden.has(at) && (series.axis ?? 0) === index))
    // The chart library may divide the axis into a few parts more.
    return leastStepIn(axis.min ?? low, axis.max ?? high, 2 * (axis.parts ?? mostParts), index)
  }

  function leastStepIn(low: number, high: number, parts: number, index = 0): number {
    return Math.max(axes[index]?.whole ? 1 : 0, leastStep(low, high, parts, writeTick(axes[index])))
  }

  function valueRanges(): { range?: Partial<ValueRange>; ticks?: number[] }[] {
    const isStacked = shown.some(({ stack }) => stack)
    const hasFixedEnd = axes.some(({ min, max }) => (min ?? max) !== undefined)
    if (isScatter(chart) || isStacked || hasFixedEnd) return []
    if (axes.length > 1) {
      const extents = axes.map((_, axis) => extentOf(shown.filter((series) => (series.axis ?? 0) === axis)))
      return shown.some(isFromZero)
        ? rangesOnOneZero(extents, Math.max(3, mostParts), leastStepIn).map((range) => ({ range }))
        : []
    }
    return chart.valueLabels ? [withRoom()] : []
  }

  function writtenFigures(series: ChartSeries): string[] {
    const write = chart.formatLabel ?? formatOf(chart, series)
    return series.data.map((point, index) => write(spotOf(point, index).y ?? 0, index))
  }

  /** Finds the least and the greatest value. Series that stand on each other count as far as they reach together. */
  function extentOf(shown: readonly ChartSeries[]): [low: number, high: number] {
    const reached = new Map<string, number>()
    const amounts = shown.flatMap(({ data, stack }) =>
      data.map((point, index) => {
        const { x, y } = spotOf(point, index)
        if (y === null || !stack) return y ?? NaN
        const column = `${stack}:${x}:${y < 0}`
        reached.set(column, (reached.get(column) ?? 0) + y)
        return reached.get(column) ?? y
      }),
    )
    const known = amounts.filter((amount) => !Number.isNaN(amount))
    if (!known.length || shown.some(isFromZero)) known.push(0)
    return [Math.min(...known), Math.max(...known)]
  }

  /** Extends the value axis so far that the figure of the longest bar has room beside it. */
  function withRoom() {
    const [low, high] = extentOf(shown)
    // Half of the outer amounts on the axis stands beyond its ends.
    const halfOf = (amount: number) => widthOf(writeTick(axes[0])(amount)) / 2
    const length = horizontal
      ? look.width - Math.max(namesWidth, halfOf(low) - NAMES_GAP) - Math.max(halfOf(0), halfOf(high)) - AROUND_BARS
      : look.height - top - bottom - namesHeight - NAMES_GAP
    const room = horizontal
      ? figureWidth
      : (LABEL_SIZE + 3) * Math.max(1, ...figures.map((figure) => figure.split('\n').length)) + 6
    const isBased = shown.some(isFromZero)
    const above = isBased && high === 0 && low < 0 ? 0 : room
    // Where there is no room for figures at both ends, those of losses stand on the other side of zero.
    const isNarrow = horizontal && above > 0 && length < 2.5 * room
    const below = (isBased && low === 0) || isNarrow ? 0 : room
    const pixel = (high - low || Math.abs(high) || 1) / Math.max(length - below - above, length / 8)
    const min = low - below * pixel
    const max = high + above * pixel
    if (!horizontal) {
      const least = leastStepIn(min, max, mostParts)
      const range = roundedRange(min, max, mostParts, least)
      // An axis that ends at round numbers is longer, which leaves less room for the figures than was reckoned with.
      const coarser = (range.max - range.min) / length
      return { range: roundedRange(low - below * coarser, high + above * coarser, mostParts, least) }
    }
    // Horizontal bars need every pixel: the axis ends where the room is needed, also between two round numbers.
    const { min: first, interval } = roundedRange(min, max, Math.min(6, Math.floor(length / 80)))
    const ticks = Array.from({ length: 9 }, (_, at) => first + at * interval)
    return { range: { min, max }, ticks: ticks.filter((tick) => tick >= min && tick <= max) }
  }
}
