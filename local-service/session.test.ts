import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { AuthAnswer, ImpersonationGrant } from '@/types/session'
import type { AccountSnapshot } from '@/types/snapshot'
import { startService, type RunningService } from './runningService'
import { demoAccounts } from './world/people'

let running: RunningService

beforeEach(async () => {
  running = await startService({ size: { historyDays: 1 } })
})
afterEach(() => running.stop())

const post = <Body>(path: string, body: object, token?: string) =>
  running.send<Body>('POST', `/api/v1${path}`, token, body)
const whoIs = async (token: string) => {
  const { status, body } = await running.send<{ data?: { id: number } }>('GET', '/api/v1/user', token)
  return body.data?.id ?? status
}

it('signs every demo account in, and out again', async () => {
  for (const { id, email, password } of demoAccounts) {
    const { token, user } = (await post<AuthAnswer>('/login', { email, password })).body
    expect(user).not.toHaveProperty('password')
    expect(await whoIs(token)).toBe(id)
    await post('/logout', {}, token)
    expect(await whoIs(token)).toBe(401)
  }
})

it.each([
  ['/login', { email: 'trader@orvixbot.example', password: 'wrong' }, 'email'],
  ['/login', { email: 'kabir.anand@orvixbot.example', password: '' }, 'email'],
  [
    '/signup',
    { name: 'A', email: 'trader@orvixbot.example', password: 'long enough', password_confirmation: 'long enough' },
    'email',
  ],
  ['/signup', { name: 'A', email: 'a@b.example', password: 'short', password_confirmation: 'short' }, 'password'],
  [
    '/signup',
    { name: 'A', email: 'a@b.example', password: 'long enough', password_confirmation: 'other' },
    'password_confirmation',
  ],
])('refuses %s with %o', async (path, form, field) => {
  const { status, body } = await post<{ errors: object }>(path, form)
  expect(status).toBe(422)
  expect(Object.keys(body.errors)).toEqual([field])
})

it('lets a reset link work once, and ends the sessions from before', async () => {
  const email = 'trader@orvixbot.example'
  const before = running.tokenOf('Trader')
  const log = vi.spyOn(console, 'info').mockImplementation(() => undefined)
  await post('/password/email', { email })
  const link = new URL(String(log.mock.calls[0]?.[0]).replace('Reset link: ', ''))
  const form = {
    email,
    token: link.searchParams.get('token'),
    password: 'new secret',
    password_confirmation: 'new secret',
  }

  expect((await post('/password/reset', { ...form, email: 'admin@orvixbot.example' })).status).toBe(422)
  expect((await post('/password/reset', form)).status).toBe(200)
  expect((await post('/password/reset', form)).status).toBe(422)
  expect(await whoIs(before)).toBe(401)
  expect((await post('/login', { email, password: 'new secret' })).status).toBe(200)
})

it('exchanges a Google code once', async () => {
  const response = await fetch(`http://${running.host}/auth/google/as?who=new&return_to=signup`, { redirect: 'manual' })
  const address = new URL(response.headers.get('location') ?? '', 'http://client.example')
  const exchange_token = address.searchParams.get('google_exchange')
  expect(address.pathname).toBe('/signup')
  expect(exchange_token).toHaveLength(64)
  expect((await post('/telegram/login/validate', { token: exchange_token })).status).toBe(422)
  expect((await post('/auth/google/exchange', { exchange_token })).body).toMatchObject({ is_new_user: true })
  expect((await post('/auth/google/exchange', { exchange_token })).status).toBe(422)
})

it('lets an administrator act as a user and come back', async () => {
  const admin = running.tokenOf('Administrator')
  const grant = await running.call<{ data: ImpersonationGrant }>(admin, 'admin', 'impersonateUser', {
    data: { userId: 11 },
  })
  const { token, impersonating } = grant.body.data
  expect(await whoIs(token)).toBe(11)
  expect(impersonating).toMatchObject({ admin_id: 2 })

  const back = await running.call<{ data: AuthAnswer }>(token, 'admin', 'stopImpersonating', { data: { adminId: 2 } })
  expect(await whoIs(back.body.data.token)).toBe(2)
  expect(await whoIs(token)).toBe(401)
  const trick = await running.call(running.tokenOf('Trader'), 'admin', 'stopImpersonating', { data: { adminId: 2 } })
  expect(trick.status).toBe(403)
})

it('renews the broker access on the page that the account names', async () => {
  const token = running.tokenOf('Enterprise trader')
  const account = async () => (await running.call<{ data: AccountSnapshot }>(token, 'users', 'getDashboard')).body.data
  const { isAccessTokenValid, userTokenValidateUrl } = await account()
  expect(isAccessTokenValid).toBe(false)

  const page = await (await fetch(userTokenValidateUrl ?? '')).text()
  const allow = /href="([^"]+answer=yes)"/.exec(page)?.[1]?.replaceAll('&amp;', '&')
  const response = await fetch(`http://${running.host}${allow}`, { redirect: 'manual' })
  expect(response.headers.get('location')).toBe('/dashboard?upstox_success=1')
  expect(await account()).toMatchObject({ isAccessTokenValid: true, userTokenValidateUrl: null })
})
