import type { CustomSeriesRenderItemAPI } from 'echarts'
import { kindOf, spotOf, type ChartProps, type ChartSeries } from './chart'
import type { Box } from './labelPlaces'

/** A point where it is drawn. The point of a bar is its end. */
export interface DrawnPoint {
  x: number
  y: number
  value: number
  index: number
  radius: number
  /** Where a horizontal bar begins. */
  from?: number
}

/** How the bars share their places. The drawing and the labels both use this, since they must agree. */
export const barSpacing = ({ barWidth }: ChartProps) => ({
  barMaxWidth: barWidth ? 64 : 32,
  barGap: '10%',
  barCategoryGap: `${100 - (barWidth ?? 70)}%`,
})

/** Finds the radius of each spot. Its area grows with its size, and many spots are drawn smaller. */
export function spotRadius(series: ChartSeries): (index: number) => number {
  const sizes = series.data.map((point, index) => spotOf(point, index).size ?? 0)
  const largest = Math.max(...sizes)
  const most = 13 * Math.min(1, Math.sqrt(40 / sizes.length))
  return (index) => (largest ? 3 + most * Math.sqrt((sizes[index] ?? 0) / largest) : 4.5)
}

/** Finds where the points of a line or a scatter are drawn. */
export function pointPlaces(chart: ChartProps, series: ChartSeries, api: CustomSeriesRenderItemAPI): DrawnPoint[] {
  const radiusOf = kindOf(chart, series) === 'scatter' ? spotRadius(series) : () => 0
  return series.data.flatMap((point, index) => {
    const { x: at, y: value } = spotOf(point, index)
    if (value === null) return []
    const [x = 0, y = 0] = api.coord([at, value])
    return [{ x, y, value, index, radius: radiusOf(index) }]
  })
}

/** Covers the way of a line with small boxes, so that labels keep off it. */
export function linePath(chart: ChartProps, series: ChartSeries, api: CustomSeriesRenderItemAPI): Box[] {
  const points = pointPlaces(chart, series, api)
  const dot = (x: number, y: number) => ({ x: x - 1, y: y - 1, width: 2, height: 2 })
  if (kindOf(chart, series) === 'scatter') {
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

/** Finds where each bar is drawn, and where it ends. */
export function barPlaces(chart: ChartProps, shown: readonly ChartSeries[], api: CustomSeriesRenderItemAPI) {
  const bars = shown.filter((series) => kindOf(chart, series) === 'bar')
  const columns = [...new Set(bars.map((series) => series.stack ?? series))]
  const spacing = barSpacing(chart)
  const layout = columns.length ? api.barLayout({ count: columns.length, ...spacing }) : undefined
  const reached = new Map<string, number>()
  return bars.map((series) => {
    const { offsetCenter = 0, width = 0 } = layout?.[columns.indexOf(series.stack ?? series)] ?? {}
    const boxes: Box[] = []
    const ends = series.data.flatMap((point, index): DrawnPoint[] => {
      const { x: at, y: value } = spotOf(point, index)
      if (value === null) return []
      const key = `${series.stack}:${at}:${value < 0}`
      const from = series.stack ? (reached.get(key) ?? 0) : 0
      reached.set(key, from + value)
      const coordOf = (amount: number) => api.coord(chart.horizontal ? [amount, at] : [at, amount])
      const [fromX = 0, fromY = 0] = coordOf(from)
      const [toX = 0, toY = 0] = coordOf(from + value)
      if (chart.horizontal) {
        const y = toY + offsetCenter
        boxes.push({ x: Math.min(fromX, toX), y: y - width / 2, width: Math.abs(toX - fromX), height: width })
        return [{ x: toX, y, value, index, radius: 0, from: fromX }]
      }
      const x = toX + offsetCenter
      boxes.push({ x: x - width / 2, y: Math.min(fromY, toY), width, height: Math.abs(toY - fromY) })
      return [{ x, y: toY, value, index, radius: 0 }]
    })
    return { series, boxes, ends }
  })
}
