import { formatNumber, formatRate, magnitude, money, toNumber } from '@/shared/formats/formatters'
import { rateTone, wholeSignTone, type Tone } from '@/shared/formats/tones'
import type { IncludedTrade, NeverInProfitTrade, RecentTradeRow, DailyTimelineRow } from '@/types/marketTradeReport'
import type { Column } from '@/ui/columns'
import type { MarketRow } from './figures'
import type { LogCoverage } from './quality'

const count = { num: true, format: magnitude.whole } as const
const muted = (): Tone => 'neutral'
const invested = { num: true, format: (value: unknown) => `₹${magnitude.whole(value)}`, tone: muted }
const signed = { num: true, format: money.signedWhole, tone: wholeSignTone } as const

export const marketColumns: Column<MarketRow>[] = [
  { name: 'label', label: 'Market' },
  { name: 'total_trades', label: 'Trades', ...count },
  { name: 'open_trades', label: 'Open', ...count, tone: muted },
  { name: 'profit_trades', label: 'W', ...count, tone: () => 'profit' },
  { name: 'loss_trades', label: 'L', ...count, tone: () => 'loss' },
  { name: 'win_rate', label: 'Win %', num: true, format: formatRate, tone: rateTone },
  {
    name: 'total_profit',
    label: 'Profit',
    num: true,
    format: (value) => `+₹${magnitude.whole(value)}`,
    tone: () => 'profit',
  },
  {
    name: 'total_loss',
    label: 'Loss',
    num: true,
    format: (value) => `−₹${magnitude.whole(value)}`,
    tone: () => 'loss',
  },
  { name: 'total_pnl', label: 'Net P&L', ...signed, strong: true },
]

export const coverageColumns: Column<LogCoverage>[] = [
  { name: 'label', label: '' },
  { name: 'crossed', label: 'Crossed', ...count },
  { name: 'logged', label: 'Logged', ...count },
  { name: 'missing', label: 'Missing', ...count, tone: () => 'warn' },
  { name: 'missRate', label: 'Miss %', num: true, format: formatRate },
]

export const dayColumns: Column<DailyTimelineRow>[] = [
  { name: 'label', label: 'Date' },
  { name: 'total_trades', label: 'Trades', ...count },
  { name: 'profit_trades', label: 'W', ...count, tone: () => 'profit' },
  { name: 'loss_trades', label: 'L', ...count, tone: () => 'loss' },
  {
    name: 'win_rate',
    label: 'Win %',
    num: true,
    format: (value, { total_trades }) => (toNumber(total_trades) > 0 ? `${Math.round(toNumber(value))}%` : '—'),
  },
  { name: 'ce_trades', label: 'CE', ...count },
  { name: 'pe_trades', label: 'PE', ...count },
  { name: 'total_invested', label: 'Invested', ...invested },
  { name: 'total_pnl', label: 'P&L', ...signed, strong: true },
  { name: 'cumulative_pnl', label: 'Cumulative', ...signed },
]

export const tradeColumn = {
  name: 'trade_id',
  label: 'Trade',
  format: (id: unknown) => `#${String(id ?? '—')}`,
  caption: ({ derivative_name }: { derivative_name: string }) => derivative_name,
  isTitle: true,
}

export const includedColumns: Column<IncludedTrade>[] = [
  tradeColumn,
  { name: 'market', label: 'Market' },
  { name: 'category', label: 'Stage' },
  { name: 'pnl', label: 'P&L', ...signed, strong: true },
]

function barRatioTone(ratio: unknown): Tone {
  if (ratio == null) return 'neutral'
  return toNumber(ratio) >= 1 ? 'profit' : 'warn'
}

export const neverColumns: Column<NeverInProfitTrade>[] = [
  tradeColumn,
  { name: 'bot_name', label: 'Bot' },
  { name: 'user_name', label: 'User' },
  { name: 'total_invest', label: 'Invested', ...invested },
  { name: 'max_registered_profit', label: 'Max profit', num: true, format: money.wholeAfter },
  { name: 'target_profit', label: 'Target', num: true, format: money.wholeAfter, tone: muted },
  {
    name: 'bar_ratio',
    label: 'Bar ratio',
    num: true,
    format: (value) => (value == null ? '—' : `${formatNumber(value, { decimals: 2 })}×`),
    tone: barRatioTone,
  },
  { name: 'closed_pnl', label: 'Closed P&L', ...signed, strong: true },
]

export const tradePath = ({ trade_id }: { trade_id: number }) => `/admin/trades/${trade_id}`
export const tradeName = ({ trade_id }: { trade_id: number }) => `Open trade ${trade_id}`

export const recentColumns: Column<RecentTradeRow>[] = [
  { name: 'created_at', label: 'Time', tone: muted },
  { ...tradeColumn, to: tradePath },
  { name: 'bot_name', label: 'Bot' },
  { name: 'user_name', label: 'User' },
  { name: 'invested', label: 'Invested', ...invested },
  { name: 'pnl', label: 'P&L', ...signed, strong: true },
  { name: 'is_closed', label: 'Status' },
  { name: 'user_id', label: 'Action' },
]
