import { Hono } from 'hono'
import type { Env } from '../http/context'
import { keepErrorReport } from '../world/frontendErrors'

/** Taken from everybody, signed in or not. */
export const telemetryRoutes = new Hono<Env>()
  .post('/frontend-errors', (context) => {
    const [args, world] = [context.get('args'), context.get('world')]
    const [message, url, stack] = ['message', 'url', 'stack'].map((key) => args.text(key) ?? '')
    if (message)
      keepErrorReport(world, { message, url: url ?? '', ...(stack && { stack }) }, context.get('session')?.person.id)
    return context.json({ success: true })
  })
  .post('/user-activities/batch', (context) => context.json({ success: true }))
