import { recordsOf } from '@/shared/answers/rows'
import type { TradeLog } from '@/types/tradeLog'
import {
  isTradeEventType,
  tradeEventLabel,
  tradeEventTone,
  type TradeEventTone,
  type TradeEventType,
} from './tradeEvents'

export interface TradeEventBadge {
  key: string
  label: string
  /** The tooltip, with line breaks. */
  title: string
  tone: Exclude<TradeEventTone, 'grey'> | 'neutral'
}

/** All that is recorded of a signal event, one fact in each line. */
export function eventTooltip(log: TradeLog): string {
  const count = Number(log.count ?? 1)
  const message = log.message?.trim()
  const hasMoment = Boolean(log.createdAtTime || log.createdAtDate)
  const lines = [
    log.type ? tradeEventLabel(log.type) : 'No signal type recorded',
    log.type && `Code: ${log.type}`,
    Number.isFinite(count) && count > 1 && `Count: ${count}`,
    log.id !== undefined && log.id !== null && `Log ID: ${log.id}`,
    log.createdAtTime && `Time: ${log.createdAtTime}`,
    log.createdAtDate && `Date: ${log.createdAtDate}`,
    !hasMoment && log.createdAt && `Recorded: ${log.createdAt}`,
    log.time && `Clock: ${log.time}`,
    message && `Message: ${message}`,
    log.marketVersion && `Market version: ${log.marketVersion}`,
  ]
  return lines.filter(Boolean).join('\n')
}

function abbreviation(type: string): string {
  if (type.length <= 4) return type
  const parts = type.split('_').filter(Boolean)
  const text = parts.length > 1 ? parts.map((part) => part[0]).join('') : (parts[0] ?? '')
  return text.slice(0, 4)
}

function badge(type: TradeEventType, { latest, count }: { latest: TradeLog; count: number }): TradeEventBadge {
  const label = abbreviation(type) + (count > 1 ? `×${count}` : '')
  const tone = tradeEventTone(type)
  return {
    key: `${latest.id ?? label}-${type}-${latest.createdAtTime || latest.createdAt || ''}`,
    label,
    title: eventTooltip({ ...latest, type, count }),
    tone: tone === 'grey' ? 'neutral' : tone,
  }
}

/** A trade's signal events as a few badges, one for each type, the newest type first. */
export function eventBadges(logs: TradeLog[] | null | undefined, { max = 4 } = {}): TradeEventBadge[] {
  const newestFirst = recordsOf(logs)
    .sort((one, other) => Number(one.id ?? 0) - Number(other.id ?? 0))
    .reverse()

  const groups = new Map<TradeEventType, { latest: TradeLog; count: number }>()
  for (const log of newestFirst) {
    const type = log.type?.toUpperCase() ?? ''
    if (!isTradeEventType(type)) continue
    const group = groups.get(type)
    if (group) group.count += 1
    else if (groups.size < max) groups.set(type, { latest: log, count: 1 })
  }
  return [...groups].map(([type, group]) => badge(type, group))
}
