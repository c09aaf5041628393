import { BarChart, CustomChart, LineChart, ScatterChart } from 'echarts/charts'
import { DataZoomInsideComponent, GridComponent, ToolboxComponent, TooltipComponent } from 'echarts/components'
import { init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { expect, it, test } from 'vitest'
import { compactSteps, formatMoney, formatRupee } from '@/shared/formats/formatters'
import type { ChartProps } from './chart'
import { chartOptions } from './chartOptions'

use([
  BarChart,
  CustomChart,
  LineChart,
  ScatterChart,
  SVGRenderer,
  DataZoomInsideComponent,
  GridComponent,
  ToolboxComponent,
  TooltipComponent,
])

/** The texts of a chart that has been drawn at each of these widths, one after the other. */
function drawn(chart: ChartProps, widths: number | readonly number[], height: number) {
  const made = init(null, undefined, { renderer: 'svg', ssr: true, width: 1, height })
  for (const width of [widths].flat()) {
    const look = { color: () => '#000', textColor: () => '#000', font: 'sans-serif', width, height }
    made.resize({ width, height })
    made.setOption(chartOptions(chart, new Set(), look))
  }
  const texts = [...made.renderToSVGString().matchAll(/<text[^>]*>([^<]*)</g)].map(([, text]) => text)
  made.dispose()
  return texts
}

const bars = (data: number[], more: Partial<ChartProps>): ChartProps => ({
  kind: 'bar',
  valueLabels: true,
  format: formatRupee,
  series: [{ name: 'P&L', data }],
  categories: data.map(() => 'BANK NIFTY 54500\nCE 17 MAR 2026'),
  ...more,
})

test.each([
  ['losses alone on a phone', bars([-3737.16, -45285.15, -11175.92], { horizontal: true }), 330, 200],
  ['wide amounts to both sides', bars([-871267.23, -388374.59, 145482.2], { horizontal: true }), 300, 200],
  ['losses beside a narrow chart’s names', bars([-929371.54, -22000.33], { horizontal: true }), 220, 200],
  ['both sides of a narrow chart', bars([-2855035.24, 8363.03, 533.51], { horizontal: true }), 220, 200],
  [
    'under names of two lines',
    bars([401945.15, 92092.88, -194965.1, -778394.33], { axes: [{ title: 'P&L' }] }),
    300,
    220,
  ],
])('writes the figure of the longest bar: %s', (_, chart, width, height) => {
  const amounts = chart.series[0]?.data.map(Number) ?? []
  expect(drawn(chart, width, height)).toContain(formatRupee(Math.min(...amounts)))
})

it('writes the outer names of a tiny chart alone, and more of them once it has grown', () => {
  const categories = Array.from({ length: 12 }, (_, minute) => `10:${minute + 10} am`)
  const chart: ChartProps = { kind: 'line', categories, series: [{ name: 'Nifty', data: categories.map(() => 1) }] }
  const names = (widths: readonly number[]) => drawn(chart, widths, 90).filter((text) => text?.endsWith('am'))
  expect(names([160])).toEqual(['10:10 am', '10:21 am'])
  expect(names([160, 900])).toEqual(categories)
})

const inThousands = (amount: number) => formatMoney(amount, { steps: compactSteps({ k: 0 }), decimals: 0 })
const inUnits = (amount: number) => amount.toFixed(0)

test.each<[string, ChartProps, string[]]>([
  [
    'an area',
    { kind: 'area', series: [{ name: 'Revenue', data: [0, 1990] }], axes: [{ min: 0, format: inThousands }] },
    ['₹0', '₹1k', '₹2k'],
  ],
  [
    'bars on each other',
    {
      kind: 'bar',
      series: ['CE', 'PE', 'FUT'].map((name) => ({ name, data: [660], stack: 'all' })),
      categories: ['Mon'],
      format: inThousands,
    },
    ['₹0', '₹1k', '₹2k'],
  ],
  [
    'two axes',
    {
      kind: 'bar',
      series: [
        { name: 'P&L', data: [1990] },
        { name: 'Trades', data: [11], axis: 1 },
      ],
      categories: ['Mon'],
      axes: [{ format: inThousands }, { format: inUnits }],
    },
    ['₹0', '₹1k', '₹2k', '₹3k', '0', '5', '10', '15'],
  ],
  [
    'a scatter',
    {
      kind: 'scatter',
      series: [{ name: 'Bots', data: [10200, 11900].map((x) => ({ x, y: 0 })) }],
      formatX: (amount) => inThousands(Number(amount)),
      format: () => '',
    },
    ['₹10k', '₹11k', '₹12k'],
  ],
])('labels an axis only where the written amount is exact: %s', (_, chart, expected) => {
  expect(drawn(chart, 400, 260).filter((text) => /^₹?\d/.test(text ?? ''))).toEqual(expected)
})

it('extends the axis to the marks within the drawn times, and draws no later ones', () => {
  const data = [400, 420, 410].map((price, at) => [at * 1000, price] as const)
  const marks = [
    { x: 500, y: 460, label: 'OPEN' },
    { x: 9000, y: 9000, label: 'LATER' },
  ]
  const texts = drawn({ x: 'time', series: [{ name: 'Price', data }], marks }, 400, 260)
  expect(texts).toEqual(expect.arrayContaining(['460', 'OPEN']))
  expect(texts).not.toContain('LATER')
})
