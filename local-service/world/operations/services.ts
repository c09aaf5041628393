import type { ServiceStatus } from '@/types/serviceStatus'
import { serverTimeText } from '../calendar'
import type { World } from '../world'
import type { Duty } from './programs'
import { isDone } from './supervisor'

export interface Service {
  key: string
  name: string
  icon: string
  duties: Duty[]
}

export const SERVICES: Service[] = [
  { key: 'market_feed', name: 'Market Feed', icon: 'rss_feed', duties: ['feed'] },
  { key: 'trading_engine', name: 'Trading Engine', icon: 'precision_manufacturing', duties: ['open', 'close'] },
  { key: 'telegram_bot', name: 'Telegram Bot', icon: 'send', duties: ['telegram'] },
  { key: 'background_jobs', name: 'Background Jobs', icon: 'schedule', duties: ['jobs'] },
  { key: 'machines', name: 'Machines', icon: 'dns', duties: [] },
  { key: 'queues', name: 'Queues', icon: 'low_priority', duties: ['feed', 'open', 'close', 'telegram', 'jobs'] },
]

/** Whether a service is up: all its duties are being done. */
export const isOnline = (world: World, { duties }: Service, at?: number) =>
  duties.every((duty) => isDone(world, duty, at))

export const servicesOf = (world: World): ServiceStatus[] =>
  SERVICES.map((service) => ({
    key: service.key,
    name: service.name,
    icon: service.icon,
    status: isOnline(world, service),
    lastChecked: serverTimeText(world.now()),
    lastCheckedHuman: 'Just now',
  }))
