import { Hono } from 'hono'
import { isRecord } from '@/shared/storedJson'
import type { Env } from '../http/context'

/** Taken from everybody, signed in or not. */
export const telemetryRoutes = new Hono<Env>().post('/user-activities/batch', (context) => {
  const { world, session, args } = context.var
  for (const sent of args.list('activities') ?? []) {
    if (!isRecord(sent) || typeof sent.type !== 'string' || typeof sent.path !== 'string') continue
    const at = Date.parse(String(sent.occurred_at))
    if (Number.isNaN(at)) continue
    const data = isRecord(sent.data) ? sent.data : null
    world.sentActivities.push({ person: session?.person ?? null, at, type: sent.type, path: sent.path, data })
  }
  return context.json({ success: true })
})
