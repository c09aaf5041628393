import { toNumber } from '@/shared/formats/formatters'
import { toDate, type TimeLike } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import type { FeedQueueStatistics, FeedQueueStatus } from '@/types/marketFeed'

export const counted = (value: unknown) => toNumber(value).toLocaleString()

/** Writes "force-update" as "Force-Update" and "affected_records" as "Affected Records". */
export const titled = (key: string) =>
  key.replaceAll('_', ' ').replace(/(^|[\s-])\S/g, (letter) => letter.toUpperCase())

/** From how many seconds on an age is told in which unit. */
const AGES = [
  [86_400, 'd'],
  [3_600, 'h'],
  [60, 'm'],
  [10, 's'],
] as const

/** Tells how old a time is: "just now", "10s ago", "5m ago" or "40d ago". */
export function ageText(time: TimeLike, now = Date.now()): string {
  const date = toDate(time)
  if (!date) return '—'
  const seconds = Math.floor((now - date.getTime()) / 1000)
  const [size, unit] = AGES.find(([from]) => seconds >= from) ?? []
  if (!size) return 'just now'
  return `${Math.floor(unit === 's' ? seconds : seconds / size)}${unit} ago`
}

/** Counts the jobs of the feed's queue. The detailed figures come first, even where they are 0. */
export function waitingJobs(detailed: FeedQueueStatistics | null, brief: FeedQueueStatus | null) {
  const stats = detailed?.queues?.market_feed?.stats
  const own = brief?.queues?.market_feed
  return {
    pending: toNumber(stats?.pending ?? own?.pending ?? brief?.pending),
    failed: toNumber(stats?.failed_total ?? own?.failed ?? brief?.failed),
  }
}

export const pendingTone = (pending: number): Tone => (pending >= 100 ? 'loss' : pending > 0 ? 'warn' : 'neutral')

/** Tells how much of the calls that a token may make is spent, in percent. The tone warns when few are left. */
export function rateUse({ remaining, limit }: { remaining: unknown; limit: unknown }) {
  const left = toNumber(limit) > 0 ? toNumber(remaining) / toNumber(limit) : 0
  const tone: Tone = left > 0.5 ? 'profit' : left > 0.2 ? 'warn' : 'loss'
  return { spent: (1 - left) * 100, tone }
}
