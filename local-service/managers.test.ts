import { afterEach, beforeEach, expect, it } from 'vitest'
import type { CloudInstance } from '@/types/cloudServer'
import type { HealthCheck, OrderManager } from '@/types/orderManager'
import type { AuthTokenCheck } from '@/types/remote/traderManager'
import type { TraderManager } from '@/types/traderManager'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string

beforeEach(async () => {
  running = await startService({ size: { historyDays: 1 } })
  token = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

async function ask<Body>(resource: string, method: string, args: object = {}): Promise<Body> {
  const { status, body } = await running.call<Body>(token, resource, method, args)
  expect(status, method).toBe(200)
  return body
}
const rented = { provider: 'vultr', region: 'del', size: 'vc2-1c-1gb' }

it('brings up an order manager, gives it an account and takes both away with its server', async () => {
  const list = async () => (await ask<{ data: OrderManager[] }>('orderManager', 'list')).data
  const count = (await list()).length
  const free = { demate_provider_model_id: 1, demate_accounts_model_id: null }
  const deploy = { name: 'om-delhi', ...rented, ...free }
  const { data } = await ask<{ data: { instance: CloudInstance } }>('orderManager', 'cloudDeploy', deploy)
  const own = async () => (await list()).find(({ cloud_instance }) => cloud_instance?.id === data.instance.id)
  expect(await own()).toMatchObject({ cloud_instance: { status: 'provisioning' }, static_ip: null, last_seen_at: null })

  running.pass(20)
  const id = (await own())?.id
  expect((await ask<{ data: HealthCheck }>('orderManager', 'healthCheck', { id })).data).toMatchObject({
    success: true,
  })
  const account = (await list()).find(({ demate_account }) => demate_account)?.demate_accounts_model_id
  await ask('orderManager', 'update', { id, demate_accounts_model_id: account })
  expect(await own()).toMatchObject({ cloud_instance: { status: 'running' }, demate_accounts_model_id: account })
  expect((await running.call(token, 'orderManager', 'destroy', { id })).status).toBe(422)
  await ask('orderManager', 'cloudDestroy', { order_manager_id: id })
  expect(await list()).toHaveLength(count)
})

it('takes the account away from an order manager only if the request says so', async () => {
  const list = async () => (await ask<{ data: OrderManager[] }>('orderManager', 'list')).data
  const given = (await list()).find(({ demate_accounts_model_id }) => demate_accounts_model_id)
  const account = async () => (await list()).find(({ id }) => id === given?.id)?.demate_accounts_model_id
  const settings = { id: given?.id, name: 'om', static_ip: '203.0.113.9' }
  await ask('orderManager', 'update', settings)
  expect(await account()).toBe(given?.demate_accounts_model_id)
  await ask('orderManager', 'update', { ...settings, demate_accounts_model_id: null })
  expect(await account()).toBeNull()
})

it('moves bots to the next trader manager while the first is silent', async () => {
  const bots = async () =>
    (await ask<{ data: TraderManager[] }>('traderManager', 'list')).data.map(({ config }) =>
      Number(config?.health?.active_bot_count),
    )
  const [first = 0, second = 0] = await bots()
  expect(first > 0).toBe(true)
  expect(second > 0).toBe(true)
  const userId = running.service.world.bots.find(({ status }) => status)?.userId
  const entry = { type: 'user', id: userId, priority: 0 }
  await ask('traderManager', 'allocateEntities', { trader_manager_id: 2, allocations: [entry] })
  expect(await bots()).toEqual([first, expect.any(Number), 0])
  const before = (await bots())[1] ?? 0
  await ask('traderManager', 'cloudStop', { trader_manager_id: 1 })
  expect((await bots())[1]).toBeGreaterThan(before)
  expect(await ask('traderManager', 'getLog', { id: 1, lines: 5 })).toMatchObject({ success: false })
  await ask('traderManager', 'cloudStart', { trader_manager_id: 1 })
  running.pass(10)
  expect((await bots())[0]).toBe(first)
})

it('reads the token that a trader manager sends from its environment file', async () => {
  const check = () => ask<AuthTokenCheck>('traderManager', 'checkAuthTokenSync', { id: 1 })
  expect((await check()).synced).toBe(true)
  await ask('traderManager', 'updateEnv', { id: 1, content: 'LOG_LEVEL=debug\n' })
  expect(await check()).toMatchObject({ synced: false, env_token: '' })
  await ask('traderManager', 'syncAuthToken', { id: 1 })
  const { synced, env_token, expected_token } = await check()
  expect(synced).toBe(true)
  expect(env_token).toEqual(expected_token)
})
