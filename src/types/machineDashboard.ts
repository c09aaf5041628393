import type { Numeric } from './api'
import type { MachineStats } from './machine'
import type { QueueRow } from './queueWorkload'
import type { SupervisorProcess } from './supervisor'

/** The two parts of the service that have queues of their own. */
export type QueueSource = 'hub' | 'market'

export interface MachineSourceSnapshot {
  machine?: MachineStats | null
  queue?: QueueRow[] | null
  supervisor?: SupervisorProcess[] | null
}

export type MachineDashboardSnapshot = Partial<Record<QueueSource, MachineSourceSnapshot | null>> & {
  timestamp?: string | null
}

interface Recorded {
  recorded_at: string
}

export interface MachineSourceHistory {
  machine?: (Recorded & { data?: MachineStats | null })[]
  ram?: (Recorded & { usage_percent?: Numeric | null })[]
  /** The number of waiting jobs, by queue. */
  pending_queues?: (Recorded & { queues?: Record<string, Numeric> | null })[]
}

export interface MachineDashboardHistory {
  history?: Partial<Record<QueueSource, MachineSourceHistory | null>> | null
}
