import { toNumber } from '@/shared/formats/formatters'
import type { QueueRow } from '@/types/queueWorkload'
import { rowsOf } from '@/shared/answers/rows'

type Counted = Pick<QueueRow, 'pending' | 'failed_jobs' | 'queue_monitor'>

/** Counts the pending and the failed jobs of all queues, and the queues that are in alert. */
export function countQueues({ queues }: { queues?: readonly Counted[] }) {
  const rows = rowsOf(queues)
  const sumOf = (key: 'pending' | 'failed_jobs') => rows.reduce((sum, row) => sum + toNumber(row[key]), 0)
  const isAlarmed = ({ queue_monitor }: Counted) => queue_monitor?.status === 'ALERT'
  return { pending: sumOf('pending'), failed: sumOf('failed_jobs'), alerts: rows.filter(isAlarmed).length }
}

export type QueueCounts = ReturnType<typeof countQueues>
