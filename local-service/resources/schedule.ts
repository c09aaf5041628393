import { Hono } from 'hono'
import { callOf, type Env } from '../http/context'
import { notFound } from '../http/refusal'
import { scheduleDefinitions, scheduleStats } from '../world/schedule'
import { forStaff } from './staffOnly'

/** What the server runs by itself, below `/admin/schedule-manager`. */
export const scheduleRoutes = new Hono<Env>()
  .use(forStaff)
  .get('/stats', (context) => context.json({ data: scheduleStats(callOf(context).world) }))
  .get('/definitions', (context) => context.json({ data: scheduleDefinitions(callOf(context).world) }))
  .post('/sync', (context) => context.json({ output: 'Every definition is up to date.' }))
  .post('/definitions/:id/run', (context) => {
    const { world } = callOf(context)
    const definition = scheduleDefinitions(world).find(({ id }) => String(id) === context.req.param('id'))
    if (!definition || definition.type === 'closure') throw notFound('Definition')
    world.askedRuns.push({ definition: definition.id, at: world.now() })
    return context.json({ exit_code: 0 })
  })
