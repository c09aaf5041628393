import type { CustomSeriesOption, CustomSeriesRenderItemAPI } from 'echarts'
import { format as texts } from 'echarts/core'
import { formatOf, kindOf, spotOf, type ChartProps, type ChartSeries } from './chart'
import type { ChartLook } from './chartLook'
import { beside, placeLabels, type Box, type Side } from './labelPlaces'

export const LABEL_SIZE = 11
/** The strip above the chart for the labels of lines that run down. */
export const TOP_LABEL = LABEL_SIZE + 5

interface Label {
  text: string
  places: Box[]
  color: string
  background?: string
}

interface Drawn {
  x: number
  y: number
  value: number
  index: number
  radius: number
}

/** How the bars share their places; drawing and labels must agree on it. */
export const barSpacing = ({ barWidth }: ChartProps) => ({
  barMaxWidth: barWidth ? 64 : 32,
  barGap: '10%',
  barCategoryGap: `${100 - (barWidth ?? 70)}%`,
})

/** The area of a spot grows with its size; many spots are smaller. */
export function spotRadius(series: ChartSeries): (index: number) => number {
  const sizes = series.data.map((point, index) => spotOf(point, index).size ?? 0)
  const largest = Math.max(...sizes)
  const most = 13 * Math.min(1, Math.sqrt(40 / sizes.length))
  return (index) => (largest ? 3 + most * Math.sqrt((sizes[index] ?? 0) / largest) : 4.5)
}

/**
 * All texts in the chart's area, drawn together: only so can one give way to another. It is a series of a single item,
 * since the chart then asks for it again whenever its axes change.
 */
export function labelLayer(chart: ChartProps, hidden: ReadonlySet<number>, look: ChartLook): CustomSeriesOption {
  const font = `${LABEL_SIZE}px ${look.font}`
  return {
    type: 'custom',
    id: 'labels',
    silent: true,
    z: 5,
    tooltip: { show: false },
    data: [[NaN, NaN]],
    renderItem(params, api) {
      const plot = params.coordSys as unknown as Box
      const above = chart.lines?.some(({ x, label }) => x !== undefined && label) ? TOP_LABEL + 2 : 6
      const room = {
        x: plot.x,
        y: plot.y - above,
        width: (chart.axes?.[1] ? plot.x + plot.width : api.getWidth()) - plot.x,
        height: plot.height + above,
      }
      const shown = chart.series.filter((series, index) => !hidden.has(index) && !series.axis)
      const bars = barBoxes(chart, shown, api)
      const lines = shown.filter((series) => kindOf(chart, series) !== 'bar')
      const taken = [...bars.flatMap(({ boxes }) => boxes), ...lines.flatMap((series) => linePath(chart, series, api))]
      const values = chart.valueLabels
        ? [...bars.flatMap(({ series, ends }) => barLabels(series, ends)), ...lines.flatMap(pointLabels)]
        : []
      const labels = [...lineLabels(plot, api), ...markLabels(api), ...values]
      return {
        type: 'group',
        children: [
          ...lineShapes(plot, api),
          ...markShapes(api).filter(({ shape }) => within({ x: shape.cx, y: shape.cy })),
          ...placeLabels(labels, taken, room).map(({ label, box }) => ({
            type: 'text' as const,
            style: {
              text: label.text,
              x: box.x + box.width / 2,
              y: box.y + box.height / 2,
              align: 'center' as const,
              verticalAlign: 'middle' as const,
              font,
              lineHeight: LABEL_SIZE + 3,
              fill: label.color,
              ...(label.background
                ? { backgroundColor: label.background, padding: [3, 5], borderRadius: 4 }
                : { stroke: look.color('--surface'), lineWidth: 3 }),
            },
          })),
        ],
      }

      function within({ x, y }: { x: number; y: number }): boolean {
        return x >= plot.x - 1 && x <= plot.x + plot.width + 1 && y >= plot.y - 1 && y <= plot.y + plot.height + 1
      }

      function barLabels(series: ChartSeries, ends: Drawn[]): Label[] {
        if (series.stack) return []
        const [up, down]: [Side, Side] = chart.horizontal ? ['right', 'left'] : ['above', 'below']
        return ends
          .filter(within)
          .sort((one, other) => Math.abs(other.value) - Math.abs(one.value))
          .map((end) => valueLabel(series, end, [end.value < 0 ? down : up]))
      }

      function pointLabels(series: ChartSeries): Label[] {
        if (series.stack) return []
        const points = drawnPoints(series, api)
        const values = points.map(({ value }) => value)
        const extremes = new Set([Math.max(...values), Math.min(...values)])
        const rank = ({ value, index }: Drawn) => (index === series.data.length - 1 ? 2 : extremes.has(value) ? 1 : 0)
        return points
          .map((point, at) => {
            const before = values[at - 1] ?? point.value
            const after = values[at + 1] ?? point.value
            const isLow = point.value < (before + after) / 2
            return { point, sides: isLow ? (['below', 'above'] as const) : (['above', 'below'] as const) }
          })
          .filter(({ point }) => within(point))
          .sort((one, other) => rank(other.point) - rank(one.point))
          .map(({ point, sides }) => valueLabel(series, point, sides))
      }

      function valueLabel(series: ChartSeries, { x, y, value, index, radius }: Drawn, sides: readonly Side[]): Label {
        const name = spotOf(series.data[index], index).name
        const text = name ?? (chart.formatLabel ?? formatOf(chart, series))(value, index)
        return {
          text,
          places: sides.map((side) => beside(x, side === 'above' ? y - radius : y + radius, side, sizeOf(text))),
          color: look.color('--ink-2'),
        }
      }
    },
  }

  function sizeOf(text: string, padding = 0) {
    const { width } = texts.getTextRect(text, font)
    return { width: width + 2 * padding + 4, height: (LABEL_SIZE + 3) * text.split('\n').length + padding }
  }

  function lineShapes(plot: Box, api: CustomSeriesRenderItemAPI) {
    const [right, bottom] = [plot.x + plot.width, plot.y + plot.height]
    return (chart.lines ?? []).flatMap(({ x, y, color = '--ink-3', dashed = true }) => {
      const [left = 0, top = 0] = api.coord([x ?? NaN, y ?? NaN])
      const isDown = y === undefined
      if (isDown ? left < plot.x || left > right : top < plot.y || top > bottom) return []
      return {
        type: 'line' as const,
        shape: isDown ? { x1: left, x2: left, y1: plot.y, y2: bottom } : { x1: plot.x, x2: right, y1: top, y2: top },
        style: { stroke: look.color(color), lineWidth: 1, lineDash: dashed ? [4, 4] : undefined },
      }
    })
  }

  function markShapes(api: CustomSeriesRenderItemAPI) {
    return (chart.marks ?? []).map(({ x, y, color = 'accent', size = 8 }) => {
      const [cx = 0, cy = 0] = api.coord([x, y])
      return {
        type: 'circle' as const,
        shape: { cx, cy, r: size / 2 },
        style: { fill: look.color(color), stroke: look.color('--surface'), lineWidth: 1 },
      }
    })
  }

  /** A line that runs down has its label at its top, one that runs across has it at an end. */
  function lineLabels(plot: Box, api: CustomSeriesRenderItemAPI): Label[] {
    return (chart.lines ?? []).flatMap(({ x, y, label, color = '--ink-2' }) => {
      if (!label) return []
      const size = sizeOf(label)
      const [left = 0, top = 0] = api.coord([x ?? NaN, y ?? NaN])
      const ends = [plot.x + plot.width - size.width / 2, plot.x + size.width / 2]
      const along = [0.75, 0.5, 0.25].map((part) => plot.x + plot.width * part)
      const places =
        y === undefined
          ? [beside(left, plot.y + 2, 'above', size), beside(left, plot.y + 8, 'right', size)]
          : [...ends, ...along].flatMap((end) => [
              beside(end, top + 2, 'above', size),
              beside(end, top - 2, 'below', size),
            ])
      return [{ text: label, places, color: look.color(color) }]
    })
  }

  function markLabels(api: CustomSeriesRenderItemAPI): Label[] {
    return (chart.marks ?? []).flatMap(({ x, y, label, color = 'accent', below, size = 8 }) => {
      if (!label) return []
      const [left = 0, top = 0] = api.coord([x, y])
      const sides: Side[] = below ? ['below', 'above'] : ['above', 'below']
      const places = sides.map((side) =>
        beside(left, top + (side === 'above' ? -size / 2 : size / 2), side, sizeOf(label, 5)),
      )
      return [{ text: label, places, color: look.color('--surface'), background: look.color(color) }]
    })
  }

  function drawnPoints(series: ChartSeries, api: CustomSeriesRenderItemAPI): Drawn[] {
    const radiusOf = kindOf(chart, series) === 'scatter' ? spotRadius(series) : () => 0
    return series.data.flatMap((point, index) => {
      const { x: at, y: value } = spotOf(point, index)
      if (value === null) return []
      const [x = 0, y = 0] = api.coord([at, value])
      return [{ x, y, value, index, radius: radiusOf(index) }]
    })
  }

  /** The way of a line as small boxes, so that labels keep off it. */
  function linePath(one: ChartProps, series: ChartSeries, api: CustomSeriesRenderItemAPI): Box[] {
    const points = drawnPoints(series, api)
    const dot = (x: number, y: number) => ({ x: x - 1, y: y - 1, width: 2, height: 2 })
    if (kindOf(one, series) === 'scatter') {
      return points.map(({ x, y, radius }) => ({ x: x - radius, y: y - radius, width: 2 * radius, height: 2 * radius }))
    }
    return points.flatMap(({ x, y }, at) => {
      const next = points[at + 1]
      if (!next) return [dot(x, y)]
      const parts = Math.ceil(Math.hypot(next.x - x, next.y - y) / 6) || 1
      return Array.from({ length: parts }, (_, part) =>
        dot(x + ((next.x - x) * part) / parts, y + ((next.y - y) * part) / parts),
      )
    })
  }
}

/** Where each bar is drawn, and where it ends. */
function barBoxes(chart: ChartProps, shown: readonly ChartSeries[], api: CustomSeriesRenderItemAPI) {
  const bars = shown.filter((series) => kindOf(chart, series) === 'bar')
  const columns = [...new Set(bars.map((series) => series.stack ?? series))]
  const spacing = barSpacing(chart)
  const layout = columns.length ? api.barLayout({ count: columns.length, ...spacing }) : undefined
  const reached = new Map<string, number>()
  return bars.map((series) => {
    const { offsetCenter = 0, width = 0 } = layout?.[columns.indexOf(series.stack ?? series)] ?? {}
    const boxes: Box[] = []
    const ends = series.data.flatMap((point, index): Drawn[] => {
      const { x: at, y: value } = spotOf(point, index)
      if (value === null) return []
      const key = `${series.stack}:${at}:${value < 0}`
      const from = series.stack ? (reached.get(key) ?? 0) : 0
      reached.set(key, from + value)
      const [[fromX = 0, fromY = 0], [toX = 0, toY = 0]] = chart.horizontal
        ? [api.coord([from, at]), api.coord([from + value, at])]
        : [api.coord([at, from]), api.coord([at, from + value])]
      if (chart.horizontal) {
        const y = toY + offsetCenter
        boxes.push({ x: Math.min(fromX, toX), y: y - width / 2, width: Math.abs(toX - fromX), height: width })
        return [{ x: toX, y, value, index, radius: 0 }]
      }
      const x = toX + offsetCenter
      boxes.push({ x: x - width / 2, y: Math.min(fromY, toY), width, height: Math.abs(toY - fromY) })
      return [{ x, y: toY, value, index, radius: 0 }]
    })
    return { series, boxes, ends }
  })
}
