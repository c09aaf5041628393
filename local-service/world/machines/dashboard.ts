import type { MachineSourceHistory, MachineSourceSnapshot, QueueSource } from '@/types/machineDashboard'
import { isoText } from '../calendar'
import { pendingAt, workersAt } from '../operations/backlog'
import { CURRENT_MACHINE, statsOf } from '../operations/machines'
import type { RunningProgram } from '../operations/operations'
import { processesOf, processPrefix } from '../operations/supervisor'
import { toQueueRow } from '../operations/workload'
import type { World } from '../world'

const MINUTE = 60_000
const POINTS = 48

export const programsOf = ({ operations }: World, source: QueueSource) =>
  operations.programs.filter((program) => program.machine === CURRENT_MACHINE.key && program.source === source)

export const snapshotOf = (world: World, source: QueueSource): MachineSourceSnapshot => ({
  machine: statsOf(world, CURRENT_MACHINE),
  queue: programsOf(world, source).map((program) => toQueueRow(world, program)),
  supervisor: programsOf(world, source).flatMap((program) => processesOf(world, program)),
})

/** The machine's load over the last hours. A long period has as many points as a short one. */
export function historyOf(world: World, source: QueueSource, hours: number): MachineSourceHistory {
  const step = (hours * 60 * MINUTE) / POINTS
  const last = Math.floor(world.now() / MINUTE) * MINUTE
  const times = Array.from({ length: POINTS }, (_, place) => last - (POINTS - 1 - place) * step)
  const seen = times.map((at) => ({ at, recorded_at: isoText(at), data: statsOf(world, CURRENT_MACHINE, at) }))
  return {
    machine: seen.map(({ recorded_at, data }) => ({ recorded_at, data })),
    ram: seen.map(({ recorded_at, data }) => ({ recorded_at, usage_percent: data.memory?.usagePercent })),
    pending_queues: seen.map(({ at, recorded_at }) => ({
      recorded_at,
      queues: Object.fromEntries(
        programsOf(world, source).map((program) => [program.queue, pendingAt(world, program, at)]),
      ),
    })),
  }
}

/** The program's log, with a line for each minute, oldest first. */
export function logOf(world: World, program: RunningProgram, lines: number): string {
  const last = Math.floor(world.now() / MINUTE) * MINUTE
  return Array.from({ length: lines }, (_, place) => {
    const at = last - (lines - 1 - place) * MINUTE
    const workers = workersAt(program, at)
    const pending = pendingAt(world, program, at)
    const state = workers ? `INFO: ${workers} working` : 'ERROR: no worker is up'
    return `[${isoText(at).slice(0, 19).replace('T', ' ')}] ${processPrefix(program)}.${state}, ${pending} jobs wait`
  }).join('\n')
}
