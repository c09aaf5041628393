import { getMarketShortName, isMarketKey } from '@/shared/catalogues/markets'
import { parseServerTime } from '@/shared/formats/times'
import { toneOf, wholeTone, type Tone } from '@/shared/formats/tones'
import { toNumber } from '@/shared/formats/formatters'
import type { IncludedTrade, ReportedTrade } from '@/types/marketTradeReport'
import type { Column } from '@/ui/columns'
import { rupees } from './figures'

/** What both tables show of a trade. */
type Row = Pick<
  IncludedTrade,
  'trade_id' | 'user_id' | 'user_name' | 'bot_id' | 'bot_name' | 'derivative_name' | 'pnl' | 'created_at'
>

const trade: Column<Row> = {
  name: 'trade_id',
  label: 'Trade',
  format: (id) => `#${String(id ?? '—')}`,
  to: ({ trade_id }) => `/trades/${trade_id}`,
  sortable: true,
}
const people: Column<Row>[] = [
  {
    name: 'user_name',
    label: 'User',
    to: ({ user_id }) => (user_id ? `/admin/users/${user_id}` : undefined),
    sortable: true,
  },
  {
    name: 'bot_name',
    label: 'Bot',
    to: ({ bot_id }) => (bot_id ? `/admin/bots/${bot_id}` : undefined),
    sortable: true,
  },
  { name: 'derivative_name', label: 'Derivative', sortable: true, phone: 'line' },
]
const pnl: Column<Row> = {
  name: 'pnl',
  label: 'P&L',
  num: true,
  sortable: true,
  decides: true,
  format: rupees,
  tone: wholeTone,
}
/** The column sorts by time, but shows the text that the service has written. */
const created: Column<Row> = {
  name: 'created_at',
  label: 'Created',
  whole: true,
  value: ({ created_at }) => parseServerTime(created_at)?.getTime(),
  format: (_, { created_at }) => created_at || '—',
  sortable: true,
}

export const includedColumns: Column<IncludedTrade>[] = [
  trade,
  ...people,
  pnl,
  { name: 'category', label: 'Category', sortable: true, decides: true },
  created,
]

export const tradeColumns: Column<ReportedTrade>[] = [
  trade,
  { name: 'market_label', label: 'Market', sortable: true },
  ...people,
  { name: 'side', label: 'Side', sortable: true },
  { name: 'invested', label: 'Invested', num: true, format: rupees, sortable: true },
  pnl,
  created,
]

const RESULT_WORDS: Partial<Record<Tone, string>> = { profit: 'Profit', loss: 'Loss' }

export function resultOf(value: unknown): { word: string; tone: Tone } {
  const tone = toneOf(toNumber(value))
  return { word: RESULT_WORDS[tone] ?? 'Flat', tone }
}

/** Finds a market's short name. An unknown market is called "OTH". */
export function marketShort({ market, market_short }: Pick<ReportedTrade, 'market' | 'market_short'>): string {
  if (market_short) return market_short
  const word = (market ?? '').trim().toLowerCase()
  if (word === 'fusion') return 'FUS'
  const key = word === 'nifty' ? 'nifty_50' : word
  return isMarketKey(key) ? getMarketShortName(key) : 'OTH'
}

const SIDE_LOOKS: Partial<Record<string, Tone>> = { buy: 'info', sell: 'warn' }
export const sideTone = (side?: string | null): Tone => SIDE_LOOKS[(side ?? '').trim().toLowerCase()] ?? 'neutral'
