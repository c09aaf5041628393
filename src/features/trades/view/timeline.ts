import { toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import type { TradeLog } from '@/types/tradeLog'
import { eventTime, logTimeText } from '../widgets/logs/eventTime'
import { logPnl, logRecord, logsOf, shareOfInvest } from '../widgets/logs/logRecord'

/** A step of a trade's story. */
export interface TradeTimelineEvent {
  type: string
  /** The event's time as the service wrote it. */
  time: string
  /** In epoch milliseconds; 0 when the time can't be read. */
  timestamp: number
  log: TradeLog
  pnl?: number
  pnlPercent?: number
  /** The option's price at the event. */
  currentRate?: number
}

export function timelineOf(trade: Trade, today: Date): TradeTimelineEvent[] {
  return logsOf(trade).map((log) => {
    const record = logRecord(log)
    const pnl = logPnl(record, trade)
    const rate = toNumber(record.currentRate, NaN)
    return {
      type: log.type ?? '',
      time: logTimeText(log),
      timestamp: eventTime(log, trade.openAtDate, today) ?? 0,
      log,
      pnl,
      pnlPercent: shareOfInvest(pnl, trade),
      currentRate: Number.isNaN(rate) ? undefined : rate,
    }
  })
}

/** Tells whether two logs are of the same event, also after the trade was loaded anew. */
export function isSameLog(one: TradeLog, other: TradeLog): boolean {
  if (one.id && other.id) return one.id === other.id
  return one.type === other.type && logTimeText(one) === logTimeText(other)
}
