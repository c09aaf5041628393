import type { QueueWorkload } from './queueWorkload'

/** One part of the service, with the result of its last check. */
export interface ServiceStatus {
  key: string
  name: string
  icon?: string | null
  /** Whether this part is running. */
  status: boolean
  lastChecked?: string | null
  /** Such as "Just now". */
  lastCheckedHuman?: string | null
}

export interface ServiceStatusReport {
  services?: ServiceStatus[]
  checkedAt?: string | null
  /** Sent only to staff. */
  queueWorkload?: Partial<QueueWorkload> | null
}
