import { toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import { clockSeconds } from '../../widgets/logs/eventTime'
import { logRecord, logsOf, orderPnl } from '../../widgets/logs/logRecord'

const MOST = 6

type EventTone = 'open' | 'close' | 'profit' | 'loss' | 'hit' | 'warn' | 'none'

/** The text and the tone of each type of event on a card, and the colour of its mark on the price path. */
const EVENTS: Partial<Record<string, readonly [label: string, tone: EventTone, mark?: string]>> = {
  OPEN: ['Opened', 'open', '#3b82f6'],
  CLOSE: ['Closed', 'close', '#8b5cf6'],
  IN_PROFIT: ['In profit', 'profit', '#22c55e'],
  IN_LOSS: ['In loss', 'loss', '#ef4444'],
  HALF_PROFIT_CROSSED: ['50% profit', 'hit', '#22c55e'],
  TARGET_PROFIT_CROSSED: ['Target hit', 'hit', '#22c55e'],
  LOSING_PROFIT: ['Losing profit', 'warn', '#f59e0b'],
  CONTINUE_LOSS: ['Loss continues', 'loss', '#ef4444'],
  OPPOSITE_TRADE: ['Opposite hit', 'hit', '#22c55e'],
  STOP_LOSS: ['Stop loss', 'loss', '#ef4444'],
  BOOK_PROFIT: ['Profit booked', 'hit', '#22c55e'],
  HIGHEST_HIT: ['High hit', 'hit'],
  LOWEST_HIT: ['Low hit', 'loss'],
  FIRST_PROFIT_REACHED: ['First profit', 'none'],
  FIRST_LOSS_REACHED: ['First loss', 'none'],
}

const lookOf = (type: string) => (Object.hasOwn(EVENTS, type) ? EVENTS[type] : undefined)

export interface ReelEvent {
  label: string
  tone: EventTone
  mark: string
  time: string
  /** The moment, from 0 for the trade's opening to 1 for its close. */
  progress: number
  pnl?: number
}

export const clockMinutes = (text?: string | null): number => Math.floor((clockSeconds(text) ?? 0) / 60)

/** Tells when a trade opened, in minutes since midnight, and how many minutes it lasted. An open trade ends now. */
export function daySpan({ openAtTime, closedAtTime, holdingInMinutes }: Trade): { open: number; length: number } {
  const open = clockMinutes(openAtTime)
  return { open, length: closedAtTime ? clockMinutes(closedAtTime) - open : toNumber(holdingInMinutes) }
}

/** The last events of a trade, oldest first. */
export function reelEvents(trade: Trade): ReelEvent[] {
  const { open, length } = daySpan(trade)
  return logsOf(trade)
    .map((log) => {
      const type = log.type ?? ''
      const [label, tone, mark = '#8b949e'] = lookOf(type) ?? [type, 'none' as const]
      const time = log.createdAtTime || log.time || ''
      const progress = Math.min(1, Math.max(0, (clockMinutes(time) - open) / (length || 1)))
      const pnl = orderPnl(logRecord(log, { unwrapClose: true }), { first: 'closeOrder' })
      return { label, tone, mark, time, progress, pnl }
    })
    .sort((one, other) => one.progress - other.progress)
    .slice(-MOST)
}
