import { formatRate, magnitude } from '@/shared/formats/formatters'
import { rateTone } from '@/shared/formats/tones'
import type { Metric } from '../widgets/MetricStrip.vue'
import { fall, gain, loss, signedWhole } from '../widgets/phrases'
import type { TradeFigures } from './figures'

const { whole } = magnitude

export function headlineOf(figures: TradeFigures): Metric[] {
  const { total_profit, total_loss, win_rate, profitFactor } = figures
  return [
    {
      label: 'Trades',
      value: whole(figures.total_trades),
      lines: [
        [
          gain(`W ${whole(figures.profit_trades)}`),
          '·',
          loss(`L ${whole(figures.loss_trades)}`),
          '·',
          `${whole(figures.open_trades)} open`,
        ],
        [`${formatRate(win_rate)} closed win rate`],
      ],
    },
    {
      label: 'Net P&L',
      ...signedWhole(figures.net_pnl),
      lines: [
        [gain(`+₹${whole(total_profit)}`), 'profit'],
        [loss(`−₹${whole(total_loss)}`), 'loss'],
      ],
    },
    {
      label: 'Win Rate',
      value: formatRate(win_rate),
      tone: rateTone(win_rate),
      meter: win_rate,
      lines: [[`${whole(figures.closedTrades)} closed trades`]],
    },
    { label: 'Avg P&L / Trade', ...signedWhole(figures.averagePerTrade), lines: [['closed trades only']] },
    { label: 'Best Trade', ...signedWhole(figures.best_trade_pnl), lines: [['single trade high']] },
    { label: 'Worst Trade', ...signedWhole(figures.worst_trade_pnl), lines: [['single trade low']] },
    {
      label: 'Profit Factor',
      value: profitFactor === Infinity ? '∞' : profitFactor.toFixed(2),
      tone: profitFactor >= 1 ? 'profit' : 'loss',
      lines: [[gain(whole(total_profit)), 'gain', '/', loss(whole(total_loss)), 'loss']],
    },
    {
      label: 'Invested',
      value: `₹${whole(figures.invested)}`,
      lines: [[`${whole(figures.activeDays)} active days`]],
    },
  ]
}

export const summaryOf = (figures: TradeFigures): Metric[] => [
  { label: 'Avg P&L / Day', ...signedWhole(figures.averagePerDay) },
  { label: 'Best Day', ...signedWhole(figures.bestDay) },
  { label: 'Worst Day', ...signedWhole(figures.worstDay) },
  { label: 'Max Drawdown', ...fall(figures.maxDrawdown) },
  { label: 'Win Streak', value: `${figures.winStreak} days`, tone: 'profit' },
  { label: 'Loss Streak', value: `${figures.lossStreak} days`, tone: 'loss' },
  { label: 'Avg Win', value: `+₹${whole(figures.averageWin)}`, tone: 'profit' },
  { label: 'Avg Loss', ...fall(figures.averageLoss) },
]
