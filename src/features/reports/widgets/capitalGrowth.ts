import { formatPercent, formatRupee } from '@/shared/formats/formatters'
import { signTone, toneOf } from '@/shared/formats/tones'
import type { ChartProps } from '@/ui/chart/chart'
import { alongDays } from './alongDays'
import { like, rowsLike, type ReportAnswer } from './reportAnswer'
import type { ReportCard } from './reportCard'

const SUMMARY = { total_investment: 0, total_returns: 0, return_percentage: 0, peak_investment: 0 }

export const readCapitalGrowth = ({ summary, chartData }: ReportAnswer) => ({
  summary: like(SUMMARY, summary),
  invested: rowsLike({ date: '', investment: 0, cumulative_investment: 0 }, chartData.capitalInvested),
  returns: rowsLike({ date: '', return_percentage: 0 }, chartData.returnsPercentage),
})

export type CapitalGrowth = ReturnType<typeof readCapitalGrowth>

export function figuresOf({ summary }: CapitalGrowth) {
  if (summary.total_investment <= 0) return []
  const { total_investment, total_returns, return_percentage, peak_investment } = summary
  return [
    { label: 'Invested:', value: formatRupee(total_investment) },
    { label: 'Returns:', value: formatRupee(total_returns), tone: signTone(total_returns) },
    { label: 'Return %:', value: `${return_percentage}%`, tone: signTone(return_percentage) },
    { label: 'Peak:', value: formatRupee(peak_investment) },
  ]
}

export function cardsOf({ summary }: CapitalGrowth): ReportCard[] {
  const { total_investment, total_returns, return_percentage, peak_investment } = summary
  return [
    {
      label: 'Total invested',
      value: formatRupee(total_investment),
      notes: [{ text: 'Sum of capital deployed on closed legs in scope.' }],
    },
    {
      label: 'Total returns',
      value: formatRupee(total_returns),
      tone: toneOf(total_returns),
      edge: toneOf(total_returns),
      notes: [{ text: 'Realised P&L in scope.' }],
    },
    {
      label: 'Return %',
      value: `${return_percentage}%`,
      tone: toneOf(return_percentage),
      notes: [{ text: 'Returns ÷ total invested.' }],
    },
    {
      label: 'Peak capital',
      value: formatRupee(peak_investment),
      notes: [{ text: 'Max cumulative deployed in the series.' }],
    },
  ]
}

export const investedByDay = ({ invested }: CapitalGrowth): ChartProps => ({
  ...alongDays(invested, 'capital-invested'),
  kind: 'area',
  series: [{ name: 'Invested (day)', data: invested.map(({ investment }) => investment) }],
  format: formatRupee,
  axes: [{ title: '₹ / day' }],
})

export const investedInAll = ({ invested }: CapitalGrowth): ChartProps => ({
  ...alongDays(invested, 'capital-invested'),
  kind: 'area',
  series: [
    {
      name: 'Capital Invested',
      data: invested.map(({ cumulative_investment }) => cumulative_investment),
      smooth: true,
    },
  ],
  gradient: true,
  format: formatRupee,
  axes: [{ title: 'Investment (₹)' }],
})

export const returnsByDay = ({ returns }: CapitalGrowth, title: string, smooth = false): ChartProps => ({
  ...alongDays(returns, 'returns'),
  kind: 'line',
  series: [
    {
      name: 'Return %',
      data: returns.map(({ return_percentage }) => return_percentage),
      color: 'profit',
      points: true,
      smooth,
    },
  ],
  format: formatPercent,
  axes: [{ title }],
})
