import type { SupervisorProcess } from '@/types/supervisor'
import type { World } from '../world'
import { goOn, workersAt } from './backlog'
import { CURRENT_MACHINE, MACHINES, startedAt, uptimeText } from './machines'
import type { RunningProgram } from './operations'
import type { Duty, ProgramKey } from './programs'

export const programNamed = ({ operations }: World, key: string | ProgramKey) =>
  operations.programs.find((program) => program.key === key)

export const instancesOf = ({ override, instances }: RunningProgram) => override?.instances ?? instances

export const isUp = (world: World, program: RunningProgram, at = world.now()) => workersAt(program, at) > 0

export function startProgram(world: World, program: RunningProgram): void {
  if (!isUp(world, program)) goOn(world, program, { workers: instancesOf(program) })
}

/** Stops a program. Its queue grows from now on. */
export function stopProgram(world: World, program: RunningProgram): void {
  if (isUp(world, program)) goOn(world, program, { workers: 0 })
}

/** Whether all programs run that a duty needs. Otherwise it isn't done. */
export const isDone = (world: World, duty: Duty, at?: number) =>
  world.operations.programs.every((program) => program.duty !== duty || isUp(world, program, at))

/** The time since which a program runs; null while it is stopped. */
export function upSince(world: World, program: RunningProgram): number | null {
  if (!isUp(world, program)) return null
  const stopped = program.spells.findLastIndex(({ workers }) => !workers)
  const from = program.spells[stopped + 1]?.from ?? -Infinity
  const machine = MACHINES.find(({ key }) => key === program.machine) ?? CURRENT_MACHINE
  return Math.max(from, startedAt(world, machine))
}

export function uptimeOf(world: World, program: RunningProgram): string | null {
  const since = upSince(world, program)
  return since === null ? null : uptimeText(world.now() - since)
}

/** The beginning of the names of a program's processes. */
export const processPrefix = ({ key }: RunningProgram) => `worker-${key}`

export function processesOf(world: World, program: RunningProgram): SupervisorProcess[] {
  const uptime = uptimeOf(world, program)
  const { programs } = world.operations
  return Array.from({ length: instancesOf(program) }, (_, place) => ({
    name: `${processPrefix(program)}:${processPrefix(program)}_${String(place).padStart(2, '0')}`,
    status: uptime ? 'RUNNING' : 'STOPPED',
    pid: uptime ? 1200 + 64 * programs.indexOf(program) + place + 7 * program.spells.length : null,
    uptime,
  }))
}
