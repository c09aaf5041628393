import { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ServiceFailure, hasUnknownOutcome } from '@/shared/answers/failures'
import { Refusal, fakeService } from '@/testing/fakeService'
import { handleSignedOut, http } from './http'
import { pathCall } from './pathCall'
import { answerData, remoteCall } from './remoteCall'

const signOut = vi.fn()
let shown = '/bots?page=2'
handleSignedOut({ location: () => shown, signOut })

beforeEach(() => {
  localStorage.clear()
  signOut.mockReset()
  shown = '/bots?page=2'
})

describe('every request', () => {
  test('carries the stored token, and a remote call leaves as POST', async () => {
    localStorage.setItem('auth_token', 'new')
    const sent = fakeService(() => ({ data: [] }))
    await remoteCall('bot', 'botList', { for: 'today' })
    expect(sent[0]).toMatchObject({ path: '/v1/bot', verb: 'post', body: { method: 'botList', for: 'today' } })
    expect(sent[0]?.headers.get('Authorization')).toBe('Bearer new')
  })

  test.each(['Bearer old', 'Basic abc'])('keeps the header %s that its caller has set', async (Authorization) => {
    localStorage.setItem('auth_token', 'new')
    const sent = fakeService(() => ({}))
    await pathCall('GET /user', { headers: { Authorization } })
    expect(sent[0]?.headers.get('Authorization')).toBe(Authorization)
  })

  test('has more time when it carries files', async () => {
    const timeouts: (number | undefined)[] = []
    const adapter = (config: InternalAxiosRequestConfig) => {
      timeouts.push(config.timeout)
      return Promise.resolve({ data: {}, status: 200, statusText: '', headers: {}, config })
    }
    const form = new FormData()
    form.append('message', 'Hello')
    await pathCall('POST /support/conversations', { body: form, adapter })
    form.append('attachments[]', new File(['%PDF'], 'statement.pdf'))
    await pathCall('POST /support/conversations', { body: form, adapter })
    await pathCall('POST /support/conversations', { body: form, adapter, timeout: 1000 })
    expect(timeouts).toEqual([30_000, 300_000, 1000])
  })

  test('follows a forced origin at once, with the names in its address filled in', async () => {
    vi.spyOn(console, 'info').mockImplementation(() => undefined)
    const addresses: (string | undefined)[] = []
    const adapter = (config: InternalAxiosRequestConfig) => {
      addresses.push(config.url)
      return Promise.resolve({ data: {}, status: 200, statusText: '', headers: {}, config })
    }
    localStorage.setItem('forced_api_url', 'https://a.in/')
    await pathCall('GET /admin/skill-knowledge/:file', { at: { file: 'a/b' }, adapter })
    await remoteCall('bot', 'botList', {}, { adapter })
    expect(addresses).toEqual(['https://a.in/api/v1/admin/skill-knowledge/a%2Fb', 'https://a.in/api/v1/bot'])
  })

  test('carries its data in the address by GET and DELETE, and in the body otherwise', async () => {
    const sent = fakeService(() => ({}))
    await pathCall('DELETE /admin/trade-manager-playground/trades', { query: { bot_id: 7 } })
    await pathCall('POST /telegram/login/validate', { body: { token: 'T' } })
    await pathCall('POST /devices/revoke-all-other')
    expect(sent.map(({ verb, params, body }) => [verb, params, body])).toEqual([
      ['delete', { bot_id: 7 }, undefined],
      ['post', undefined, { token: 'T' }],
      ['post', undefined, {}],
    ])
  })
})

test('a call compiles only in the form that the service takes', async () => {
  fakeService(() => ({}))
  await pathCall('GET /devices')
  // @ts-expect-error The id of the device is missing.
  await pathCall('DELETE /devices/:id')
  // @ts-expect-error This address takes a body, and no query.
  await pathCall('POST /telegram/login/validate', { query: { token: 'T' } })
  // @ts-expect-error The service has no such address.
  await pathCall('PUT /devices')
  await remoteCall('bot', 'botShow', { data: { botId: 1 } })
  // @ts-expect-error The method's arguments are nested.
  await remoteCall('bot', 'botShow', { botId: 1 })
  // @ts-expect-error The method's arguments are missing.
  await remoteCall('bot', 'botShow')
  // @ts-expect-error An argument is misspelt.
  await remoteCall('bot', 'botList', { stateFilter: 'true' })
  // @ts-expect-error Another resource has the method.
  await remoteCall('trade', 'botList')
})

describe('a 401', () => {
  const refuse = () => fakeService(() => new Refusal(401))

  test('ends the session and remembers the screen', async () => {
    refuse()
    await expect(remoteCall('bot', 'botList')).rejects.toThrow()
    expect(signOut).toHaveBeenCalledExactlyOnceWith('/bots?page=2')
  })

  test.each(['/login?redirect=%2Fbots', '/logout'])('changes nothing on %s', async (path) => {
    shown = path
    refuse()
    await expect(remoteCall('bot', 'botList')).rejects.toThrow()
    expect(signOut).not.toHaveBeenCalled()
  })

  test('ends the session whose token another tab has removed', async () => {
    localStorage.setItem('auth_token', 'T')
    http.defaults.headers.common.Authorization = 'Bearer T'
    fakeService(() => {
      localStorage.removeItem('auth_token')
      return new Refusal(401)
    })
    await expect(remoteCall('bot', 'botList')).rejects.toThrow()
    delete http.defaults.headers.common.Authorization
    expect(signOut).toHaveBeenCalledOnce()
  })

  test.each([
    ['an earlier token', 'old'],
    ['no token', ''],
  ])('to a request with %s leaves the present session alone', async (_, token) => {
    localStorage.setItem('auth_token', token)
    fakeService(() => {
      localStorage.setItem('auth_token', 'new')
      return new Refusal(401)
    })
    await expect(remoteCall('bot', 'botList')).rejects.toMatchObject({ isOutdated: true })
    expect(signOut).not.toHaveBeenCalled()
  })

  test('to a request that keeps the session signs nobody out', async () => {
    refuse()
    await expect(pathCall('GET /user', { keepsSession: true })).rejects.toThrow('An error occurred')
    expect(signOut).not.toHaveBeenCalled()
  })
})

describe('a failure', () => {
  const failureOf = (request: Promise<unknown>) =>
    request.then(
      () => undefined,
      (error: unknown) => error,
    )

  test.each([
    ['method', () => remoteCall('bot', 'botList')],
    ['address', () => pathCall('GET /devices')],
  ])('has the same form after a call by %s', async (_, ask) => {
    fakeService(() => new Refusal(422, { message: 'Wrong', errors: { name: ['Taken'] } }))
    const failure = await failureOf(ask())
    expect(failure).toBeInstanceOf(ServiceFailure)
    expect(failure).toMatchObject({ message: 'Wrong', status: 422, body: { errors: { name: ['Taken'] } } })
    expect(hasUnknownOutcome(failure)).toBe(false)
  })

  test.each([
    [() => Promise.reject(new AxiosError('timeout', 'ECONNABORTED')), 'The service did not answer in time', true],
    [() => Promise.reject(new AxiosError('Network Error', 'ERR_NETWORK')), 'Network Error', true],
    [() => new Refusal(504, '<h1>Gateway timeout</h1>'), 'Request failed with status code 504', true],
    [() => '<!DOCTYPE html><title>Wi-Fi</title>', 'Another page answered in place of the service', true],
    [() => new Refusal(500, {}), 'Request failed with status code 500', true],
    [() => new Refusal(500, { message: 'Server Error' }), 'Server Error', true],
    [() => new Refusal(500, { message: 'The broker is down' }), 'The broker is down', false],
    [() => new Refusal(503, {}), 'Request failed with status code 503', false],
    [() => ({ success: false, message: 'No' }), 'No', false],
  ])('tells its reason, and whether the outcome is unknown (%#)', async (answer, message, isOpen) => {
    fakeService(answer)
    const failure = await failureOf(remoteCall('bot', 'botList'))
    expect((failure as Error).message).toEqual(message)
    expect(hasUnknownOutcome(failure)).toEqual(isOpen)
  })
})

test.each([
  ['request', () => Promise.reject(new AxiosError('Request aborted', 'ECONNABORTED'))],
  ['answer', () => ''],
])('a broken-off %s fails, but only if the page is still there afterwards', async (_, answer) => {
  vi.useFakeTimers()
  fakeService(answer)
  window.dispatchEvent(new Event('beforeunload'))
  const fail = vi.fn()
  remoteCall('bot', 'botList').catch(fail)
  await vi.advanceTimersByTimeAsync(9000)
  expect(fail).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(fail).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('a call that must not happen twice is still known as one after another page has answered it', async () => {
  fakeService(() => '<!DOCTYPE html><title>Wi-Fi</title>')
  const credit = remoteCall('admin', 'addUserMainWalletBalance', { data: { userId: 1, amount: 5 } })
  await expect(credit).rejects.toMatchObject({ isOnceOnly: true })
})

test.each([
  [500, { message: 'Server Error' }, true],
  [503, '', true],
  [500, { success: false, message: 'Declined' }, false],
  [500, { error: 'Declined' }, false],
  [422, { message: 'No such plan' }, false],
])(
  'a call that must not happen twice, answered with %i and %j, may have been carried out: %s',
  async (status, body, isOpen) => {
    fakeService(() => new Refusal(status, body))
    const at = { id: 1 }
    const notice = { channel_type: 'announcement', title: 'Hello', message: 'Hello' } as const
    for (const request of [
      remoteCall('admin', 'addUserMainWalletBalance', { data: { userId: 1, amount: 5 } }),
      remoteCall('bot', 'saveBot', { data: { name: 'New' } }),
      remoteCall('trade', 'bulkCloseTrades', { data: { tradeIds: [1] } }),
      pathCall('POST /my-investments/payouts/:id/withdraw', { at }),
      pathCall('POST /admin/notifications/public', { body: notice }),
      pathCall('POST /admin/notifications/:id/republish', { at }),
      pathCall('POST /admin/investment-plans/:id/duplicate', { at, body: { name: 'Copy' } }),
    ]) {
      await expect(request).rejects.toSatisfy((failure) => hasUnknownOutcome(failure) === isOpen)
    }
  },
)

test('a call that may be repeated has failed when the service is busy', async () => {
  fakeService(() => new Refusal(503, {}))
  for (const request of [
    remoteCall('bot', 'saveBot', { data: { id: 7, name: 'Renamed' } }),
    pathCall('GET /admin/campaigns', { query: { page: 1, per_page: 20 } }),
    pathCall('POST /admin/notifications/:id/pin', { at: { id: 1 } }),
  ]) {
    await expect(request).rejects.toSatisfy((failure) => !hasUnknownOutcome(failure))
  }
})

test.each([
  [{ message: 'No' }, 'No'],
  [{ message: { a: 1 } }, '{"a":1}'],
  [{}, 'An error occurred'],
  ['<h1>Bad gateway</h1>', 'An error occurred'],
  [null, 'Request failed with status code 500'],
])('a request that keeps the session fails after the answer %j with "%s"', async (body, message) => {
  fakeService(() => new Refusal(500, body))
  await expect(pathCall('GET /user', { keepsSession: true })).rejects.toThrow(message)
})

test('a refusal is a failure, whatever its status, unless the caller takes it as an answer', async () => {
  const refusal = { success: false, message: 'Not now', data: null }
  fakeService(() => refusal)
  await expect(pathCall('GET /devices')).rejects.toThrow('Not now')
  await expect(remoteCall('bot', 'saveBot', { data: {} })).rejects.toThrow('Not now')
  expect(await pathCall('GET /devices', { takesRefusal: true })).toEqual(refusal)
})

test('the failure of a sign-in holds neither the password nor the token', async () => {
  localStorage.setItem('auth_token', 'secret-token')
  fakeService(() => new Refusal(422, { message: 'Wrong', errors: { email: ['Wrong'] } }))
  const body = { email: 'a@b.in', password: 'secret-word', website: '' }
  const failure = await pathCall('POST /login', { body }).catch((error: unknown) => error)
  expect(failure).toBeInstanceOf(ServiceFailure)
  expect([String(failure), JSON.stringify(failure)].join()).not.toContain('secret')
})

test.each([
  [{ data: { data: [1] } }, [1]],
  [{ data: { id: 1 } }, { id: 1 }],
  [{ id: 1 }, { id: 1 }],
])('the answer in %j is %j', (body, data) => expect(answerData<unknown>(body)).toEqual(data))
