import type { QueueWorkload } from '@/types/queueWorkload'
import { between, chance } from './random'
import type { World } from './world'

interface Queue {
  queue: string
  /** Jobs that wait at most. */
  busiest: number
  failed: number
}

const QUEUES: readonly Queue[] = [
  { queue: 'default', busiest: 12, failed: 0 },
  { queue: 'trades', busiest: 6, failed: 0 },
  { queue: 'market-feed', busiest: 4, failed: 0 },
  { queue: 'emails', busiest: 60, failed: 3 },
]
const ALERT = 45
const MINUTE = 60_000

export function queueWorkload({ seed, now }: World): QueueWorkload {
  const minute = Math.floor(now() / MINUTE)
  return {
    queues: QUEUES.map(({ queue, busiest, failed }, place) => {
      const pending = Math.floor(between(chance(seed, minute, place), 0, busiest))
      return { queue, pending, failed_jobs: failed, queue_monitor: { status: pending >= ALERT ? 'ALERT' : 'OK' } }
    }),
  }
}
