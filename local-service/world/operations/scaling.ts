import type { AutoScaleRunResult } from '@/types/queueWorkload'
import type { World } from '../world'
import { goOn, pendingAt } from './backlog'
import { CURRENT_MACHINE } from './machines'
import type { RunningProgram } from './operations'
import { instancesOf, isUp } from './supervisor'

const MINUTE = 60_000

/** Sets the number of a program's workers and the memory that each may use. Null goes back to the configuration. */
export function setWorkers(world: World, program: RunningProgram, override: RunningProgram['override']): void {
  program.override = override
  if (isUp(world, program)) goOn(world, program, { workers: instancesOf(program) })
}

function wantedFor(world: World, program: RunningProgram): NonNullable<RunningProgram['override']> {
  const { autoScale } = world.operations
  const { pending_per_worker_target: each, max_instances_cap: most, memory_step_mb, memory_max_mb } = autoScale
  const instances = Math.min(most, Math.max(1, Math.ceil(pendingAt(world, program, world.now()) / each)))
  const steps = autoScale.scale_memory ? Math.max(0, instances - program.instances) : 0
  const memory_mb = Math.max(program.memoryMb, Math.min(memory_max_mb, program.memoryMb + steps * memory_step_mb))
  return { instances, memory_mb }
}

/** Adapts the number of workers to the waiting jobs. */
export function scale(world: World, isDry: boolean): AutoScaleRunResult {
  const { programs, autoScale, scaledAt } = world.operations
  if (!autoScale.enabled) return { ran: false, dry_run: isDry, changes: [] }
  const isRested = ({ key }: RunningProgram) =>
    world.now() - (scaledAt.get(key) ?? -Infinity) >= autoScale.cooldown_seconds * 1000
  const changes = programs
    .filter((program) => program.machine === CURRENT_MACHINE.key && isUp(world, program) && isRested(program))
    .map((program) => ({ program, from: instancesOf(program), to: wantedFor(world, program) }))
    .filter(({ from, to }) => from !== to.instances)
  for (const { program, to } of isDry ? [] : changes) {
    setWorkers(world, program, to)
    scaledAt.set(program.key, world.now())
  }
  return {
    ran: true,
    dry_run: isDry,
    changes: changes.map(({ program, from, to }) => ({ program_key: program.key, from, to: to.instances })),
    ...(!isDry && changes.length && autoScale.apply_supervisor && { supervisor: SUPERVISOR_TOLD }),
  }
}

export const SUPERVISOR_TOLD = { ok: true, message: 'Supervisor has read the new configuration.' }

/** Runs the scaling every minute while it is switched on. */
export function keepScaling(world: World): void {
  world.later(MINUTE, () => {
    scale(world, false)
    keepScaling(world)
  })
}
