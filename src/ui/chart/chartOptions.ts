import type { EChartsOption, SeriesOption } from 'echarts'
import type { ChartColor, ChartProps, ChartSeries } from './chart'
import { tooltipContent, type TooltipEntry } from './chartTooltip'

/** Reads a tone or a CSS variable's name as the colour it has now. */
export type ReadColor = (color: ChartColor) => string

const PALETTE: ChartColor[] = ['accent', 'profit', 'warn', 'info', 'loss', '#8b5cf6', '#14b8a6', '#ec4899', '#64748b']

const plain = (value: number) => value.toLocaleString('en-IN', { maximumFractionDigits: 2 })

const yOf = (point: ChartSeries['data'][number]) => (point instanceof Array ? point[1] : point) as number | null

export function chartOptions(chart: ChartProps, color: ReadColor, animate: boolean): EChartsOption {
  const round = chart.kind === 'pie' || chart.kind === 'donut'
  const text = { color: color('--ink-2'), fontFamily: 'inherit', fontSize: 11, lineHeight: 14 }
  return {
    animation: animate,
    animationDuration: 250,
    color: (chart.palette ?? PALETTE).map(color),
    textStyle: text,
    legend: {
      show: Boolean(chart.legend ?? (round || chart.series.length > 1)),
      type: 'scroll',
      [chart.legend === 'top' ? 'top' : 'bottom']: 0,
      textStyle: text,
    },
    toolbox: {
      show: Boolean(chart.zoom || chart.download),
      // Below a legend that stands on top.
      top: chart.legend === 'top' ? 24 : -4,
      itemSize: 14,
      iconStyle: { borderColor: color('--ink-3') },
      emphasis: { iconStyle: { borderColor: color('--accent') } },
      feature: {
        ...(chart.zoom && {
          dataZoom: { yAxisIndex: 'none', filterMode: 'none', title: { zoom: 'Zoom', back: 'Zoom back' } },
        }),
        ...(chart.download && { saveAsImage: { name: chart.download, title: 'Download' } }),
      },
    },
    tooltip: {
      trigger: round || chart.kind === 'scatter' ? 'item' : 'axis',
      confine: true,
      backgroundColor: color('--surface'),
      borderColor: color('--line'),
      textStyle: { color: color('--ink'), fontSize: 12 },
      formatter: (params) => tooltipContent([params].flat() as TooltipEntry[], chart, formatOf),
    },
    ...(round ? { series: [pieces(chart, color)] } : crossed(chart, color, text)),
  }

  function formatOf(series: number, value: number): string {
    return valueFormat(chart, chart.series[series])(value)
  }
}

function valueFormat(chart: ChartProps, series?: ChartSeries) {
  return series?.format ?? chart.axes?.[series?.axis ?? 0]?.format ?? chart.format ?? plain
}

function pieces(chart: ChartProps, color: ReadColor): SeriesOption {
  const [series] = chart.series
  const format = valueFormat(chart, series)
  return {
    type: 'pie',
    radius: chart.kind === 'donut' ? ['52%', '74%'] : '74%',
    center: ['50%', '45%'],
    itemStyle: { borderColor: color('--surface'), borderWidth: 2 },
    label: {
      show: chart.valueLabels ?? false,
      color: color('--ink'),
      formatter: ({ value }) => (typeof value === 'number' ? format(value) : ''),
    },
    data: (series?.data ?? []).map((point, index) => ({
      name: chart.categories?.[index] ?? String(index + 1),
      value: yOf(point) ?? 0,
      ...(series?.color ? { itemStyle: { color: pointColor(series, yOf(point) ?? 0, index, color) } } : {}),
    })),
  }
}

function crossed(chart: ChartProps, color: ReadColor, text: object): EChartsOption {
  const { formatX, horizontal, categories = [] } = chart
  const line = { lineStyle: { color: color('--line') } }
  const kind = chart.x ?? 'category'
  const base = {
    name: chart.xTitle,
    nameLocation: 'middle' as const,
    nameGap: 28,
    axisLine: line,
    axisTick: { show: false },
    splitLine: { show: false },
  }
  const label = {
    ...text,
    rotate: chart.rotate ?? 0,
    hideOverlap: true,
    ...(formatX && { formatter: (value: number | string) => formatX(value) }),
  }
  const along =
    kind === 'category'
      ? { ...base, type: kind, data: [...categories], axisLabel: label, inverse: horizontal }
      : { ...base, type: kind, scale: true, axisLabel: label }
  const values = (chart.axes?.length ? chart.axes : [{}]).map((axis, index) => ({
    type: 'value' as const,
    name: axis.title,
    nameTextStyle: text,
    // Beside a horizontal axis there is no room for its title.
    ...(horizontal && { nameLocation: 'middle' as const, nameGap: 28 }),
    // Room for the values that are written beside the shortest and the longest bar.
    ...(horizontal && chart.valueLabels && { boundaryGap: ['30%', '30%'] as [string, string] }),
    min: axis.min,
    max: axis.max,
    scale: chart.kind !== 'bar' && chart.kind !== 'area',
    axisLabel: { ...text, hideOverlap: true, formatter: axis.format ?? chart.format ?? plain },
    splitLine: { show: index === 0, ...line },
  }))
  const isLegendOnTop = chart.legend === 'top'
  const hasLegendBelow = !isLegendOnTop && (chart.legend ?? chart.series.length > 1)
  return {
    grid: {
      left: 4,
      right: 12,
      top:
        (chart.valueLabels || chart.zoom || chart.axes?.some(({ title }) => title) ? 32 : 16) +
        (isLegendOnTop ? 24 : 0),
      bottom: (hasLegendBelow ? 32 : 4) + (chart.xTitle ? 16 : 0),
      outerBoundsMode: 'same',
      outerBoundsContain: 'axisLabel',
    },
    ...(horizontal ? { xAxis: values, yAxis: along } : { xAxis: along, yAxis: values }),
    // The wheel and a finger moving up or down scroll the page; two fingers and the toolbox zoom.
    ...(chart.zoom && {
      dataZoom: [{ type: 'inside', filterMode: 'none', zoomOnMouseWheel: false, preventDefaultMouseMove: false }],
    }),
    series: chart.series.map((series, index) => crossedSeries(chart, series, index, color)),
  }
}

function pointColor(series: ChartSeries, value: number, index: number, color: ReadColor): string | undefined {
  const chosen = typeof series.color === 'function' ? series.color(value, index) : series.color
  return chosen && color(chosen)
}

function crossedSeries(chart: ChartProps, series: ChartSeries, index: number, color: ReadColor): SeriesOption {
  const kind = series.kind ?? (chart.kind === 'pie' || chart.kind === 'donut' ? 'bar' : (chart.kind ?? 'line'))
  const format = chart.formatLabel ?? valueFormat(chart, series)
  const own = typeof series.color === 'string' ? color(series.color) : undefined
  const common = {
    name: series.name,
    data: series.data.map((point, at) => {
      const size = yOf(point) ?? 0
      return {
        value: point instanceof Array ? [...point] : point,
        ...(typeof series.color === 'function' && { itemStyle: { color: pointColor(series, size, at, color) } }),
        ...(size < 0 && { label: { position: chart.horizontal ? ('left' as const) : ('bottom' as const) } }),
      }
    }),
    itemStyle: own ? { color: own } : {},
    labelLayout: { hideOverlap: true },
    label: {
      show: chart.valueLabels ?? false,
      position: chart.horizontal ? ('right' as const) : ('top' as const),
      color: color('--ink-2'),
      fontSize: 10,
      formatter: ({ value }: { value?: unknown }) => {
        const shown: unknown = value instanceof Array ? value[1] : value
        return typeof shown === 'number' ? format(shown) : ''
      },
    },
    ...(chart.horizontal ? { xAxisIndex: series.axis ?? 0 } : { yAxisIndex: series.axis ?? 0 }),
    ...(index === 0 && { markLine: markLine(chart, color), markPoint: markPoint(chart, color) }),
  }
  if (kind === 'bar') return { ...common, type: 'bar', stack: series.stack, barMaxWidth: 32 }
  if (kind === 'scatter') return { ...common, type: 'scatter', symbolSize: 9 }
  const fill = own ?? color((chart.palette ?? PALETTE)[index % (chart.palette ?? PALETTE).length] ?? 'accent')
  return {
    ...common,
    type: 'line',
    stack: series.stack,
    smooth: series.smooth ? 0.3 : false,
    showSymbol: series.points || series.data.length === 1 || (chart.valueLabels ?? false),
    ...(series.points && { symbol: 'circle', showAllSymbol: true }),
    symbolSize: 5,
    lineStyle: { width: series.width ?? 2, type: series.dashed ? 'dashed' : 'solid' },
    ...(kind === 'area' && {
      areaStyle: { opacity: chart.gradient ? 0.35 : 0.15, color: chart.gradient ? fade(fill) : fill },
    }),
  }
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

const markLine = ({ lines = [], horizontal }: ChartProps, color: ReadColor) => ({
  silent: true,
  animation: false,
  symbol: 'none',
  data: lines.map(({ x, y, label = '', color: own = '--ink-3', dashed = true }) => ({
    ...(y === undefined ? { xAxis: x } : { yAxis: y }),
    lineStyle: { color: color(own), type: dashed ? ('dashed' as const) : ('solid' as const), width: 1 },
    label: {
      formatter: () => label,
      color: color(own),
      fontSize: 10,
      // Across horizontal bars a line runs downwards; its label stands above the bars.
      ...(horizontal ? { position: 'start' as const, rotate: 0 } : { position: 'insideEndTop' as const }),
    },
  })),
})

const markPoint = ({ marks = [] }: ChartProps, color: ReadColor) => ({
  silent: true,
  animation: false,
  symbol: 'circle',
  data: marks.map(({ x, y, label = '', color: own = 'accent', below, size = 8 }) => ({
    name: label,
    coord: [x, y],
    symbolSize: size,
    itemStyle: { color: color(own) },
    label: {
      show: label !== '',
      formatter: () => label,
      position: below ? ('bottom' as const) : ('top' as const),
      color: color('--surface'),
      backgroundColor: color(own),
      borderRadius: 4,
      padding: [3, 5],
      fontSize: 10,
    },
  })),
})
