import type { QueueAlertRecord, QueueMetricPoint } from '@/types/queueAlert'
import { isoText } from '../calendar'
import type { World } from '../world'
import { pendingAt, workersAt } from './backlog'
import { useOf } from './machines'
import type { RunningProgram } from './operations'
import { QUEUE_CONNECTION } from './workload'

const MINUTE = 60_000
const DAY = 1440 * MINUTE
/** How many days records are kept. */
export const KEPT_DAYS = 7

interface Look {
  program: RunningProgram
  at: number
  pending: number
}

/**
 * The monitor's records, latest first. It looks at each queue once a minute and keeps a record if too many jobs wait.
 */
function looksOf(world: World, from: number): Look[] {
  const looks: Look[] = []
  for (let at = Math.floor(world.now() / MINUTE) * MINUTE; at > from; at -= MINUTE) {
    for (const program of world.operations.programs) {
      const pending = pendingAt(world, program, at)
      if (pending > program.threshold) looks.push({ program, at, pending })
    }
  }
  return looks
}

export function alertsOf(world: World): QueueAlertRecord[] {
  return looksOf(world, world.now() - KEPT_DAYS * DAY).map(({ program, at, pending }) => ({
    id: (at / MINUTE) * 100 + world.operations.programs.indexOf(program),
    queue_name: program.queue,
    pending_count: pending,
    threshold: program.threshold,
    connection: QUEUE_CONNECTION,
    recorded_at: isoText(at),
    data: { worker_count: workersAt(program, at), memory_mb: useOf(world, program, at).memory_mb },
  }))
}

export const toMetricPoint = ({
  recorded_at,
  queue_name,
  pending_count,
  data,
}: QueueAlertRecord): QueueMetricPoint => ({
  x: recorded_at ?? '',
  queue_name,
  pending: pending_count,
  workers: data?.worker_count ?? 0,
  memory_mb: data?.memory_mb ?? 0,
})
