import type { SupervisorPaths } from '@/types/remote/paths/operations'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound, Refusal } from '../http/refusal'
import { programCalled, steer, supervisorStatus } from '../world/operations/steering'

function order({ world, user, args }: Call, name: string, action: 'start' | 'stop') {
  const program = programCalled(world, name)
  if (!program) throw notFound('Program')
  const isForced = args.flag('force') ?? false
  const reason = args.text('reason')
  check({ reason: isForced && (reason?.length ?? 0) < 3 && 'A forced stop needs a reason.' })
  const message = steer(world, program, { wish: isForced ? 'force_stop' : action, user: user.name, reason })
  if (message) throw new Refusal(409, { message })
  return { success: true }
}

export const supervisorPaths: ServesPaths<keyof SupervisorPaths> = {
  'GET /admin/supervisor/programs': ({ world }) => supervisorStatus(world),
  'POST /admin/supervisor/programs/:name/start': (call) => order(call, call.at.name, 'start'),
  'POST /admin/supervisor/programs/:name/stop': (call) => order(call, call.at.name, 'stop'),
}
