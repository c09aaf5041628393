import { formatTime, toDate } from '@/shared/times'
import type { PlaygroundTrade } from '@/types/playground'
import type { Column } from '@/ui/columns'
import { amount } from './bots'

const DATE_FORM = {
  ...{ day: '2-digit', month: 'short' },
  ...{ hour: '2-digit', minute: '2-digit', second: '2-digit', hourCycle: 'h23' },
} as const

export const tradeColumns: Column<PlaygroundTrade>[] = [
  { name: 'id', label: 'ID', sortable: true },
  {
    name: 'status',
    label: 'Status',
    sortable: true,
    value: ({ is_trade_closed }) => (is_trade_closed ? 'Closed' : 'Open'),
  },
  { name: 'derivative_name', label: 'Instrument', sortable: true, isTitle: true },
  { name: 'open_ltp', label: 'Open LTP', num: true },
  { name: 'close_ltp', label: 'Close LTP', num: true },
  {
    name: 'pnl',
    label: 'PnL',
    num: true,
    sortable: true,
    value: ({ total_pnl }) => total_pnl,
    format: amount,
    tone: (_, { has_profit }) => (has_profit ? 'profit' : 'loss'),
  },
  {
    name: 'created_at',
    label: 'Created',
    sortable: true,
    value: ({ created_at }) => toDate(created_at)?.getTime(),
    format: (_, { created_at }) => formatTime(created_at, DATE_FORM),
  },
]
