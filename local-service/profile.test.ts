import { afterEach, beforeEach, expect, it } from 'vitest'
import type { SessionToken } from '@/types/profile'
import type { SessionUser } from '@/types/session'
import type { AccountSnapshot } from '@/types/snapshot'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string

beforeEach(async () => {
  running = await startService({ size: { historyDays: 2 } })
  token = running.tokenOf('Trader')
})
afterEach(() => running.stop())

const devices = async () =>
  (await running.send<{ devices: SessionToken[] }>('GET', '/api/v1/devices', token)).body.devices
const account = async () => (await running.call<{ data: AccountSnapshot }>(token, 'users', 'getDashboard')).body.data

it('lists five devices at most, and signs out the ones that are told to', async () => {
  const phone = running.tokenOf('Trader')
  running.tokenOf('Trader')
  const listed = await devices()
  expect(listed).toHaveLength(5)
  expect(listed[0]).toMatchObject({ is_current_device: true, ip_address: '127.0.0.1' })

  const others = await running.send<{ devices: SessionToken[] }>('GET', '/api/v1/devices', phone)
  const own = others.body.devices.find((device) => device.is_current_device)
  expect((await running.send('DELETE', `/api/v1/devices/${own?.id}`, running.tokenOf('New user'))).status).toBe(404)
  expect((await running.send('DELETE', `/api/v1/devices/${own?.id}`, token)).status).toBe(200)
  expect((await running.send('GET', '/api/v1/user', phone)).status).toBe(401)

  await running.send('POST', '/api/v1/devices/revoke-all-other', token, {})
  expect(await devices()).toHaveLength(1)
})

it('links a Google account by a code that works once, and unlinks it with the password', async () => {
  const { url } = (await running.send<{ url: string }>('GET', '/api/v1/auth/google/link-url', token)).body
  const { pathname, search } = new URL(url)
  const link = await running.send<string>('GET', pathname + search)
  const answer = /href="([^"]+linked[^"]+)"/.exec(link.body)?.[1] ?? ''
  const linkedId = async () =>
    (await running.send<{ data: SessionUser }>('GET', '/api/v1/user', token)).body.data.google_id

  expect((await running.send('GET', answer)).status).toBe(302)
  expect(await linkedId()).toBe(100_011)
  expect((await running.send('GET', answer)).status).toBe(200)

  const disconnect = (current_password: string) =>
    running.call(token, 'users', 'disconnectGoogle', { current_password })
  expect((await disconnect('wrong')).status).toBe(422)
  expect((await disconnect('trader-demo')).status).toBe(200)
  expect(await linkedId()).toBeNull()
})

it('closes and deletes trades everywhere', async () => {
  expect((await account()).totalOpenTrades).toBeGreaterThan(0)
  await running.call(token, 'users', 'closeAllOpenTrades')
  expect(await account()).toMatchObject({ totalOpenTrades: 0 })

  await running.call(token, 'users', 'resetTodayTrades')
  expect(await account()).toMatchObject({ todayTotalTrades: 0 })
  expect(running.service.world.positionsOf(11)).not.toEqual([])
  await running.call(token, 'users', 'resetAllTrades')
  expect(running.service.world.positionsOf(11)).toEqual([])
})
