import { BarChart, CustomChart, LineChart } from 'echarts/charts'
import { DataZoomInsideComponent, GridComponent, ToolboxComponent, TooltipComponent } from 'echarts/components'
import { init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { expect, it, test } from 'vitest'
import { compactSteps, formatMoney, formatRupee } from '@/shared/formatters'
import type { ChartProps } from './chart'
import { chartOptions } from './chartOptions'

use([
  ...[BarChart, CustomChart, LineChart, SVGRenderer],
  ...[DataZoomInsideComponent, GridComponent, ToolboxComponent, TooltipComponent],
])

function drawn(chart: ChartProps, width: number, height: number) {
  const made = init(null, undefined, { renderer: 'svg', ssr: true, width, height })
  const look = { color: () => '#000', textColor: () => '#000', font: 'sans-serif', width, height }
  made.setOption(chartOptions(chart, new Set(), look))
  const texts = [...made.renderToSVGString().matchAll(/<text[^>]*>([^<]*)</g)].map(([, text]) => text)
  made.dispose()
  return texts
}

const bars = (data: number[], more: Partial<ChartProps>): ChartProps => ({
  ...{ kind: 'bar', valueLabels: true, format: formatRupee },
  series: [{ name: 'P&L', data }],
  categories: data.map(() => 'BANK NIFTY 54500\nCE 17 MAR 2026'),
  ...more,
})

test.each([
  ['losses alone on a phone', bars([-3737.16, -45285.15, -11175.92], { horizontal: true }), 330, 200],
  ['wide amounts to both sides', bars([-871267.23, -388374.59, 145482.2], { horizontal: true }), 300, 200],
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

it('writes an amount on the axis at its own height alone', () => {
  const format = (amount: number) => formatMoney(amount, { steps: compactSteps({ k: 0 }), decimals: 0 })
  const chart: ChartProps = { kind: 'area', series: [{ name: 'Revenue', data: [0, 1990] }], axes: [{ min: 0, format }] }
  expect(drawn(chart, 400, 260).filter((text) => text?.startsWith('₹'))).toEqual(['₹0', '₹1k', '₹2k'])
})

it('reaches as far as the marks within its times', () => {
  const data = [400, 420, 410].map((price, at) => [at * 1000, price] as const)
  const marks = [
    { x: 500, y: 460, label: 'OPEN' },
    { x: 9000, y: 9000, label: 'LATER' },
  ]
  const texts = drawn({ x: 'time', series: [{ name: 'Price', data }], marks }, 400, 260)
  expect(texts).toEqual(expect.arrayContaining(['460', 'OPEN']))
  expect(texts).not.toContain('LATER')
})
