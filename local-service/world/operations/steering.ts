import type { SupervisorAction, SupervisorProgram, SupervisorStatus } from '@/types/supervisor'
import { isInSession, isoText } from '../calendar'
import type { World } from '../world'
import { takenOf, workersAt } from './backlog'
import { CURRENT_MACHINE } from './machines'
import type { RunningProgram } from './operations'
import { instancesOf, isUp, processPrefix, startProgram, stopProgram, uptimeOf } from './supervisor'

const KEPT_ACTIONS = 100

/**
 * Whether programs are locked because the market is open. This follows the real hours, also while the market is
 * simulated.
 */
const isBlocked = (world: World) => isInSession(world.now())

const programsHere = ({ operations }: World) =>
  operations.programs.filter(({ machine }) => machine === CURRENT_MACHINE.key)

export const programCalled = (world: World, name: string) =>
  programsHere(world).find((program) => processPrefix(program) === name)

type Wish = 'start' | 'stop' | 'force_stop'

/** The reason not to start or stop a program now; null if it may be done. */
function refusalOf(world: World, program: RunningProgram, wish: Wish): string | null {
  const name = processPrefix(program)
  if (isUp(world, program) === (wish === 'start')) return `${name} is already ${wish === 'start' ? 'up' : 'stopped'}.`
  if (wish === 'force_stop') return null
  if (isBlocked(world)) return `During market hours no program is ${wish === 'start' ? 'started' : 'stopped'}.`
  return wish === 'stop' && takenOf(world, program) ? `${name} has jobs in flight.` : null
}

function toProgram(world: World, program: RunningProgram): SupervisorProgram {
  const can = (wish: Wish) => refusalOf(world, program, wish) === null
  const running = workersAt(program, world.now())
  return {
    name: processPrefix(program),
    queue: program.queue,
    uptime: uptimeOf(world, program),
    state: running ? 'RUNNING' : 'STOPPED',
    running,
    total: instancesOf(program),
    can_start: can('start'),
    can_stop: can('stop'),
    can_force_stop: can('force_stop'),
  }
}

export function supervisorStatus(world: World): SupervisorStatus {
  const blocked = isBlocked(world)
  return {
    machine: CURRENT_MACHINE.name,
    available: true,
    market_window: {
      blocked,
      label: blocked
        ? 'The market is open: programs are neither started nor stopped.'
        : 'The market is closed: programs can be started and stopped.',
      start: '09:15',
      end: '15:30',
      timezone: 'Asia/Kolkata',
    },
    programs: programsHere(world).map((program) => toProgram(world, program)),
    recent_actions: world.operations.actions,
  }
}

interface Request {
  wish: Wish
  user: string
  reason: string | null
}

/**
 * Starts or stops a program, unless it is refused. Either way the step is recorded. Returns the reason of a refusal,
 * else null.
 */
export function steer(world: World, program: RunningProgram, { wish, user, reason }: Request): string | null {
  const refusal = refusalOf(world, program, wish)
  const act = wish === 'start' ? startProgram : stopProgram
  if (!refusal) act(world, program)
  const action: SupervisorAction = {
    id: Number(world.operations.actions[0]?.id ?? 0) + 1,
    program: processPrefix(program),
    action: wish,
    force: wish === 'force_stop',
    status: refusal ? 'blocked' : 'done',
    user,
    reason,
    created_at: isoText(world.now()),
  }
  world.operations.actions = [action, ...world.operations.actions].slice(0, KEPT_ACTIONS)
  return refusal
}
