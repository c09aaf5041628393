import { chance } from '../random'
import type { World } from '../world'
import type { RunningProgram } from './operations'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
/** Jobs that come in each minute, and those that one worker gets done beyond them. */
const ARRIVALS = 300
const CAUGHT_UP = 150

/** What waits while all goes well: a few jobs, and many in the middle of a rare busy hour. */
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

/** Jobs that wait in the program's queue. */
export function pendingAt(world: World, program: RunningProgram, at: number): number {
  const { from, workers, extra } = spellAt(program, at)
  const minutes = Number.isFinite(from) ? (at - from) / MINUTE : 0
  if (!workers) return Math.floor(Math.max(0, usualAt(world, program, from) + extra + minutes * ARRIVALS))
  const left = extra > 0 ? extra - minutes * workers * CAUGHT_UP : extra + minutes * ARRIVALS
  const isOver = left > 0 !== extra > 0
  return Math.floor(Math.max(0, usualAt(world, program, at) + (isOver ? 0 : left)))
}

/** Jobs that a worker has taken. They take so little time that a look only meets some while many wait. */
export const takenOf = (world: World, program: RunningProgram): number =>
  Math.min(
    workersAt(program, world.now()),
    Math.floor((2 * pendingAt(world, program, world.now())) / program.threshold),
  )

/** Removes the jobs that wait, and those that have failed. */
export function emptyQueue(world: World, program: RunningProgram): void {
  program.failedJobs = 0
  goOn(world, program, { pending: 0 })
}

/** From then on so many workers go on with so many jobs. */
export function goOn(
  world: World,
  program: RunningProgram,
  { from = world.now(), workers = workersAt(program, from), pending = pendingAt(world, program, from) },
): void {
  program.spells.push({ from, workers, extra: pending - usualAt(world, program, from) })
}
