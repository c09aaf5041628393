import type { ECharts } from 'echarts/core'
import { isRound, kindOf, spotOf, xKind, type ChartPick, type ChartProps } from './chart'

/** What a click beside a thin line or a short bar means: the nearest line's point, or the only bar of that place. */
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
    const isBar = kindOf(chart, series) === 'bar'
    const [, height = 0] = isBar ? [] : drawn.convertToPixel({ seriesId: String(place) }, [index, y])
    return [{ place, isBar, distance: Math.abs(height - at[1]) }]
  })
  const [nearest] = near.length === 1 ? near : near.filter((one) => !one.isBar).sort((a, b) => a.distance - b.distance)
  return nearest && { series: nearest.place, index, name: chart.categories?.[index] ?? '' }
}
