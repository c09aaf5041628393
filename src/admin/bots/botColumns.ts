import { toNumber } from '@/shared/formats/formatters'
import { toneOf } from '@/shared/formats/tones'
import type { AdminBotRow } from '@/types/remote/admin/bots'
import type { Column } from '@/ui/columns'
import { compactMoney, netAmount, netPercent, winRateOf, winTone } from './figures'

function openTrades({ openTradeCount }: AdminBotRow): string | undefined {
  const open = toNumber(openTradeCount)
  return open > 0 ? `${open} open` : undefined
}

export const botColumns: Column<AdminBotRow>[] = [
  { name: 'name', label: 'Bot', sortable: true },
  { name: 'owner', label: 'Owner', phone: 'line' },
  {
    name: 'netProfitAndLoss',
    label: 'Net P&L',
    num: true,
    strong: true,
    sortable: 'totalPnL',
    hint: 'Sorting uses booked (closed-trade) P&L',
    format: netAmount,
    tone: (value) => toneOf(value),
    caption: ({ netProfitAndLossInPercentage }) => netPercent(netProfitAndLossInPercentage),
  },
  {
    name: 'winRate',
    label: 'Win Rate',
    num: true,
    sortable: true,
    value: winRateOf,
    format: (rate) => `${toNumber(rate).toFixed(1)}%`,
    tone: winTone,
    caption: ({ profitTradeCount, lossTradeCount }) => `${toNumber(profitTradeCount)}W / ${toNumber(lossTradeCount)}L`,
  },
  {
    name: 'tradeCount',
    label: 'Trades',
    num: true,
    sortable: 'totalTrades',
    format: (count) => String(toNumber(count)),
    caption: openTrades,
  },
  { name: 'totalInvest', label: 'Invested', num: true, format: compactMoney },
]
