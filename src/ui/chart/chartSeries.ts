import type { SeriesOption } from 'echarts'
import { formatOf, kindOf, pointColor, spotOf, type ChartProps, type ChartSeries, type ChartPoint } from './chart'
import type { ChartLook } from './chartLook'
import { LABEL_SIZE } from './chartTexts'
import { barSpacing, spotRadius } from './pointPlaces'

export function pieces(chart: ChartProps, hidden: ReadonlySet<number>, { color }: ChartLook): SeriesOption {
  const [series] = chart.series
  const format = formatOf(chart, series)
  return {
    type: 'pie',
    id: '0',
    radius: chart.kind === 'donut' ? ['56%', '94%'] : '94%',
    itemStyle: { borderColor: color('--surface'), borderWidth: 2 },
    emphasis: { scaleSize: 3 },
    stillShowZeroSum: false,
    // A thin piece has no room for its label.
    minShowLabelAngle: 20,
    label: {
      show: Boolean(chart.valueLabels),
      position: 'inside',
      fontSize: LABEL_SIZE,
      formatter: ({ dataIndex, percent = 0 }) =>
        chart.valueLabels === 'share'
          ? `${percent.toFixed(1)}%`
          : format(spotOf(series?.data[dataIndex], dataIndex).y ?? 0),
    },
    data: (series?.data ?? []).map((point, index) => ({
      name: chart.categories?.[index] ?? String(index + 1),
      // A loss takes its share of the circle too. Its texts keep the minus.
      value: hidden.has(index) ? 0 : Math.abs(spotOf(point, index).y ?? 0),
      itemStyle: { color: color(pointColor(chart, 0, index)) },
    })),
  }
}

export function seriesOptions(chart: ChartProps, hidden: ReadonlySet<number>, look: ChartLook): SeriesOption[] {
  const all = chart.series.map((series, index) => seriesOption(chart, series, index, look))
  return all.filter((_, index) => !hidden.has(index))
}

function seriesOption(
  chart: ChartProps,
  series: ChartSeries,
  place: number,
  { color, width }: ChartLook,
): SeriesOption {
  const kind = kindOf(chart, series)
  const own = color(typeof series.color === 'function' ? 'accent' : pointColor(chart, place, 0))
  const common = {
    id: String(place),
    name: series.name,
    cursor: chart.onPick ? 'pointer' : 'default',
    itemStyle: { color: own },
    data: series.data.map((point, index) => ({
      value: valueOf(point),
      ...(typeof series.color === 'function' && { itemStyle: { color: color(pointColor(chart, place, index)) } }),
    })),
    ...(chart.horizontal ? { xAxisIndex: series.axis ?? 0 } : { yAxisIndex: series.axis ?? 0 }),
  }
  if (kind === 'bar') return { ...common, type: 'bar', stack: series.stack, ...barSpacing(chart) }
  if (kind === 'scatter') {
    const radiusOf = spotRadius(series)
    return {
      ...common,
      type: 'scatter',
      itemStyle: { color: own, opacity: 0.7 },
      symbolSize: (_, { dataIndex }) => 2 * radiusOf(dataIndex),
    }
  }
  // Points without neighbours: no line leads to them, so that only a dot can show them.
  const alone = new Set(
    series.data.flatMap((_, index) => {
      const neighbours = [series.data[index - 1], series.data[index + 1]]
      return neighbours.every((point) => spotOf(point, 0).y === null) ? [index] : []
    }),
  )
  // Dots that stand too close would only thicken the line.
  const points = series.points && series.data.length * 8 < width
  function dotSize(index: number): number {
    if (alone.has(index)) return 8
    // Where only lone points need a dot, the others have none.
    const isHidden = !points && alone.size > 0
    return isHidden ? 0 : 5
  }
  return {
    ...common,
    type: 'line',
    stack: series.stack,
    smooth: series.smooth ? 0.3 : false,
    step: series.step ? 'end' : false,
    symbol: 'circle',
    showSymbol: points || alone.size > 0,
    showAllSymbol: true,
    symbolSize: (_: unknown, { dataIndex }: { dataIndex: number }) => dotSize(dataIndex),
    lineStyle: { width: series.width ?? 2, type: series.dashed ? 'dashed' : 'solid' },
    areaStyle:
      kind === 'area'
        ? { opacity: series.fill ?? (chart.gradient ? 0.35 : 0.15), color: chart.gradient ? fade(own) : own }
        : undefined,
  }
}

function valueOf(point: ChartPoint) {
  if (point === null || typeof point === 'number') return point
  const { x, y } = spotOf(point, 0)
  return [x, y]
}

const fade = (from: string) => ({
  type: 'linear' as const,
  x: 0,
  y: 0,
  x2: 0,
  y2: 1,
  colorStops: [
    { offset: 0, color: from },
    { offset: 1, color: 'transparent' },
  ],
})
