import type { CustomSeriesOption } from 'echarts'
import { kindOf, spotOf, type ChartProps, type ChartSeries } from './chart'
import type { ChartLook } from './chartLook'
import { hasTopLabel, labelFont, LINE_HEIGHT, TOP_LABEL } from './chartTexts'
import { placeLabels, type Box } from './labelPlaces'
import { lineLabels, lineShapes, markLabels, markShapes } from './linesAndMarks'
import type { Plot, PlotLabel } from './plot'
import { barPlaces, linePath } from './pointPlaces'
import { barLabels, pointLabels } from './valueLabels'

/**
 * Draws all texts in the chart's area together: only so can one give way to another. The first item of this series
 * draws them, since the chart library asks for it again whenever the axes change. The other items only make the axis
 * reach as far as the marks.
 */
export function labelLayer(chart: ChartProps, hidden: ReadonlySet<number>, look: ChartLook): CustomSeriesOption {
  const shown = chart.series.filter((series, index) => !hidden.has(index) && !series.axis)
  return {
    type: 'custom',
    id: 'labels',
    silent: true,
    z: 5,
    tooltip: { show: false },
    data: [NaN, ...markedValues(chart)].map((value) => [NaN, value]),
    renderItem(params, api) {
      if (params.dataIndex) return
      const area = params.coordSys as unknown as Box
      const plot = { chart, look, area, api }
      return { type: 'group', children: [...lineShapes(plot), ...markShapes(plot), ...labelShapes(plot, shown)] }
    },
  }
}

/** The values of the marks that lie within the drawn times. */
function markedValues({ series, marks = [] }: ChartProps): number[] {
  if (!marks.length) return []
  const places = series.flatMap(({ data }) => data.map((point, index) => Number(spotOf(point, index).x)))
  const first = Math.min(...places)
  const last = Math.max(...places)
  return marks.flatMap(({ x, y }) => (Number(x) < first || Number(x) > last ? [] : [y]))
}

/** Writes the labels that find a free place: those of lines first, then those of marks, then the values. */
function labelShapes(plot: Plot, shown: readonly ChartSeries[]) {
  const { api, chart, look } = plot
  const bars = barPlaces(chart, shown, api)
  const lines = shown.filter((series) => kindOf(chart, series) !== 'bar')
  const barBoxes = bars.flatMap(({ boxes }) => boxes)
  const lineBoxes = lines.flatMap((series) => linePath(chart, series, api))
  const labels = [...lineLabels(plot), ...markLabels(plot)]
  if (chart.valueLabels) {
    labels.push(...bars.flatMap(({ series, ends }) => barLabels(plot, series, ends)))
    labels.push(...lines.flatMap((series) => pointLabels(plot, series)))
  }
  const placed = placeLabels(labels, [...barBoxes, ...lineBoxes], labelRoom(plot))
  return placed.map(({ label, box }) => labelShape(label, box, look))
}

/** Finds where labels may stand: also above the plot, and right of it unless a second axis is there. */
function labelRoom({ api, area, chart }: Plot): Box {
  const above = hasTopLabel(chart) ? TOP_LABEL + 2 : 6
  const right = chart.axes?.[1] ? area.x + area.width : api.getWidth()
  return { x: area.x, y: area.y - above, width: right - area.x, height: area.height + above }
}

function labelShape({ background, color, text }: PlotLabel, box: Box, look: ChartLook) {
  return {
    type: 'text' as const,
    style: {
      text,
      x: box.x + box.width / 2,
      y: box.y + box.height / 2,
      align: 'center' as const,
      verticalAlign: 'middle' as const,
      font: labelFont(look),
      lineHeight: LINE_HEIGHT,
      fill: color,
      ...(background
        ? { backgroundColor: background, padding: [3, 5], borderRadius: 4 }
        : { stroke: look.color('--surface'), lineWidth: 3 }),
    },
  }
}
