import type { QueueWorkload } from './queueWorkload'

/** One part of the service, as its last check found it. */
export interface ServiceStatus {
  key: string
  name: string
  icon?: string | null
  /** Whether it is up. */
  status: boolean
  lastChecked?: string | null
  /** Such as "Just now". */
  lastCheckedHuman?: string | null
}

export interface ServiceStatusReport {
  services?: ServiceStatus[]
  checkedAt?: string | null
  /** Told to the staff alone. */
  queueWorkload?: Partial<QueueWorkload> | null
}
