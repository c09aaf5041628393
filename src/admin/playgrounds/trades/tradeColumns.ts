import { formatTime, toDate } from '@/shared/formats/times'
import type { PlaygroundTrade } from '@/types/playground'
import type { Column } from '@/ui/columns'
import { MOMENT } from '../moment'
import { amount } from './bots'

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
    format: (_, { created_at }) => formatTime(created_at, MOMENT, { own: true }),
  },
]
