import { formatNumber, formatPercent, formatRupee } from '@/shared/formats/formatters'
import { rateTone, signTone, type Tone } from '@/shared/formats/tones'
import type { ReportCard } from '../widgets/reportCard'
import type { BotPerformance } from './botPerformance'

export const rate = (value: number) => formatPercent(value, { decimals: 1 })
const factor = (value: number) => formatNumber(value, { decimals: 2 })
/** Like `rateTone`, but a rate below half only warns. */
export const botRateTone = (value: number): Tone => (value >= 50 ? 'profit' : 'warn')
export const factorTone = (value: number): Tone => (value >= 1 ? 'profit' : 'loss')

/** Returns the word for a gain or for a loss as a card's notes. An amount of 0 gets none. */
const wordFor = (amount: number, gain: string, loss: string) =>
  amount === 0 ? [] : [{ text: amount > 0 ? gain : loss, icon: amount > 0 ? 'trending_up' : 'trending_down' }]

export function figuresOf({ summary, totals, rows }: BotPerformance) {
  if (summary.total_bots <= 0) return []
  const active = rows.filter(({ total_trades }) => total_trades > 0).length
  return [
    { label: 'Bots:', value: summary.total_bots },
    { label: 'Active:', value: active, name: 'Bots with trades in this period', tone: 'profit' },
    { label: 'Net P&L:', value: formatRupee(summary.total_pnl), tone: signTone(summary.total_pnl) },
    { label: 'Trades:', value: totals.total_trades },
    { label: 'Win rate:', value: rate(totals.win_rate), tone: rateTone(totals.win_rate) },
  ] satisfies { label: string; value: string | number; name?: string; tone?: Tone }[]
}

export const staffFiguresOf = ({ summary }: BotPerformance) => [
  { label: 'Total Bots:', value: summary.total_bots },
  { label: 'Active:', value: summary.active_bots },
  { label: 'Overall P&L:', value: formatRupee(summary.total_pnl), tone: signTone(summary.total_pnl) },
]

export function cardsOf({ summary, totals }: BotPerformance): ReportCard[] {
  return [
    {
      label: 'Total P&L',
      value: formatRupee(summary.total_pnl),
      tone: signTone(summary.total_pnl),
      notes: wordFor(summary.total_pnl, 'Net profit', 'Net loss'),
    },
    {
      label: 'Total trades',
      value: formatNumber(totals.total_trades),
      notes: [{ text: `${formatNumber(totals.closed_trades)} closed` }],
    },
    {
      label: 'Win rate',
      value: rate(totals.win_rate),
      tone: botRateTone(totals.win_rate),
      notes: [{ text: `${formatNumber(totals.profitable_trades)}W / ${formatNumber(totals.loss_trades)}L` }],
    },
    {
      label: 'Avg P&L / trade',
      value: formatRupee(totals.avg_pnl_per_trade),
      tone: signTone(totals.avg_pnl_per_trade),
      notes: [{ text: 'Per trade' }],
    },
    {
      label: 'Profit factor',
      value: factor(totals.profit_factor),
      tone: factorTone(totals.profit_factor),
      notes: [
        { text: totals.profit_factor >= 1 ? 'Above break-even' : 'Below break-even' },
        { text: 'By bot', ownLine: true },
      ],
    },
    {
      label: 'Total investment',
      value: formatRupee(totals.total_investment),
      notes: [{ text: 'Capital deployed' }],
    },
  ]
}

export function staffCardsOf({ summary, totals }: BotPerformance): ReportCard[] {
  const wins = `${formatNumber(totals.profitable_trades)} Wins`
  const losses = `${formatNumber(totals.loss_trades)} Losses`
  return [
    {
      label: 'Total P&L',
      value: formatRupee(summary.total_pnl),
      tone: signTone(summary.total_pnl),
      notes: wordFor(summary.total_pnl, 'Net Profit', 'Net Loss'),
    },
    {
      label: 'Total Bots',
      value: formatNumber(summary.total_bots),
      notes: [{ icon: 'check_circle', text: `${formatNumber(summary.active_bots)} Active` }],
    },
    {
      label: 'Total Trades',
      value: formatNumber(totals.total_trades),
      notes: [{ icon: 'done_all', text: `${formatNumber(totals.closed_trades)} Closed` }],
    },
    {
      label: 'Overall Win Rate',
      value: rate(totals.win_rate),
      tone: botRateTone(totals.win_rate),
      notes: [{ icon: 'emoji_events', text: `${wins} / ${losses}` }],
    },
    {
      label: 'Avg P&L / Trade',
      value: formatRupee(totals.avg_pnl_per_trade),
      tone: signTone(totals.avg_pnl_per_trade),
      notes: [{ icon: 'calculate', text: 'Per trade average' }],
    },
    {
      label: 'Profit Factor',
      value: factor(totals.profit_factor),
      tone: factorTone(totals.profit_factor),
      notes: [
        { icon: 'balance', text: totals.profit_factor >= 1 ? 'Profitable' : 'Below Break-even' },
        { text: 'By bot', ownLine: true },
      ],
    },
  ]
}
