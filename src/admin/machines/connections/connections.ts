import { percentOf, toNumber } from '@/shared/formats/formatters'
import { formatTime, toDate, type TimeLike } from '@/shared/formats/times'
import { gradeOf, type Tone } from '@/shared/formats/tones'
import type { ConnectionStats, PeerConnection } from '@/types/machineConnection'

export const CONNECTION_TYPES: { key: string; label: string; icon: string }[] = [
  { key: 'hub', label: 'Hub', icon: 'dns' },
  { key: 'hub_market', label: 'Hub + Market', icon: 'dns' },
  { key: 'market', label: 'Market', icon: 'storage' },
  { key: 'trader', label: 'Trader', icon: 'computer' },
]

export function typeOf(key = '') {
  const known = CONNECTION_TYPES.find((type) => type.key === key)
  return { label: known?.label ?? key, icon: known?.icon ?? 'circle' }
}

const TYPE_TONES: Partial<Record<string, Tone>> = { hub: 'accent', market: 'info', trader: 'warn' }
export const typeTone = (type = ''): Tone => TYPE_TONES[type] ?? 'neutral'

const STATUS_TONES: Partial<Record<string, Tone>> = { connected: 'profit', reconnecting: 'warn' }
export const statusTone = (status = ''): Tone => STATUS_TONES[status] ?? 'neutral'

export const messagesOf = ({ messages_sent, messages_received }: PeerConnection) =>
  toNumber(messages_sent) + toNumber(messages_received)

/**
 * Adds up the messages of all connections, in total and by type. The types come in the order in which they first occur.
 */
export function activityOf(connections: readonly PeerConnection[]) {
  const sums = new Map<string, { sent: number; received: number }>()
  const total = { sent: 0, received: 0 }
  for (const connection of connections) {
    const type = connection.type || 'unknown'
    const own = sums.get(type) ?? { sent: 0, received: 0 }
    sums.set(type, own)
    for (const sum of [own, total]) {
      sum.sent += toNumber(connection.messages_sent)
      sum.received += toNumber(connection.messages_received)
    }
  }
  return { ...total, active: connections.filter(({ status }) => status === 'connected').length, byType: [...sums] }
}

/** Tells how many machines of a type are connected, by the service's own counts. */
export function healthOf(type: string, { by_type, connected_by_type }: Partial<ConnectionStats>) {
  const connected = connected_by_type?.[type] ?? 0
  const total = by_type?.[type] ?? 0
  const percent = Math.round(percentOf(connected, total))
  const tone = gradeOf(percent, [
    [80, 'profit'],
    [50, 'warn'],
    [-Infinity, 'loss'],
  ] as const)
  return { connected, total, percent, tone }
}

interface Age {
  seconds: number
  minutes: number
  hours: number
  days: number
}

function ageOf(time: TimeLike, now: number): Age | null {
  const date = toDate(time)
  if (!date) return null
  const seconds = Math.floor((now - date.getTime()) / 1000)
  const minutes = Math.floor(seconds / 60)
  const hours = Math.floor(minutes / 60)
  return { seconds, minutes, hours, days: Math.floor(hours / 24) }
}

const TWO = '2-digit'
/** Writes a moment as "14/03, 09:05:07 pm". */
export const momentText = (time: TimeLike) =>
  formatTime(time, { day: TWO, month: TWO, hour: TWO, minute: TWO, second: TWO }, { own: true })

/** Tells how long ago a time was: "just now", "12s ago", "5m ago", "3h ago" or "6d ago". */
export function agoText(time: TimeLike, now: number): string {
  const age = ageOf(time, now)
  if (!age) return '—'
  const { seconds, minutes, hours, days } = age
  if (seconds < 5) return 'just now'
  if (seconds < 60) return `${seconds}s ago`
  if (minutes < 60) return `${minutes}m ago`
  return hours < 24 ? `${hours}h ago` : `${days}d ago`
}

/** Like `agoText`, for narrow columns: "now", "12s". A time that is a day old or older is written as a date. */
export function shortAgoText(time: TimeLike, now: number): string {
  const age = ageOf(time, now)
  if (age && age.hours >= 24) return momentText(time)
  return agoText(time, now).replace('just ', '').replace(' ago', '')
}

/** Tells how long something has lasted: "1d 0h", "2h 5m", "3m 20s" or "45s". */
export function durationText(since: TimeLike, now: number): string {
  const age = ageOf(since, now)
  if (!age || age.seconds < 0) return '—'
  const { seconds, minutes, hours, days } = age
  if (days) return `${days}d ${hours % 24}h`
  if (hours) return `${hours}h ${minutes % 60}m`
  return minutes ? `${minutes}m ${seconds % 60}s` : `${seconds}s`
}

/** Tells for how long a connection has been silent. A lost connection has no such time. */
export function inactiveText({ status, last_activity_at }: PeerConnection, now: number): string {
  const age = status === 'connected' ? ageOf(last_activity_at, now) : null
  if (!age) return '—'
  if (age.seconds < 10) return 'Active'
  return age.seconds < 60 ? `${age.seconds}s` : `${age.minutes}m`
}
