import { Hono } from 'hono'
import { callOf, type Env } from '../http/context'
import { brokerAnalytics } from '../world/brokerAnalytics'
import { checkStaff } from './staffOnly'

export const brokerAnalyticsRoutes = new Hono<Env>().get('/analytics', (context) => {
  const call = callOf(context)
  checkStaff(call)
  return context.json({ data: brokerAnalytics(call.world) })
})
