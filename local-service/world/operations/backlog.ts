import { chance } from '../random'
import type { World } from '../world'
import type { RunningProgram } from './operations'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
/** Jobs that arrive in each minute. */
const ARRIVALS = 300
/** Waiting jobs that each worker gets done in a minute, beside the new ones. */
const CAUGHT_UP = 150

/** The number of jobs that wait while all goes well: a few, and many in the middle of a rare busy hour. */
function usualAt({ seed, operations }: World, program: RunningProgram, at: number): number {
  const place = operations.programs.indexOf(program)
  const few = program.busiest * chance(seed, at / MINUTE, place)
  const hour = Math.floor(at / HOUR)
  if (chance(seed, hour, place, 1) > 0.06) return few
  const peak = program.threshold * (1.2 + 2 * chance(seed, hour, place, 2))
  return few + peak * Math.sin((Math.PI * (at - hour * HOUR)) / HOUR) ** 4
}

function spellAt({ spells }: RunningProgram, at: number) {
  const spell = spells.findLast(({ from }) => from <= at) ?? spells[0]
  if (!spell) throw new Error('A program has no past')
  return spell
}

export const workersAt = (program: RunningProgram, at: number) => spellAt(program, at).workers

/** The number of jobs that wait in the program's queue. */
export function pendingAt(world: World, program: RunningProgram, at: number): number {
  const { from, workers, extra } = spellAt(program, at)
  const minutes = Number.isFinite(from) ? (at - from) / MINUTE : 0
  if (!workers) return Math.floor(Math.max(0, usualAt(world, program, from) + extra + minutes * ARRIVALS))
  const left = extra > 0 ? extra - minutes * workers * CAUGHT_UP : extra + minutes * ARRIVALS
  // In the end the surplus is worked off, or the emptied queue has filled up again: then the usual number of jobs
  // waits.
  const isOver = extra > 0 ? left <= 0 : left > 0
  return Math.floor(Math.max(0, usualAt(world, program, at) + (isOver ? 0 : left)))
}

/** The number of jobs that workers have taken. Jobs take so little time that some are only seen while many wait. */
export const takenOf = (world: World, program: RunningProgram): number =>
  Math.min(
    workersAt(program, world.now()),
    Math.floor((2 * pendingAt(world, program, world.now())) / program.threshold),
  )

/** Removes the waiting and the failed jobs. */
export function emptyQueue(world: World, program: RunningProgram): void {
  program.failedJobs = 0
  goOn(world, program, { pending: 0 })
}

/** Has the program go on with this many workers and waiting jobs, from now or from another time on. */
export function goOn(
  world: World,
  program: RunningProgram,
  { from = world.now(), workers = workersAt(program, from), pending = pendingAt(world, program, from) },
): void {
  program.spells.push({ from, workers, extra: pending - usualAt(world, program, from) })
}
