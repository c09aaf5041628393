import { toNumber } from '@/shared/formats/formatters'
import { toneOf } from '@/shared/formats/tones'
import type { StrategyPerformance, StrategySummary } from '@/types/strategyDashboard'
import type { Column } from '@/ui/columns'
import type { Marker } from '../widgets/HeadMarkers.vue'
import type { Metric } from '../widgets/MetricStrip.vue'
import { gain, loss, type Phrase } from '../widgets/phrases'
import { asSent, formatCompactCount, formatRupeesCompact, percent, winTone } from './formats'

type Summary = Partial<StrategySummary>

export const markersOf = (summary: Summary): (Marker | false)[] => [
  { value: `${percent(summary.winRate)} Win Rate`, tone: winTone(summary.winRate) },
  { value: `${asSent(summary.totalStrategies)} Active Strategies` },
  toNumber(summary.inactiveStrategies) > 0 && { value: `${asSent(summary.inactiveStrategies)} Inactive` },
]

export const headlineOf = (summary: Summary): Metric[] => [
  {
    label: 'Strategies',
    icon: 'account_tree',
    value: asSent(summary.totalStrategies),
    lines: [[`${asSent(summary.totalBots)} bots`, '·', `${asSent(summary.totalUsers)} users`]],
  },
  {
    label: 'Trades',
    icon: 'swap_horiz',
    value: formatCompactCount(summary.totalTrades),
    lines: [
      [
        gain(formatCompactCount(summary.profitTrades)),
        'W ·',
        loss(formatCompactCount(summary.lossTrades)),
        `L · ${formatCompactCount(summary.breakevenTrades)} BE`,
      ],
    ],
  },
  {
    label: 'Net P&L',
    icon: 'account_balance',
    value: formatRupeesCompact(summary.totalPnl),
    tone: toneOf(summary.totalPnl),
    lines: [
      [
        gain(formatRupeesCompact(summary.totalProfit)),
        'profit ·',
        loss(formatRupeesCompact(summary.totalLoss)),
        'loss',
      ],
    ],
  },
  {
    label: 'Total Invested',
    icon: 'savings',
    value: formatRupeesCompact(summary.totalInvest),
    lines: [[`${asSent(summary.totalTrades)} trades ·`, gain(percent(summary.winRate)), 'win rate']],
  },
]

const count = { num: true, format: asSent }
const amount = { num: true, format: formatRupeesCompact }
const muted = () => 'neutral' as const

export const strategyColumns: Column<StrategyPerformance>[] = [
  { name: 'name', label: 'Strategy' },
  { name: 'totalTrades', label: 'Trades', ...count, strong: true, sortable: true },
  { name: 'profitTrades', label: 'W', ...count, tone: () => 'profit' },
  { name: 'lossTrades', label: 'L', ...count, tone: () => 'loss' },
  { name: 'breakevenTrades', label: 'BE', ...count, tone: muted },
  { name: 'winRate', label: 'Win %', num: true, format: percent, tone: winTone, sortable: true },
  { name: 'totalProfit', label: 'Profit', ...amount, tone: () => 'profit' },
  { name: 'totalLoss', label: 'Loss', ...amount, tone: () => 'loss' },
  { name: 'totalPnl', label: 'Net P&L', ...amount, tone: toneOf, strong: true, sortable: true },
  { name: 'avgPnlPerTrade', label: 'Avg/Trade', ...amount, tone: toneOf, sortable: true },
  { name: 'totalBots', label: 'Bots', ...count, tone: muted },
  { name: 'totalUsers', label: 'Users', ...count, tone: muted },
]

const SHOWN_WHEN_INACTIVE = ['name', 'totalTrades', 'winRate', 'totalPnl', 'totalBots', 'totalUsers']

/** The columns of strategies without trades. They have no tones: nothing about such a strategy is good or bad. */
export const inactiveColumns = strategyColumns
  .filter(({ name }) => SHOWN_WHEN_INACTIVE.includes(name))
  .map(({ name, label, num, format }): Column<StrategyPerformance> => ({ name, label, num, format }))

export function averagePerTrade({ totalPnl, totalTrades }: Summary): number {
  const trades = toNumber(totalTrades)
  return trades > 0 ? Math.round((toNumber(totalPnl) / trades) * 100) / 100 : 0
}

/** The last line of the table of strategies, by column. */
export function totalsOf(summary: Summary): Record<string, Phrase> {
  const signed = (value: unknown) => ({ text: formatRupeesCompact(value), tone: toneOf(value) })
  return {
    name: 'Total',
    totalTrades: asSent(summary.totalTrades),
    profitTrades: gain(asSent(summary.profitTrades)),
    lossTrades: loss(asSent(summary.lossTrades)),
    breakevenTrades: asSent(summary.breakevenTrades),
    winRate: percent(summary.winRate),
    totalProfit: gain(formatRupeesCompact(summary.totalProfit)),
    totalLoss: loss(formatRupeesCompact(summary.totalLoss)),
    totalPnl: signed(summary.totalPnl),
    avgPnlPerTrade: signed(averagePerTrade(summary)),
    totalBots: asSent(summary.totalBots),
    totalUsers: asSent(summary.totalUsers),
  }
}
