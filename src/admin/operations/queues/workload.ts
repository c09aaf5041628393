import { isRecord } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { QueueRow, QueueWorkload } from '@/types/queueWorkload'
import { workersOf } from '../widgets/queueFigures'

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** Reads a machine's queues from an answer, and completes what is missing there. */
function readWorkload(answer: Partial<QueueWorkload>): QueueWorkload {
  const { supervisor_ini_dir_writable: isWritable, queues } = answer
  return {
    machine: textOf(answer.machine),
    queue_connection: textOf(answer.queue_connection),
    supervisor_ini_path: textOf(answer.supervisor_ini_path),
    supervisor_ini_dir_writable: typeof isWritable === 'boolean' ? isWritable : undefined,
    is_current: Boolean(answer.is_current),
    queues: Array.isArray(queues) ? queues : [],
  }
}

export interface Workloads {
  /** The name of the machine that answers. */
  current: string
  machines: QueueWorkload[]
}

/** Reads an answer about one machine or about all. Of two machines with the same name, the first counts. */
export function readWorkloads(answer: unknown): Workloads {
  if (!isRecord(answer)) return { current: '', machines: [] }
  const { current_machine, machines } = answer
  const read = (Array.isArray(machines) ? machines.filter(isRecord) : [answer]).map(readWorkload)
  const isFirst = ({ machine }: QueueWorkload, place: number) =>
    read.findIndex((other) => other.machine === machine) === place
  return { current: textOf(current_machine), machines: read.filter(isFirst) }
}

/** Puts an action's answer in the place of the machine that answers. What the answer leaves out stays as it was. */
export function withAnswer({ current, machines }: Workloads, answer: unknown): Workloads {
  if (!isRecord(answer)) return { current, machines }
  const changed = machines.find(({ is_current }) => is_current)
  return {
    current,
    machines: machines.map((machine) =>
      machine === changed
        ? readWorkload({ ...machine, ...answer, machine: machine.machine, is_current: true })
        : machine,
    ),
  }
}

export function totalsOf({ queues }: QueueWorkload) {
  const sum = (valueOf: (row: QueueRow) => unknown) => queues.reduce((total, row) => total + toNumber(valueOf(row)), 0)
  return {
    queues: queues.length,
    pending: sum(({ pending }) => pending),
    workers: sum(workersOf),
    failed: sum(({ failed_jobs }) => failed_jobs),
    cpu: sum(({ process_metrics }) => process_metrics?.cpu_percent),
    memory: sum(({ process_metrics }) => process_metrics?.memory_mb),
  }
}

type Scale = { kind: 'instances-up' | 'instances-down'; delta: number } | { kind: 'memory-only' }

const isKnown = (value: unknown) => value !== undefined && value !== null

/** Tells how a program differs from its configuration; null when it doesn't. */
export function scaleOf(row: QueueRow): Scale | null {
  const config = row.worker_config
  if (!config) return null
  const baseline = toNumber(config.baseline_instances, NaN)
  const effective = toNumber(workersOf(row), NaN)
  if (Number.isNaN(baseline) || Number.isNaN(effective)) return null
  if (effective > baseline) return { kind: 'instances-up', delta: effective - baseline }
  if (effective < baseline) return { kind: 'instances-down', delta: baseline - effective }
  return hasOtherMemory(row) ? { kind: 'memory-only' } : null
}

export function hasOtherMemory({ worker_config }: QueueRow): boolean {
  const { baseline_memory_mb: baseline, effective_memory_mb: effective } = worker_config ?? {}
  return isKnown(baseline) && isKnown(effective) && toNumber(baseline) !== toNumber(effective)
}
