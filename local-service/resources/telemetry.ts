import { Hono } from 'hono'
import type { Env } from '../http/context'

/** Taken from everybody, signed in or not, and not kept. */
export const telemetryRoutes = new Hono<Env>()
  .post('/frontend-errors', (context) => context.json({ success: true }))
  .post('/user-activities/batch', (context) => context.json({ success: true }))
