import { expect, it } from 'vitest'
import type { BrokerAnalyticsProvider } from '@/types/brokerAnalytics'
import { byPriority } from './priorities'

const broker = (id: number, priority: string): BrokerAnalyticsProvider => ({
  id,
  slug: `broker-${id}`,
  name: `Broker ${id}`,
  logo_url: null,
  broker_type: 'discount',
  user_count: 0,
  adoption_percentage: 0,
  stake_share_percentage: 0,
  integration_priority: priority,
})

it('keeps the order of the service in each priority, and leaves out what it does not know', () => {
  const brokers = [
    broker(1, 'none'),
    broker(2, 'high'),
    broker(3, 'soon'),
    broker(4, 'none'),
    broker(5, 'not_available'),
  ]
  expect(byPriority(brokers).map(({ value, providers }) => [value, ...providers.map(({ id }) => id)])).toEqual([
    ['high', 2],
    ['medium'],
    ['low'],
    ['none', 1, 4],
    ['not_available', 5],
  ])
})
