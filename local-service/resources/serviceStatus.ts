import { Hono } from 'hono'
import type { ServiceStatusReport } from '@/types/serviceStatus'
import { callOf, type Env } from '../http/context'
import { serverTimeText } from '../world/calendar'

const SERVICES = [
  { key: 'market_feed', name: 'Market Feed', icon: 'rss_feed' },
  { key: 'trading_engine', name: 'Trading Engine', icon: 'precision_manufacturing' },
  { key: 'telegram_bot', name: 'Telegram Bot', icon: 'send' },
  { key: 'background_jobs', name: 'Background Jobs', icon: 'schedule' },
  { key: 'machines', name: 'Machines', icon: 'dns' },
  { key: 'queues', name: 'Queues', icon: 'low_priority' },
]

/** Whoever gets this answer has reached a service that is up. */
export const serviceStatusRoutes = new Hono<Env>().get('/service-status', (context) => {
  const { world } = callOf(context)
  const checkedAt = serverTimeText(world.now())
  const services = SERVICES.map((service) => ({
    ...service,
    status: true,
    lastChecked: checkedAt,
    lastCheckedHuman: 'Just now',
  }))
  return context.json({ services, checkedAt } satisfies ServiceStatusReport)
})
