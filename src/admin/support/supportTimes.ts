import { toDate } from '@/shared/formats/times'

const DAY = { month: 'short', day: 'numeric' } as const

/** Tells how long somebody has waited, in few letters: "now", "5m", "3h", and from a day on the date. */
export function waitedSince(time: string | null | undefined, now: Date): string {
  const date = toDate(time)
  if (!date) return ''
  const minutes = Math.floor((now.getTime() - date.getTime()) / 60_000)
  if (minutes < 1) return 'now'
  if (minutes < 60) return `${minutes}m`
  return minutes < 24 * 60 ? `${Math.floor(minutes / 60)}h` : date.toLocaleDateString([], DAY)
}
