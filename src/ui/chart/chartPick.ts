import type { ECharts } from 'echarts/core'
import { isRound, kindOf, spotOf, xKind, type ChartPick, type ChartProps } from './chart'

/** How far from a line a click may be, in pixels. */
const REACH = 16

/**
 * Finds what a click close to a line or beside a short bar means: the nearest line's point, or the only bar of that
 * place.
 */
export function nearestPoint(
  drawn: ECharts,
  chart: ChartProps,
  hidden: ReadonlySet<number>,
  at: [x: number, y: number],
): ChartPick | undefined {
  if (isRound(chart) || xKind(chart) !== 'category' || !drawn.containPixel({ gridIndex: 0 }, at)) return undefined
  const index = drawn.convertFromPixel({ gridIndex: 0 }, at)[chart.horizontal ? 1 : 0] ?? -1
  const near = chart.series.flatMap((series, place) => {
    const { y } = spotOf(series.data[index], index)
    if (y === null || hidden.has(place)) return []
    if (kindOf(chart, series) === 'bar') return chart.series.length === 1 ? [{ place, distance: 0 }] : []
    const [, height = 0] = drawn.convertToPixel({ seriesId: String(place) }, [index, y])
    return [{ place, distance: Math.abs(height - at[1]) }]
  })
  const [nearest] = near.filter(({ distance }) => distance <= REACH).sort((one, two) => one.distance - two.distance)
  return nearest && { series: nearest.place, index, name: chart.categories?.[index] ?? '' }
}
