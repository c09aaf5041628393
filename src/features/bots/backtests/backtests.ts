import { failureBody } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { formatMoney, formatNumber, formatPercent, toNumber } from '@/shared/formats/formatters'
import { signTone, toneOf, type Tone } from '@/shared/formats/tones'
import type { BacktestResult, BacktestRun, BacktestTrade } from '@/types/backtest'
import type { Column } from '@/ui/columns'

export const isRunning = ({ status }: BacktestRun) => status === 0 || status === 1

export const amount = (value: unknown) => formatMoney(toNumber(value))
/** Writes a percentage, as of the frames applied or the trades won. */
export const share = (value: unknown) => formatPercent(value, { decimals: [0, 2] })
export const count = (value: unknown, decimals = 0) => formatNumber(toNumber(value), { decimals })

export const STATUSES: Record<string, { label: string; tone: Tone; icon?: string }> = {
  Running: { label: 'Running', tone: 'warn', icon: 'play_arrow' },
  Stopping: { label: 'Stopping', tone: 'warn', icon: 'hourglass_bottom' },
  Completed: { label: 'Completed', tone: 'profit' },
  Failed: { label: 'Failed', tone: 'loss' },
}

export const noResult = (): BacktestResult => ({
  trades: 0,
  closed: 0,
  open: 0,
  wins: 0,
  losses: 0,
  win_rate: 0,
  booked_pnl: 0,
  invested: 0,
})

export const botNames = ({ bots }: Pick<BacktestRun, 'bots'>): string =>
  recordsOf(bots)
    .map(({ name }) => name)
    .join(', ')

export function botsSummary({ bots }: Pick<BacktestRun, 'bots'>): string {
  const [first, ...others] = recordsOf(bots)
  if (!first) return '—'
  const name = first.name || 'Unnamed'
  return others.length ? `${name} +${others.length}` : name
}

/** Writes seconds as "1h 2m", below an hour as "1m 15s". */
export function durationText(value: unknown): string {
  if (value === null || value === undefined || value === '') return '—'
  const seconds = Math.max(0, Math.floor(toNumber(value)))
  const minutes = Math.floor(seconds / 60)
  if (minutes >= 60) return `${Math.floor(minutes / 60)}h ${minutes % 60}m`
  return `${minutes}m ${String(seconds % 60).padStart(2, '0')}s`
}

/** Returns the first fault that the service names, else its message for the whole request. */
export function refusalText(error: unknown, fallback: string): string {
  const { errors, message } = failureBody(error) ?? {}
  const [first] = Object.values(errors ?? {})
  return (first === undefined ? '' : String(first)) || message || fallback
}

export const RUN_COLUMNS: Column<BacktestRun>[] = [
  { name: 'market_date', label: 'Market date', sortable: true },
  { name: 'bots', label: 'Bots', value: botsSummary },
  { name: 'status', label: 'Status', value: ({ status_label }) => status_label, sortable: true },
  { name: 'progress', label: 'Progress', value: ({ progress }) => progress?.percent },
  { name: 'trades', label: 'Trades', value: ({ result }) => result?.trades, num: true },
  {
    name: 'booked_pnl',
    label: 'Booked P&L',
    decides: true,
    value: ({ result }) => result?.booked_pnl,
    format: (value, { result }) => (result ? amount(value) : '—'),
    tone: (value, { result }) => (result ? signTone(value) : undefined),
    num: true,
  },
  { name: 'duration_seconds', label: 'Duration', format: durationText, num: true },
]

const priceWay = ({ open_ltp, close_ltp, is_closed }: BacktestTrade) =>
  `${count(open_ltp, 2)} → ${is_closed ? count(close_ltp, 2) : '—'}`

function timeWay({ opened_at, closed_at, is_closed }: BacktestTrade): string {
  const opened = opened_at || '—'
  return is_closed ? `${opened} → ${closed_at ?? '—'}` : opened
}

export const TRADE_COLUMNS: Column<BacktestTrade>[] = [
  { name: 'id', label: '#', phone: false },
  {
    name: 'name',
    label: 'Contract',
    format: (name) => String(name || 'Unknown contract'),
    caption: ({ side, is_closed }) => `${side} · ${is_closed ? 'closed' : 'open'}`,
    isTitle: true,
  },
  { name: 'unit', label: 'Units', num: true },
  { name: 'invest', label: 'Invested', format: amount, num: true },
  { name: 'way', label: 'Open → Close', value: priceWay, num: true },
  {
    name: 'pnl',
    label: 'P&L',
    format: (pnl, { is_closed }) => (is_closed ? amount(pnl) : '—'),
    tone: (pnl, { is_closed }) => (is_closed && toNumber(pnl) ? toneOf(pnl) : undefined),
    num: true,
  },
  {
    name: 'holding_minutes',
    label: 'Held',
    format: (minutes) => (minutes === null || minutes === undefined ? '—' : `${String(minutes)}m`),
    num: true,
  },
  { name: 'time', label: 'Time', value: timeWay },
]
