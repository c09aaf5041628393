import { Hono } from 'hono'
import type { ServiceStatusReport } from '@/types/serviceStatus'
import { callOf, type Env } from '../http/context'
import { serverTimeText } from '../world/calendar'
import { servicesOf } from '../world/operations/services'

export const serviceStatusRoutes = new Hono<Env>().get('/service-status', (context) => {
  const { world } = callOf(context)
  return context.json({
    services: servicesOf(world),
    checkedAt: serverTimeText(world.now()),
  } satisfies ServiceStatusReport)
})
