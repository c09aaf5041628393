import type { Numeric } from './api'

/** A queue of background jobs. */
export interface QueueRow {
  queue: string
  /** Jobs that wait. */
  pending: Numeric
  failed_jobs: Numeric
  queue_monitor?: { status: 'OK' | 'ALERT' } | null
}

/** The queues of one machine. */
export interface QueueWorkload {
  queues: QueueRow[]
}
