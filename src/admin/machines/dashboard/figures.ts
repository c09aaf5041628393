import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { MachineStats } from '@/types/machine'
import type { MachineSourceHistory, MachineSourceSnapshot, QueueSource } from '@/types/machineDashboard'
import type { QueueRow } from '@/types/queueWorkload'
import type { SupervisorProcess } from '@/types/supervisor'
import { workersOf } from '../../operations/widgets/queueFigures'

export interface QueueSummary {
  pending: number
  failed: number
  workers: number
}

/** One of the two parts of the service, hub or market, with what the screen shows of it. */
export interface MachineSource {
  source: QueueSource
  title: string
  machine: MachineStats | null
  queues: readonly QueueRow[]
  summary: QueueSummary | null
  /** Null when the service sent nothing about processes. */
  supervisor: readonly SupervisorProcess[] | null
  /** Whether there are processes and all of them run. */
  isActive: boolean
  history: MachineSourceHistory
}

/** The share of the processors in use, in percent, from which the screen warns. */
export const CPU_WARNING = 75

const SOURCES = [
  { source: 'hub', title: 'Hub' },
  { source: 'market', title: 'Market' },
] as const

function summaryOf(queue: unknown): QueueSummary | null {
  if (!Array.isArray(queue)) return null
  const rows: QueueRow[] = queue
  const sum = (valueOf: (row: QueueRow) => unknown) => rows.reduce((total, row) => total + toNumber(valueOf(row)), 0)
  return { pending: sum((row) => row.pending), failed: sum((row) => row.failed_jobs), workers: sum(workersOf) }
}

export const isRunning = ({ status }: SupervisorProcess) => status === 'RUNNING'

export function readSources(
  snapshot: Partial<Record<QueueSource, MachineSourceSnapshot | null>>,
  history: Partial<Record<QueueSource, MachineSourceHistory | null>>,
): MachineSource[] {
  return SOURCES.map(({ source, title }) => {
    const { machine, queue, supervisor } = snapshot[source] ?? {}
    return {
      source,
      title,
      machine: machine ?? null,
      supervisor: supervisor ?? null,
      queues: Array.isArray(queue) ? queue : [],
      summary: summaryOf(queue),
      history: history[source] ?? {},
      isActive: recordsOf(supervisor).length > 0 && recordsOf(supervisor).every(isRunning),
    }
  })
}

/** The name under which a row's queue is flushed. */
export const queueName = ({ queue, program_key }: Partial<QueueRow>) => queue || program_key || ''

/** The text that the names of a row's processes begin with. */
export const programName = ({ supervisor_program, program_key }: Partial<QueueRow>) =>
  supervisor_program || program_key || ''
