import { formatRate, money, toNumber } from '@/shared/formats/formatters'
import type { StrategyPoint } from '@/types/strategyDashboard'
import type { ChartColor, ChartProps } from '@/ui/chart/chart'
import { sumOf } from '../widgets/tradeReport'

/** Colours that tell strategies and markets apart. None of them looks like a gain or a loss. */
const PALETTE: ChartColor[] = [
  'accent',
  '#8b5cf6',
  '#0ea5e9',
  '#f59e0b',
  '#14b8a6',
  '#ec4899',
  '#64748b',
  '#a16207',
  '#6366f1',
]
const MARKETS = PALETTE.slice(0, 6)

const thousands = (value: number) => (Math.abs(value) >= 1000 ? `${(value / 1000).toFixed(1)}K` : value.toFixed(0))

const bars = (name: string, points: readonly StrategyPoint[], format: (value: number) => string): ChartProps => ({
  kind: 'bar',
  horizontal: true,
  legend: false,
  categories: points.map(({ x }) => x),
  series: [
    {
      name,
      format,
      data: points.map(({ y }) => toNumber(y)),
      color: (_, place) => PALETTE[place % PALETTE.length] ?? 'accent',
    },
  ],
})

export const pnlChart = (points: readonly StrategyPoint[]): ChartProps => ({
  ...bars('Net P&L', points, money.plain),
  axes: [{ format: thousands }],
})

export const winRateChart = (points: readonly StrategyPoint[]): ChartProps => ({
  ...bars('Win Rate %', points, formatRate),
  axes: [{ min: 0, max: 100, parts: 5, format: (value) => `${value.toFixed(0)}%` }],
  valueLabels: true,
})

export const marketChart = (points: readonly StrategyPoint[]): ChartProps => ({
  kind: 'donut',
  legend: true,
  palette: MARKETS,
  valueLabels: 'share',
  categories: points.map(({ x }) => x),
  series: [{ name: 'Trades', data: points.map(({ y }) => toNumber(y)), format: (value) => `${value} trades` }],
  middle: { label: 'Total', value: String(sumOf(points.map(({ y }) => y))) },
})
