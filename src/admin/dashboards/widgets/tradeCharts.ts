import { magnitude, money, toNumber } from '@/shared/formats/formatters'
import type { DaySplit } from '@/types/marketTradeReport'
import type { ChartProps } from '@/ui/chart/chart'
import type { ChartTab } from './ChartTabs.vue'

export const inTrades = { stack: 'trades', format: (count: number) => `${magnitude.whole(count)} trades` }
const thousands = (value: number) => `${Math.round(value / 1000)}k`

/** Draws how many calls and how many puts were traded each day. */
export const splitChart = (days: readonly DaySplit[]): ChartProps => ({
  kind: 'bar',
  legend: 'top',
  axes: [{ whole: true }],
  categories: days.map(({ label }) => label),
  series: [
    { name: 'CE', data: days.map(({ ce_trades }) => toNumber(ce_trades)), color: 'accent', ...inTrades },
    { name: 'PE', data: days.map(({ pe_trades }) => toNumber(pe_trades)), color: 'warn', ...inTrades },
  ],
})

export const investedChart = (days: readonly { label: string; value: number }[], name: string): ChartProps => ({
  kind: 'bar',
  barWidth: 50,
  axes: [{ format: thousands }],
  categories: days.map(({ label }) => label),
  series: [{ name, data: days.map(({ value }) => toNumber(value)), color: 'profit', format: money.whole }],
})

/** Takes the summary away from charts without values. */
export const withSummaries = (tabs: readonly ChartTab[]): ChartTab[] =>
  tabs.map((tab) => (tab.chart.series.some(({ data }) => data.length) ? tab : { ...tab, summary: [] }))
