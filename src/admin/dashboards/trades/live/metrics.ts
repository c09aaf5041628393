import { formatRate, magnitude } from '@/shared/formats/formatters'
import { rateTone } from '@/shared/formats/tones'
import type { Metric } from '../../widgets/MetricStrip.vue'
import { gain, loss, signedFine as signed } from '../../widgets/phrases'
import type { LiveFigures } from './figures'

const { fine } = magnitude

/** The address of today's trades. The cards lead there whatever period is shown. */
export const tradesOfToday = (query: Record<string, string> = {}) => ({
  path: '/admin/trades',
  query: { dateFor: 'today', ...query },
})

const ratioOf = ({ pnlRatio }: LiveFigures): Pick<Metric, 'value' | 'tone'> => ({
  value: pnlRatio.toFixed(2),
  tone: pnlRatio >= 1 ? 'profit' : 'loss',
})

export function liveHeadline(figures: LiveFigures): Metric[] {
  const profit = fine(figures.total_profit)
  const lost = fine(figures.total_loss)
  return [
    {
      label: 'Trades',
      value: fine(figures.total_trades),
      lines: [
        [gain(`W ${fine(figures.profit_trades)}`), '·', loss(`L ${fine(figures.loss_trades)}`)],
        [`${formatRate(figures.win_rate)} win rate`],
      ],
      to: tradesOfToday(),
    },
    {
      label: 'Net P&L',
      ...signed(figures.total_net_pnl),
      lines: [
        [gain(`+₹${profit}`), 'profit'],
        [loss(`−₹${lost}`), 'loss'],
      ],
      to: tradesOfToday(),
    },
    { label: 'Avg P&L', ...signed(figures.averagePnl), lines: [['per trade']], to: tradesOfToday() },
    {
      label: 'P&L Ratio',
      ...ratioOf(figures),
      lines: [[gain(profit), 'gain', '/', loss(lost), 'loss']],
      to: tradesOfToday(),
    },
    {
      label: 'Best Trade',
      ...signed(figures.best_trade_pnl),
      lines: [['highest profit']],
      to: tradesOfToday({ pnlFilter: 'profit' }),
    },
    {
      label: 'Worst Trade',
      ...signed(figures.worst_trade_pnl),
      lines: [['largest loss']],
      to: tradesOfToday({ pnlFilter: 'loss' }),
    },
  ]
}

export const liveSummary = (figures: LiveFigures): Metric[] => [
  { label: 'Total Days', value: figures.days },
  { label: 'Win Rate', value: formatRate(figures.win_rate), tone: rateTone(figures.win_rate) },
  { label: 'Total P&L', ...signed(figures.total_net_pnl) },
  { label: 'P/L Ratio', ...ratioOf(figures) },
  { label: 'Best Trade', ...signed(figures.best_trade_pnl) },
  { label: 'Worst Trade', ...signed(figures.worst_trade_pnl) },
  { label: 'Total Invested', value: fine(figures.totalInvested) },
  { label: 'Target Crossed', value: fine(figures.target_profit_crossed), tone: 'warn' },
]
