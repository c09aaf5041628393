import { formatPercent, formatRupee } from '@/shared/formats/formatters'
import { signTone, type Tone } from '@/shared/formats/tones'
import type { ChartProps } from '@/ui/chart/chart'
import { rate, botRateTone } from './botCards'
import { openTradesOf, type BotPerformance } from './botPerformance'

export interface BotChart {
  icon: string
  /** Explain the colours where the chart's own legend doesn't. */
  marks: readonly { name: string; tone?: Tone }[]
  chart: ChartProps
}

/**
 * Makes the charts that compare bots: their results, trades and win rates, and their returns against what was invested.
 */
export function chartsOf({ rows }: BotPerformance, line: ChartProps['lines'], sizeNote: string): BotChart[] {
  const isShared = (name: string) => rows.filter(({ bot_name }) => bot_name === name).length > 1
  const byBot = {
    kind: 'bar',
    categories: rows.map(({ bot_id, bot_name }) => (isShared(bot_name) ? `#${bot_id} ${bot_name}` : bot_name)),
    rotate: 45,
    zoom: true,
  } satisfies Partial<ChartProps>
  return [
    {
      icon: 'bar_chart',
      marks: [
        { name: 'Profit', tone: 'profit' },
        { name: 'Loss', tone: 'loss' },
      ],
      chart: {
        ...byBot,
        series: [{ name: 'P&L', data: rows.map(({ total_pnl }) => total_pnl), color: signTone }],
        format: formatRupee,
        download: 'pnl-by-bot',
      },
    },
    {
      icon: 'stacked_bar_chart',
      marks: [],
      chart: {
        ...byBot,
        series: [
          { name: 'Wins', data: rows.map((row) => row.profitable_trades), color: 'profit', stack: 'trades' },
          { name: 'Losses', data: rows.map((row) => row.loss_trades), color: 'warn', stack: 'trades' },
          { name: 'Open', data: rows.map(openTradesOf), color: 'neutral', stack: 'trades' },
        ],
        axes: [{ whole: true }],
        legend: 'top',
        download: 'trade-distribution',
      },
    },
    {
      icon: 'percent',
      marks: [
        { name: '>50%', tone: 'profit' },
        { name: '<50%', tone: 'warn' },
      ],
      chart: {
        ...byBot,
        series: [
          { name: 'Win Rate %', data: rows.map(({ win_rate }) => win_rate), color: botRateTone, format: formatPercent },
        ],
        axes: [{ max: 100, format: rate }],
        lines: line,
        download: 'win-rate-by-bot',
      },
    },
    {
      icon: 'scatter_plot',
      marks: [{ name: sizeNote }],
      chart: {
        kind: 'scatter',
        series: [
          {
            name: 'Bots',
            data: rows.map((row) => ({
              x: row.total_investment,
              y: row.total_pnl,
              size: row.total_trades,
              name: row.bot_name,
            })),
            color: 'accent',
          },
        ],
        xTitle: 'Investment (₹)',
        formatX: (value) => `₹${(Number(value) / 1000).toFixed(0)}K`,
        axes: [{ title: 'P&L (₹)' }],
        format: formatRupee,
        details: (index) => {
          const row = rows[index]
          if (!row) return []
          return [
            { label: 'Investment:', value: formatRupee(row.total_investment) },
            { label: 'P&L:', value: formatRupee(row.total_pnl) },
            { label: 'Trades:', value: String(row.total_trades) },
          ]
        },
        zoom: true,
        download: 'returns-vs-investment',
      },
    },
  ]
}
