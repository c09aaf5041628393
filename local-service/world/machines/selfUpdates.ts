import type { SelfUpdateAnswer } from '@/types/machine'
import { isoText } from '../calendar'
import type { Machine } from '../operations/machines'
import type { World } from '../world'

/** Milliseconds that each step of an update takes. */
const STEP = 4_000
const STEPS = [
  'Fetching the latest code',
  'Installing packages',
  'Updating the database',
  'Building the client',
  'Restarting the queue workers',
  'Done.',
]

/** The state of a machine's update to the latest code. Its log grows while it runs. */
export function selfUpdateOf({ operations, now }: World, { key }: Machine): SelfUpdateAnswer {
  const startedAt = operations.updatedAt.get(key)
  if (startedAt === undefined) return { running: false }
  const steps = Math.floor((now() - startedAt) / STEP) + 1
  const running = steps < STEPS.length
  return {
    running,
    pid: running ? 4071 : null,
    started_at: isoText(startedAt),
    finished_at: running ? null : isoText(startedAt + (STEPS.length - 1) * STEP),
    exit_code: running ? null : 0,
    log: STEPS.slice(0, steps).join('\n'),
  }
}

export function startSelfUpdate(world: World, machine: Machine): SelfUpdateAnswer {
  if (!selfUpdateOf(world, machine).running) world.operations.updatedAt.set(machine.key, world.now())
  return selfUpdateOf(world, machine)
}
