import type { CustomSeriesOption, CustomSeriesRenderItemAPI } from 'echarts'
import { format as texts } from 'echarts/core'
import { formatOf, kindOf, spotOf, type ChartProps, type ChartSeries } from './chart'
import type { ChartLook } from './chartLook'
import { beside, placeLabels, type Box, type Side } from './labelPlaces'
import { barPlaces, linePath, pointPlaces, type DrawnPoint } from './pointPlaces'

export const LABEL_SIZE = 11
/** The height of the strip above the chart for the labels of vertical lines, in pixels. */
export const TOP_LABEL = LABEL_SIZE + 5

/** More values than this never find room, and trying them all would make long series slow. */
const MOST_VALUES = 150
/** How far the label of a mark may stand from it where lines are in the way, in pixels. */
const AWAY = [0, 12, 24, 40, 60, 80]

interface Label {
  text: string
  places: Box[]
  color: string
  background?: string
  stays?: boolean
}

/** The values of the marks that lie within the drawn times. */
function markedValues({ series, marks = [] }: ChartProps): number[] {
  if (!marks.length) return []
  const places = series.flatMap(({ data }) => data.map((point, index) => Number(spotOf(point, index).x)))
  const first = Math.min(...places)
  const last = Math.max(...places)
  return marks.flatMap(({ x, y }) => (Number(x) < first || Number(x) > last ? [] : [y]))
}

/**
 * Draws all texts in the chart's area together: only so can one give way to another. The first item of this series
 * draws them, since the chart library asks for it again whenever the axes change. The other items only make the axis
 * reach as far as the marks.
 */
export function labelLayer(chart: ChartProps, hidden: ReadonlySet<number>, look: ChartLook): CustomSeriesOption {
  const font = `${LABEL_SIZE}px ${look.font}`
  return {
    type: 'custom',
    id: 'labels',
    silent: true,
    z: 5,
    tooltip: { show: false },
    data: [NaN, ...markedValues(chart)].map((value) => [NaN, value]),
    renderItem(params, api) {
      if (params.dataIndex) return
      const plot = params.coordSys as unknown as Box
      const above = chart.lines?.some(({ x, label }) => x !== undefined && label) ? TOP_LABEL + 2 : 6
      const room = {
        x: plot.x,
        y: plot.y - above,
        width: (chart.axes?.[1] ? plot.x + plot.width : api.getWidth()) - plot.x,
        height: plot.height + above,
      }
      const shown = chart.series.filter((series, index) => !hidden.has(index) && !series.axis)
      const bars = barPlaces(chart, shown, api)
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

      function barLabels(series: ChartSeries, ends: DrawnPoint[]): Label[] {
        if (series.stack) return []
        function sideOf(value: number): Side {
          if (chart.horizontal) return value < 0 ? 'left' : 'right'
          return value < 0 ? 'below' : 'above'
        }
        return ends
          .filter(within)
          .sort((one, other) => Math.abs(other.value) - Math.abs(one.value))
          .slice(0, MOST_VALUES)
          .map((end) => valueLabel(series, end, [sideOf(end.value)]))
      }

      function pointLabels(series: ChartSeries): Label[] {
        if (series.stack) return []
        const points = pointPlaces(chart, series, api)
        const values = points.map(({ value }) => value)
        const extremes = new Set([Math.max(...values), Math.min(...values)])
        function rankOf(value: number, index: number): number {
          if (index === series.data.length - 1) return 2
          return extremes.has(value) ? 1 : 0
        }
        return points
          .map((point, at) => {
            const rank = rankOf(point.value, point.index)
            const before = values[at - 1] ?? point.value
            const after = values[at + 1] ?? point.value
            const isLow = point.value < (before + after) / 2
            return { point, rank, sides: isLow ? (['below', 'above'] as const) : (['above', 'below'] as const) }
          })
          .filter(({ point }) => within(point))
          .sort((one, other) => other.rank - one.rank)
          .slice(0, MOST_VALUES)
          .map(({ point, sides }) => valueLabel(series, point, sides))
      }

      function valueLabel(
        series: ChartSeries,
        { x, y, value, index, radius, from }: DrawnPoint,
        sides: readonly Side[],
      ): Label {
        const name = spotOf(series.data[index], index).name
        const text = name ?? (chart.formatLabel ?? formatOf(chart, series))(value, index)
        const size = sizeOf(text)
        const places = sides.map((side) => beside(x, side === 'above' ? y - radius : y + radius, side, size))
        // On a narrow screen there may only be room on the other side of zero.
        if (from !== undefined) places.push(beside(from, y, value < 0 ? 'right' : 'left', size))
        return { text, places, color: look.color('--ink-2') }
      }
    },
  }

  function sizeOf(text: string, padding = 0) {
    const { width } = texts.getTextRect(text, font)
    return { width: width + 2 * padding + 4, height: (LABEL_SIZE + 3) * text.split('\n').length + padding }
  }

  function lineShapes(plot: Box, api: CustomSeriesRenderItemAPI) {
    const right = plot.x + plot.width
    const bottom = plot.y + plot.height
    return (chart.lines ?? []).flatMap(({ x, y, color = '--ink-3', dashed = true }) => {
      const [left = 0, top = 0] = api.coord([x ?? NaN, y ?? NaN])
      const isDown = y === undefined
      const isOutside = isDown ? left < plot.x || left > right : top < plot.y || top > bottom
      if (isOutside) return []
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

  /** A vertical line has its label at its top, and a horizontal one at an end. */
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
      return [{ text: label, places, color: look.textColor(color), stays: y !== undefined }]
    })
  }

  function markLabels(api: CustomSeriesRenderItemAPI): Label[] {
    return (chart.marks ?? []).flatMap(({ x, y, label, color = 'accent', below, size = 8 }) => {
      if (!label) return []
      const [left = 0, top = 0] = api.coord([x, y])
      const sides: Side[] = below ? ['below', 'above'] : ['above', 'below']
      const places = AWAY.flatMap((away) =>
        sides.map((side) =>
          beside(left, top + (side === 'above' ? -1 : 1) * (size / 2 + away), side, sizeOf(label, 5)),
        ),
      )
      return [{ text: label, places, color: look.color('--surface'), background: look.textColor(color) }]
    })
  }
}
