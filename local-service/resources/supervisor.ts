import { Hono } from 'hono'
import { callOf, type Env } from '../http/context'
import { check, notFound, Refusal } from '../http/refusal'
import { programCalled, steer, supervisorStatus } from '../world/operations/steering'
import { forStaff } from './staffOnly'

export const supervisorRoutes = new Hono<Env>()
  .use(forStaff)
  .get('/', (context) => context.json(supervisorStatus(callOf(context).world)))
  .post('/:name/:action{start|stop}', (context) => {
    const { world, user, args } = callOf(context)
    const program = programCalled(world, context.req.param('name'))
    if (!program) throw notFound('Program')
    const isForced = args.flag('force') ?? false
    const reason = args.text('reason')
    check({ reason: isForced && (reason?.length ?? 0) < 3 && 'A forced stop needs a reason.' })
    const wish = context.req.param('action') === 'start' ? 'start' : isForced ? 'force_stop' : 'stop'
    const message = steer(world, program, { wish, user: user.name, reason })
    if (message) throw new Refusal(409, { message })
    return context.json({ success: true })
  })
