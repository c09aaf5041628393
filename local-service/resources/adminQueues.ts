import type { AdminQueueMethods } from '@/types/remote/admin/queues'
import type { AutoScaleConfig } from '@/types/queueWorkload'
import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { dayNumber, parseDay } from '../world/calendar'
import { groupBy } from '../world/groupBy'
import { alertsOf, KEPT_DAYS, toMetricPoint } from '../world/operations/alerts'
import { emptyQueue } from '../world/operations/backlog'
import { CURRENT_MACHINE, MACHINES, statsOf } from '../world/operations/machines'
import type { RunningProgram } from '../world/operations/operations'
import { scale, setWorkers, SUPERVISOR_TOLD } from '../world/operations/scaling'
import { programNamed } from '../world/operations/supervisor'
import { workloadOf } from '../world/operations/workload'
import type { World } from '../world/world'
import { pageOf, selected } from './lists'
import { staffOnly } from './staffOnly'

const between = (value: number | null, least: number, most: number) => value !== null && value >= least && value <= most

function adminQueueWorkersWorkload({ world, args }: Call<'all_machines'>) {
  if (!args.flag('all_machines')) return { data: workloadOf(world) }
  return {
    data: { current_machine: CURRENT_MACHINE.name, machines: MACHINES.map((machine) => workloadOf(world, machine)) },
  }
}

function adminQueueWorkersProgramUpdate({
  world,
  args,
}: Call<'program_key' | 'clear_override' | 'apply_supervisor' | 'instances' | 'memory_mb'>) {
  const program = programNamed(world, args.text('program_key') ?? '')
  if (!program || program.machine !== CURRENT_MACHINE.key) throw notFound('Program')
  const isCleared = args.flag('clear_override') ?? false
  const instances = args.number('instances')
  const memory_mb = args.number('memory_mb')
  check({
    instances: !isCleared && !between(instances, 1, 64) && 'Worker processes must be between 1 and 64.',
    memory_mb: !isCleared && !between(memory_mb, 256, 131_072) && 'The memory limit must be between 256 and 131072 MB.',
  })
  const isAsConfigured = instances === program.instances && memory_mb === program.memoryMb
  const override = { instances: instances ?? program.instances, memory_mb: memory_mb ?? program.memoryMb }
  setWorkers(world, program, isCleared || isAsConfigured ? null : override)
  return {
    data: { workload: workloadOf(world), ...(args.flag('apply_supervisor') && { supervisor: SUPERVISOR_TOLD }) },
  }
}

const onHere = ({ operations }: World) => operations.programs.filter(({ machine }) => machine === CURRENT_MACHINE.key)

function clear(world: World, programs: RunningProgram[], message: string) {
  for (const program of programs) emptyQueue(world, program)
  return { data: { workload: workloadOf(world), message } }
}

function adminQueueWorkersQueueClear({ world, args }: Call<'queue_name'>) {
  const program = onHere(world).find(({ queue }) => queue === args.text('queue_name'))
  if (!program) throw notFound('Queue')
  return clear(world, [program], `Queue '${program.queue}' cleared.`)
}

function adminQueueWorkerWorkloadAutoScaleConfigUpdate({ world, args }: Call<keyof AutoScaleConfig>) {
  const { autoScale } = world.operations
  const changes = Object.entries(autoScale).map(([name, value]) => {
    const key = name as keyof AutoScaleConfig
    return [key, typeof value === 'boolean' ? (args.flag(key) ?? value) : (args.number(key) ?? value)]
  })
  Object.assign(autoScale, Object.fromEntries(changes))
  return { data: { config: autoScale } }
}

const PERIODS: Record<string, number> = { '24h': 1, '3d': 3, '7d': 7 }

function adminQueueMonitorList({ world, args }: Call) {
  const alerts = alertsOf(world)
  const dayOf = ({ recorded_at }: { recorded_at: string | null }) => dayNumber(Date.parse(recorded_at ?? ''))
  const found = selected(alerts, args, {
    filters: {
      queue_name: ({ queue_name }, value) => queue_name === value,
      min_pending: ({ pending_count }, value) => Number(pending_count) >= Number(value),
      date_from: (alert, value) => dayOf(alert) >= parseDay(value),
      date_to: (alert, value) => dayOf(alert) <= parseDay(value),
    },
  })
  const { data: items, meta } = pageOf(found, args, 200)
  const charted = world.now() - (PERIODS[args.text('chart_period') ?? ''] ?? KEPT_DAYS) * 86_400_000
  const inOrder = found.toReversed()
  const todays = inOrder.filter((alert) => dayOf(alert) === dayNumber(world.now()))
  const peaks = groupBy(todays, ({ queue_name }) => queue_name).flatMap(([, own]) =>
    [...own].sort((one, other) => Number(other.pending_count) - Number(one.pending_count)).slice(0, 1),
  )
  return {
    data: {
      items,
      total: meta.total,
      chart_data: inOrder.filter(({ recorded_at }) => Date.parse(recorded_at ?? '') >= charted).map(toMetricPoint),
      daily_chart_data: todays.map(toMetricPoint).map(({ x, queue_name, pending }) => ({ x, queue_name, pending })),
      today_summary: peaks
        .sort((one, other) => Number(other.pending_count) - Number(one.pending_count))
        .map(({ queue_name, pending_count, recorded_at }) => ({ queue_name, pending_count, recorded_at })),
      available_queues: world.operations.programs.map(({ queue }) => queue),
    },
  }
}

export const adminQueues: Serves<'admin', keyof AdminQueueMethods> = staffOnly({
  adminQueueWorkersWorkload: { nested: adminQueueWorkersWorkload },
  adminQueueWorkersProgramUpdate: { nested: adminQueueWorkersProgramUpdate },
  adminQueueWorkersQueueClear: { nested: adminQueueWorkersQueueClear },
  adminQueueWorkersQueueClearAll: {
    nested: ({ world }: Call) => clear(world, onHere(world), 'All queues cleared.'),
  },
  adminQueueWorkerWorkloadAutoScaleConfig: { flat: ({ world }: Call) => ({ data: world.operations.autoScale }) },
  adminQueueWorkerWorkloadAutoScaleConfigUpdate: { nested: adminQueueWorkerWorkloadAutoScaleConfigUpdate },
  adminQueueWorkerWorkloadAutoScaleRun: {
    nested: ({ world, args }: Call<'dry_run'>) => ({ data: scale(world, args.flag('dry_run') ?? true) }),
  },
  adminQueueMonitorList: { flat: adminQueueMonitorList },
  machineStats: { flat: ({ world }: Call) => ({ data: statsOf(world, CURRENT_MACHINE) }) },
})
