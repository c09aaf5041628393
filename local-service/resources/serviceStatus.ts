import { Hono } from 'hono'
import type { ServiceStatusReport } from '@/types/serviceStatus'
import { callOf, type Env } from '../http/context'
import { serverTimeText } from '../world/calendar'
import { serviceAnalytics } from '../world/operations/serviceAnalytics'
import { servicesOf } from '../world/operations/services'
import { workloadOf } from '../world/operations/workload'
import type { World } from '../world/world'
import { forStaff } from './staffOnly'

const reportOf = (world: World): ServiceStatusReport => ({
  services: servicesOf(world),
  checkedAt: serverTimeText(world.now()),
})

export const serviceStatusRoutes = new Hono<Env>()
  .get('/service-status', (context) => context.json(reportOf(callOf(context).world)))
  .use('/admin/service-status', forStaff)
  .get('/admin/service-status', (context) => {
    const { world } = callOf(context)
    return context.json({ ...reportOf(world), queueWorkload: workloadOf(world) })
  })
  .use('/admin/service-log-analytics', forStaff)
  .get('/admin/service-log-analytics', (context) => {
    const { world, args } = callOf(context)
    return context.json(serviceAnalytics(world, args.number('days') ?? 30))
  })
