import { afterEach, beforeEach, expect, it } from 'vitest'
import type { FeedAccessToken, FeedActionCount, FeedManagerStatus } from '@/types/marketFeed'
import type { ServiceLogAnalytics } from '@/types/serviceLogs'
import type { ServiceStatusReport } from '@/types/serviceStatus'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string
beforeEach(async () => {
  running = await startService()
  token = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

const FEED = '/api/v1/admin/market-feed-manager'
const ask = async <Answer>(path: string, as = token) => (await running.send<Answer>('GET', path, as)).body
const tell = (path: string, body: object = {}, verb = 'POST') => running.send(verb, FEED + path, token, body)
const versions = async () => (await ask<{ meta: { total: number } }>('/api/v1/api-logs')).meta.total

it('stops trades and fetches while the feed is stopped, and tells staff and users the same', async () => {
  const trader = running.tokenOf('Trader')
  const offline = async (path: string, as: string) =>
    (await ask<ServiceStatusReport>(path, as)).services?.filter(({ status }) => !status).map(({ key }) => key)
  await tell('/stop')
  expect(await tell('/stop')).toMatchObject({ status: 409 })
  const trades = running.service.world.positions.size
  const fetches = await versions()
  running.pass(600)
  expect(running.service.world.positions.size).toEqual(trades)
  expect(await versions()).toEqual(fetches)
  expect((await ask<FeedManagerStatus>(`${FEED}/status`)).status?.status).toMatchObject({ running: false })
  expect(await offline('/api/v1/admin/service-status', token)).toEqual(['market_feed', 'queues'])
  expect(await offline('/api/v1/service-status', trader)).toEqual(['market_feed', 'queues'])

  const checks = await ask<ServiceLogAnalytics>('/api/v1/admin/service-log-analytics?days=30')
  expect(checks.overview).toMatchObject({ totalServices: 6, offlineNow: 2 })
  const failed = checks.failureWindows?.['15m']?.events ?? []
  expect(new Set(failed.map(({ serviceName }) => serviceName))).toEqual(new Set(['Market Feed', 'Queues']))

  await tell('/start')
  running.pass(900)
  expect(await offline('/api/v1/service-status', trader)).toEqual([])
  expect(running.service.world.positions.size).toBeGreaterThan(trades)
  expect(await versions()).toBeGreaterThan(fetches)
  expect(await running.send('GET', `${FEED}/status`, trader)).toMatchObject({ status: 403 })
})

it('counts before it cleans, and records who did what', async () => {
  const count = async () => Number((await ask<FeedActionCount>(`${FEED}/count/expired`)).count)
  const expired = await count()
  expect(expired).toBeGreaterThan(0)
  await tell('/actions/clean/expired')
  expect(await count()).toBe(0)
  await tell('/switch/api')
  const { status, action_logs = [] } = await ask<FeedManagerStatus>(`${FEED}/status`)
  expect(status?.type).toBe('api')
  expect(action_logs).toMatchObject([
    { action: 'switch-type', scope: 'api' },
    { action: 'clean', affected_count: expired },
  ])
})

it('keeps tokens without ever sending them back', async () => {
  const secrets = { access_token: 'very-secret', api_key: 'key-secret', api_secret: 'api-secret' }
  await tell('/tokens', { name: 'New', provider_uid: '', is_active: true, ...secrets })
  const list = async () => (await ask<{ tokens: FeedAccessToken[] }>(`${FEED}/tokens`)).tokens
  const added = (await list()).at(-1)
  expect(added).toMatchObject({ name: 'New', provider_uid: null, is_active: true, has_token: true })
  expect(JSON.stringify(await list())).not.toContain('secret')
  await tell(`/tokens/${added?.id}/toggle-active`)
  expect((await list()).at(-1)?.is_active).toBe(false)
  await tell(`/tokens/${added?.id}`, {}, 'DELETE')
  expect(await list()).toHaveLength(3)
})
