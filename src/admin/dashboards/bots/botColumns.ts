import { magnitude, money } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { Bot } from '@/types/bot'
import type { Column } from '@/ui/columns'
import { botName } from '@/shared/formats/botName'

export const botColumns: Column<Bot>[] = [
  {
    name: 'name',
    label: 'Bot',
    sortable: true,
    format: (_, bot) => botName(bot),
    to: ({ id }) => `/admin/bots/${id}`,
  },
  { name: 'botTypeName', label: 'Type', sortable: true },
  { name: 'status', label: 'Status' },
  { name: 'isLive', label: 'Mode' },
  { name: 'isInSafeMode', label: 'Safe Mode' },
  { name: 'tradeCount', label: 'Trades', num: true, align: 'center', sortable: true },
  {
    name: 'netProfitAndLoss',
    label: 'P&L',
    num: true,
    strong: true,
    sortable: true,
    format: money.signedFine,
    tone: signTone,
  },
  { name: 'openTradeCount', label: 'Open', num: true, align: 'center', sortable: true, format: magnitude.fine },
]
