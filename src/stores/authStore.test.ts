import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { http } from '@/app/http'
import { forgetDrafts, keepWriting, keptWriting } from '@/shared/forms/keptDrafts'
import { noteVisit } from '@/shared/outside/ownVisits'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { Refusal, fakeService, type SentRequest } from '@/testing/fakeService'
import type { SessionUser } from '@/types/session'
import { useAuthStore } from './authStore'
import { isServiceSilent } from './sessionCheck'
import { holdsUserData } from './userData'

vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))
vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const person = (id: number, more: object = {}) =>
  ({ id, name: `User ${id}`, email: '', role: 5, ...more }) as SessionUser
const paths = (sent: SentRequest[]) => sent.map((request) => request.path)
const isUserCall = (request: SentRequest) => request.path === '/v1/user'

/** Loads the page again: a new store over the same storage. */
function reload() {
  setActivePinia(createPinia())
  return useAuthStore()
}

beforeEach(() => {
  localStorage.clear()
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  setActivePinia(createPinia())
})

describe('signing in', () => {
  test('holds and stores the session, after the anti-forgery cookie', async () => {
    const sent = fakeService((request) => request.path === '/v1/login' && { data: { token: 'T', user: person(7) } })
    const auth = useAuthStore()
    await auth.loginUser('a@b.in', 'word')
    expect(paths(sent)).toEqual(['/sanctum/csrf-cookie', '/v1/login'])
    expect(sent[1]?.body).toEqual({ email: 'a@b.in', password: 'word', website: '' })
    expect(auth.isUserLoggedIn).toBe(true)
    expect(http.defaults.headers.common.Authorization).toBe('Bearer T')
    expect(reload().isUserLoggedIn).toBe(false)
    const again = reload()
    again.loadFromLocalStorage()
    expect(again.accessToken).toBe('T')
    expect(again.user.name).toBe('User 7')
  })

  test('fails with the service’s words, and holds nothing after an answer without a session', async () => {
    const auth = useAuthStore()
    fakeService((request) => (request.path === '/v1/login' ? new Refusal(422, { message: 'Wrong password' }) : {}))
    await expect(auth.loginUser('a', 'b')).rejects.toThrow('Wrong password')
    fakeService(() => ({ data: { success: true } }))
    expect(await auth.loginUser('a', 'b')).toBeNull()
    expect(auth.isUserLoggedIn).toBe(false)
  })

  test('by Telegram answers whether it worked and never throws', async () => {
    const auth = useAuthStore()
    fakeService(() => new Refusal(500))
    expect(await auth.loginWithTelegramToken('x')).toBe(false)
    fakeService(() => ({ data: { token: 'T', user: person(7) } }))
    expect(await auth.loginWithTelegramToken('x')).toBe(true)
  })
})

describe('a restored token', () => {
  beforeEach(() => {
    localStorage.setItem('auth_token', 'T')
    localStorage.setItem('user_token', JSON.stringify(person(7)))
  })

  test('is checked once, however many moves begin together', async () => {
    const sent = fakeService((request) => isUserCall(request) && { data: person(7, { name: 'Renamed' }) })
    const auth = reload()
    auth.loadFromLocalStorage()
    await Promise.all([auth.ensureServerSessionValid(), auth.ensureServerSessionValid()])
    await auth.ensureServerSessionValid()
    expect(sent.filter(isUserCall)).toHaveLength(1)
    expect(auth.user.name).toBe('Renamed')
  })

  test.each([
    ['a refusal', new Refusal(401)],
    ['a record without id', { data: { name: 'x' } }],
  ])('ends with %s', async (_, answer) => {
    fakeService((request) => (isUserCall(request) ? answer : {}))
    const auth = reload()
    auth.loadFromLocalStorage()
    await auth.ensureServerSessionValid()
    expect(auth.isUserLoggedIn).toBe(false)
    expect(localStorage.getItem('auth_token')).toBe(null)
  })

  test.each([
    ['a gateway’s error', new Refusal(502, '<html>Bad Gateway</html>')],
    ['a gateway’s page', '<html>Please wait</html>'],
    ['a service that is down for a moment', new Refusal(503, { message: 'Service Unavailable' })],
    ['a service that is asked too often', new Refusal(429, { message: 'Too Many Attempts.' })],
  ])('outlasts %s, however long', async (_, answer) => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    let present: unknown = answer
    fakeService((request) => (isUserCall(request) ? present : {}))
    const auth = reload()
    auth.loadFromLocalStorage()
    const check = auth.ensureServerSessionValid()
    await vi.advanceTimersByTimeAsync(3_600_000)
    expect(auth.isUserLoggedIn).toBe(true)
    expect(isServiceSilent.value).toBe(true)

    present = { data: person(7, { name: 'Renamed' }) }
    await vi.advanceTimersByTimeAsync(5000)
    await check
    expect(auth.user.name).toBe('Renamed')
    expect(isServiceSilent.value).toBe(false)
    vi.useRealTimers()
  })

  test('that another tab takes away while the service is silent is asked for no more', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const sent = fakeService((request) => (isUserCall(request) ? new Refusal(502) : {}))
    const auth = reload()
    auth.loadFromLocalStorage()
    const check = auth.ensureServerSessionValid()
    await vi.advanceTimersByTimeAsync(1000)
    localStorage.removeItem('auth_token')
    await vi.advanceTimersByTimeAsync(5000)
    await check
    expect(sent.filter(isUserCall).length).toBe(1)
    expect(isServiceSilent.value).toBe(false)
    vi.useRealTimers()
  })

  test('that fails after another sign-in leaves the new session alone', async () => {
    const auth = reload()
    auth.loadFromLocalStorage()
    fakeService((request) => {
      if (!isUserCall(request)) return {}
      auth.storeToken('NEW', person(8))
      return new Refusal(401)
    })
    await auth.ensureServerSessionValid()
    expect(auth.accessToken).toBe('NEW')
    expect(localStorage.getItem('auth_token')).toBe('NEW')
  })

  test('that is refused leaves alone the session that another tab is about to receive', async () => {
    fakeService((request) => (isUserCall(request) ? new Refusal(401) : {}))
    const auth = reload()
    auth.loadFromLocalStorage()
    // The lock is free again once the other tab has stored its session.
    const request = () => Promise.resolve(localStorage.setItem('auth_token', 'NEW'))
    vi.stubGlobal('navigator', { locks: { request } })
    await auth.ensureServerSessionValid()
    vi.unstubAllGlobals()
    expect(localStorage.getItem('auth_token')).toBe('NEW')
  })

  test('without a readable record keeps the user, and drops an unreadable impersonation', () => {
    localStorage.setItem('user_token', '[1')
    localStorage.setItem('impersonation_data', '"text"')
    const auth = reload()
    auth.loadFromLocalStorage()
    expect(auth.accessToken).toBe('T')
    expect(auth.user.name).toBe('')
    expect(auth.isImpersonating).toBe(false)
  })
})

describe('a link', () => {
  const links = {
    Telegram: (auth: ReturnType<typeof useAuthStore>) => auth.loginWithTelegramToken('x'),
    Google: async (auth: ReturnType<typeof useAuthStore>) => (await auth.completeGoogleExchange('x')) !== null,
  }

  test.each([
    ['Telegram', 7, undefined, 'NEW'],
    ['Telegram', 8, false, 'T'],
    ['Google', 7, undefined, 'NEW'],
    ['Google', 8, false, 'T'],
    ['own Google', 8, false, 'T'],
    ['Google', 8, true, 'NEW'],
  ] as const)('from %s for person %i, agreed to: %s, leaves token %s', async (site, id, agreed, token) => {
    const ask = vi.mocked(confirmAction).mockReset().mockResolvedValue(Boolean(agreed))
    const auth = useAuthStore()
    auth.storeToken('T', person(7))
    const sent = fakeService(({ path }) =>
      /validate|exchange/.test(path) ? { data: { token: 'NEW', user: person(id) } } : {},
    )
    if (site === 'own Google') noteVisit('google')
    expect(await links[site === 'Telegram' ? 'Telegram' : 'Google'](auth)).toBe(token === 'NEW')
    expect(auth.accessToken).toEqual(token)
    expect(ask.mock.calls.length).toEqual(agreed === undefined ? 0 : 1)
    if (token === 'NEW') return
    await expect.poll(() => paths(sent)).toContain('/v1/logout')
    expect(sent.at(-1)?.headers.get('Authorization')).toBe('Bearer NEW')
  })

  /** Events in this browser before the link is opened. By then nobody is signed in. */
  const leave = {
    'no session': () => undefined,
    'a sign-out': (auth: ReturnType<typeof useAuthStore>) => auth.performLogout(),
    'an expired session': (auth: ReturnType<typeof useAuthStore>) => auth.clearToken(),
  }

  test.each([
    ['Telegram', 8, 'no session', 'with a notice'],
    ['Google', 8, 'no session', 'with a notice'],
    ['own Google', 8, 'no session', 'silently'],
    ['Telegram', 8, 'a sign-out', 'with a notice'],
    ['Telegram', 8, 'an expired session', 'only after a yes'],
    ['Google', 8, 'an expired session', 'only after a yes'],
    ['own Google', 8, 'an expired session', 'silently'],
    ['Telegram', 7, 'an expired session', 'silently'],
  ] as const)('from %s for person %i, after %s, begins a session %s', async (site, id, before, way) => {
    const ask = vi.mocked(confirmAction).mockReset().mockResolvedValue(false)
    const tell = vi.mocked(notify).mockClear()
    fakeService(({ path }) => (/validate|exchange/.test(path) ? { data: { token: 'NEW', user: person(id) } } : {}))
    if (before !== 'no session') useAuthStore().storeToken('T', person(7))
    leave[before](useAuthStore())
    const auth = reload()
    if (site === 'own Google') noteVisit('google')
    const follow = links[site === 'Telegram' ? 'Telegram' : 'Google']
    expect(await follow(auth)).toBe(way !== 'only after a yes')
    expect(ask.mock.calls.length).toEqual(Number(way === 'only after a yes'))
    expect(tell.mock.calls.length).toEqual(Number(way === 'with a notice'))
    expect(auth.accessToken).toBe(way === 'only after a yes' ? '' : 'NEW')
  })
})

test('acting as a user that another tab has ended is over here, too', () => {
  const auth = useAuthStore()
  auth.storeToken('U', person(7), { admin_id: 2, target_user_name: 'User 7', target_user_email: '' })
  localStorage.removeItem('impersonation_data')
  auth.loadFromLocalStorage()
  expect(auth.isImpersonating).toBe(true)
  localStorage.setItem('auth_token', 'A')
  localStorage.setItem('user_token', JSON.stringify(person(2)))
  auth.loadFromLocalStorage()
  expect(auth.user.id).toBe(2)
  expect(auth.isImpersonating).toBe(false)
})

describe('what an administrator has written before acting as a user', () => {
  const grant = { admin_id: 2, target_user_name: 'User 7', target_user_email: '' }
  const written = () => keptWriting('notice')
  const write = (title: string) => keepWriting('notice', { title })

  /** Loads the tab anew, which keeps its session storage, but doesn't know yet who it is for. */
  function reloadTab() {
    const kept = sessionStorage.getItem('orvix_drafts')
    forgetDrafts()
    if (kept) sessionStorage.setItem('orvix_drafts', kept)
    const auth = reload()
    auth.loadFromLocalStorage()
    return auth
  }

  beforeEach(() => {
    forgetDrafts()
    reload().storeToken('A', person(2))
    write('Tonight')
  })

  test('is back afterwards, for nobody else, in this tab and in others', () => {
    useAuthStore().storeToken('U', person(7), grant)
    expect(written()).toEqual({})
    write('As the user')
    const auth = reloadTab()
    expect(written()).toEqual({ title: 'As the user' })
    auth.storeToken('A', person(2))
    expect(written()).toEqual({ title: 'Tonight' })

    localStorage.setItem('auth_token', 'U')
    localStorage.setItem('user_token', JSON.stringify(person(7)))
    localStorage.setItem('impersonation_data', JSON.stringify(grant))
    reloadTab()
    expect(written()).toEqual({ title: 'As the user' })
    useAuthStore().storeToken('A', person(2))
    expect(written()).toEqual({ title: 'Tonight' })

    useAuthStore().storeToken('U', person(7))
    expect(written()).toEqual({})
  })

  test.each([
    ['a sign-out', () => useAuthStore().performLogout()],
    ['somebody else', () => useAuthStore().storeToken('B', person(8))],
    ['that user', () => useAuthStore().storeToken('B', person(7))],
  ])('is gone after %s', (_, change) => {
    fakeService(() => ({}))
    useAuthStore().storeToken('U', person(7), grant)
    change()
    expect(sessionStorage.getItem('orvix_drafts')).toBeNull()
    useAuthStore().storeToken('A', person(2))
    expect(written()).toEqual({})
  })
})

describe('when a session ends or changes hands', () => {
  const bots = vi.fn()
  const notices = vi.fn()
  holdsUserData(bots)
  holdsUserData(notices, { outlivesSignOut: true })
  beforeEach(() => {
    bots.mockClear()
    notices.mockClear()
  })

  test('sign-out clears its keys and some stores, even when the service fails', async () => {
    fakeService(() => new Refusal(500))
    const auth = useAuthStore()
    auth.storeToken('T', person(7))
    localStorage.setItem('auth_redirect_path', '/bots')
    auth.performLogout()
    expect(Object.keys({ ...localStorage })).toEqual(['auth_redirect_path'])
    expect(http.defaults.headers.common.Authorization).toBeUndefined()
    expect(bots.mock.calls.length).toBe(1)
    expect(notices.mock.calls.length).toBe(0)
    auth.storeToken('T', person(7))
    expect(notices).not.toHaveBeenCalled()
    auth.clearToken()
    auth.storeToken('U', person(8))
    expect(notices).toHaveBeenCalledOnce()
  })

  test('sign-out waits for nobody, and ends the session that it was asked for', async () => {
    const cookie = deferred<object>()
    const sent = fakeService((request) => (request.path === '/v1/logout' ? {} : cookie.promise))
    const auth = useAuthStore()
    auth.storeToken('T', person(7))
    auth.performLogout()
    expect(auth.isUserLoggedIn).toBe(false)
    expect(localStorage.getItem('auth_token')).toBe(null)
    auth.storeToken('U', person(8))
    cookie.resolve({})
    await expect.poll(() => paths(sent)).toContain('/v1/logout')
    expect(sent.at(-1)?.headers.get('Authorization')).toBe('Bearer T')
    expect(auth.accessToken).toBe('U')
  })

  test('acting as a user, and its end, empty what was held of the other person', async () => {
    fakeService(() => ({ data: { accountId: 1, userRole: 1 } }))
    const auth = useAuthStore()
    auth.storeToken('A', person(2, { role: '1' }))
    await auth.fetchDashboard()
    expect(auth.isAdmin).toBe(true)
    expect(auth.AccountSnapshot?.accountId).toBe(1)
    auth.storeToken('U', person(7), { admin_id: 2, target_user_name: 'User 7', target_user_email: '' })
    expect(auth.isAdmin).toBe(false)
    expect(auth.isImpersonating).toBe(true)
    expect(auth.AccountSnapshot).toBeUndefined()
    expect(notices).toHaveBeenCalledOnce()
    auth.storeToken('A', person(2, { role: '1' }))
    expect(auth.isImpersonating).toBe(false)
    expect(localStorage.getItem('impersonation_data')).toBe(null)
  })

  test.each([
    ['sign-out', (auth: ReturnType<typeof useAuthStore>) => auth.clearToken()],
    ['another sign-in', (auth: ReturnType<typeof useAuthStore>) => auth.storeToken('U', person(8))],
  ])('an answer that arrives after %s is dropped', async (_, change) => {
    const auth = useAuthStore()
    auth.storeToken('T', person(7))
    fakeService(() => {
      change(auth)
      return { data: { accountId: 7, userRole: 1 } }
    })
    await auth.fetchDashboard()
    expect(auth.AccountSnapshot).toBeUndefined()
    expect(auth.isAdmin).toBe(false)
  })

  test('an answer about the former person leaves the record of somebody who signed in in another tab', async () => {
    const auth = useAuthStore()
    auth.storeToken('T', person(7))
    fakeService(() => {
      localStorage.setItem('user_token', JSON.stringify(person(8)))
      localStorage.setItem('auth_token', 'U')
      return { data: { accountId: 7, userRole: 5 } }
    })
    await auth.fetchDashboard()
    expect(auth.storedSessionState()).toBe('taken over')
  })
})

describe('the account snapshot', () => {
  test.each([
    ['below a second data', { data: { data: { botsCount: 3 } } }, 3],
    ['directly, by its marks', { data: { userName: 'x', botsCount: 4 } }, 4],
    ['not in another record', { data: { botsCount: 5 } }, undefined],
  ])('is found %s', async (_, body, botsCount) => {
    const sent = fakeService(() => body)
    const auth = useAuthStore()
    await auth.fetchDashboard('yesterday')
    expect(auth.AccountSnapshot?.botsCount).toBe(botsCount)
    expect(sent[0]?.body).toEqual({ method: 'getDashboard' })
  })

  test('without a role leaves the role alone, and its lists are lists even when the answer’s are not', async () => {
    const auth = useAuthStore()
    auth.storeToken('T', { ...person(7), role: 1 })
    const market = [{ label: 'NIFTY 50' }, null]
    fakeService(() => ({ data: { accountId: 7, userRole: null, market, openTradesByMarket: { 1: {} } } }))
    await auth.fetchDashboard()
    expect(auth.user?.role).toBe(1)
    expect(auth.AccountSnapshot).toMatchObject({ market: [{ label: 'NIFTY 50' }], openTradesByMarket: [] })
  })

  test('stays when a later request fails', async () => {
    const auth = useAuthStore()
    fakeService(() => ({ data: { accountId: 1 } }))
    await auth.fetchDashboard()
    fakeService(() => new Refusal(500))
    await auth.fetchDashboard('today')
    expect(auth.AccountSnapshot?.accountId).toBe(1)
  })

  test('is there for everyone who asked, also when a newer load overtakes theirs', async () => {
    const auth = useAuthStore()
    const newer = deferred<object>()
    const answers = [{ data: { accountId: 1 } }, newer.promise]
    fakeService(() => answers.shift())
    const found = auth.fetchDashboard().then(() => auth.AccountSnapshot)
    void auth.fetchDashboard('today')
    setTimeout(() => newer.resolve({ data: { accountId: 2 } }))
    expect((await found)?.accountId).toBe(2)
  })
})

describe('index series', () => {
  test('are found by every name of their index', async () => {
    const auth = useAuthStore()
    const sent = fakeService(() => ({ data: { sensex: { label: 'BSE SENSEX', timeLogs: [] } } }))
    expect(await auth.fetchMarketIndexTimeLogs()).toEqual({})
    expect(sent).toHaveLength(0)
    auth.storeToken('T', person(7))
    await auth.fetchMarketIndexTimeLogs('1hr')
    expect(sent[0]?.body).toEqual({ method: 'getMarketIndexTimeLogs', data: { timeRange: '1hr' } })
    expect(Object.keys(auth.marketTimeLogs)).toEqual(['Sensex', 'SENSEX', 'BSE SENSEX'])
  })

  test('of the lesser indices are never taken for Nifty 50', async () => {
    const auth = useAuthStore()
    auth.storeToken('T', person(7))
    fakeService(() => ({ data: { FIN: { label: 'NIFTY FIN SERVICE' }, N: { label: 'NIFTY 50' } } }))
    await auth.fetchMarketTimeLogs(['FIN', 'N'])
    expect(auth.getMarketTimeLogs('NIFTY')?.label).toBe('NIFTY 50')
    expect(auth.getMarketTimeLogs('FIN')?.label).toBe('NIFTY FIN SERVICE')
  })
})

test('demo accounts are asked for once at a time', async () => {
  const auth = useAuthStore()
  const sent = fakeService(() => ({ data: { demoUsers: { User: { email: 'a', password: 'b' } } } }))
  const answers = await Promise.all([auth.fetchDemoUsers(true), auth.fetchDemoUsers()])
  expect(answers).toEqual([{ User: { email: 'a', password: 'b' } }, false])
  expect(sent.map((request) => request.params)).toEqual([{ secure: '1' }])
})
