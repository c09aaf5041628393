import type { EChartsOption } from 'echarts'
import { isRound, isScatter, kindOf, type ChartProps } from './chart'
import { chartAxes } from './chartAxes'
import type { ChartLook } from './chartLook'
import { pieces, seriesOptions } from './chartSeries'
import { tooltipContent, type TooltipEntry } from './chartTooltip'
import { labelLayer } from './labelLayer'

/**
 * Describes a chart to the chart library. Everything has an id: an update then changes the drawing in place and keeps
 * the zoom.
 */
export function chartOptions(chart: ChartProps, hidden: ReadonlySet<number>, look: ChartLook): EChartsOption {
  const { color } = look
  const isTiny = look.width < 200
  const hasBars = chart.series.some((series) => kindOf(chart, series) === 'bar')
  return {
    animation: false,
    textStyle: { color: color('--ink-2'), fontFamily: look.font, fontSize: 11 },
    tooltip: {
      trigger: isRound(chart) || isScatter(chart) ? 'item' : 'axis',
      axisPointer: { type: hasBars ? 'shadow' : 'line', shadowStyle: { color: color('--ink-3'), opacity: 0.1 } },
      // A tiny chart has no room for its tooltip, which then stands beside it. The chart library only looks where to put
      // a tooltip when it makes one, so a chart that changes its size gets another.
      id: isTiny ? 'beside' : 'inside',
      confine: !isTiny,
      appendTo: isTiny ? 'body' : undefined,
      backgroundColor: color('--surface'),
      borderColor: color('--line'),
      textStyle: { color: color('--ink'), fontSize: 12 },
      formatter: (params) => tooltipContent([params].flat() as TooltipEntry[], chart),
    },
    ...(isRound(chart) ? { series: [pieces(chart, hidden, look)] } : crossed()),
  }

  function crossed(): EChartsOption {
    const hasTexts = chart.valueLabels || chart.lines?.length || chart.marks?.length
    const zoomed = isScatter(chart) ? (['xAxisIndex', 'yAxisIndex'] as const) : (['xAxisIndex'] as const)
    return {
      ...chartAxes(chart, hidden, look),
      // Ctrl and wheel, or two fingers, zoom. `useZoomGestures` decides when the page scrolls and when it stays still.
      dataZoom: chart.zoom
        ? zoomed.map((axis) => ({
            type: 'inside',
            id: axis,
            [axis]: 0,
            filterMode: 'none',
            zoomOnMouseWheel: 'ctrl',
            moveOnMouseMove: true,
            preventDefaultMouseMove: false,
          }))
        : [],
      // The toolbox lets people select a part with the mouse. Its own buttons stay out of sight.
      toolbox: {
        show: Boolean(chart.zoom),
        top: -100,
        feature: { dataZoom: { filterMode: 'none', ...(!isScatter(chart) && { yAxisIndex: 'none' }) } },
      },
      series: [...seriesOptions(chart, hidden, look), ...(hasTexts ? [labelLayer(chart, hidden, look)] : [])],
    }
  }
}
