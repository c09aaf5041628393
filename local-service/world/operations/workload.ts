import type { QueueRow, QueueWorkload } from '@/types/queueWorkload'
import { serverTimeText } from '../calendar'
import type { World } from '../world'
import { pendingAt, takenOf } from './backlog'
import { CURRENT_MACHINE, useOf, type Machine } from './machines'
import type { RunningProgram } from './operations'
import { instancesOf, isUp, processPrefix } from './supervisor'

export function toQueueRow(world: World, program: RunningProgram): QueueRow {
  const { key, name, queue, instances, memoryMb, override, failedJobs, threshold } = program
  const pending = pendingAt(world, program, world.now())
  const reserved = takenOf(world, program)
  return {
    queue,
    program_key: key,
    program_name: name,
    log_prefix: processPrefix(program),
    supervisor_program: processPrefix(program),
    pending,
    reserved,
    delayed: 0,
    total: pending + reserved,
    failed_jobs: failedJobs,
    configured_worker_instances: instances,
    worker_config: {
      baseline_instances: instances,
      effective_instances: instancesOf(program),
      baseline_memory_mb: memoryMb,
      effective_memory_mb: override?.memory_mb ?? memoryMb,
      override,
    },
    process_metrics: useOf(world, program),
    queue_monitor: { status: pending > threshold ? 'ALERT' : 'OK', pending, reserved },
    status: isUp(world, program),
    lastChecked: serverTimeText(world.now()),
    lastCheckedHuman: 'Just now',
  }
}

export const QUEUE_CONNECTION = 'redis'

export const workloadOf = (world: World, machine: Machine = CURRENT_MACHINE): QueueWorkload => ({
  machine: machine.name,
  is_current: machine === CURRENT_MACHINE,
  queue_connection: QUEUE_CONNECTION,
  supervisor_ini_path: 'storage/app/supervisor/workers.ini',
  supervisor_ini_dir_writable: true,
  queues: world.operations.programs
    .filter((program) => program.machine === machine.key)
    .map((program) => toQueueRow(world, program)),
  autoscale: { enabled: world.operations.autoScale.enabled },
})
