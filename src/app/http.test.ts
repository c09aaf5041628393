import { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { ServiceFailure, hasUnknownOutcome } from '@/shared/failures'
import { Refusal, fakeService } from '@/testing/fakeService'
import { apiService } from './apiService'
import { handleSignedOut, http } from './http'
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

  test.each([
    ['Bearer old', 'Bearer new', 'Bearer old'],
    ['Basic abc', 'Basic abc', 'Basic abc'],
  ])('with the header %s leaves as %s or %s', async (Authorization, throughService, throughShared) => {
    localStorage.setItem('auth_token', 'new')
    const sent = fakeService(() => ({}))
    await apiService.get('/v1/user', { headers: { Authorization } })
    await http.get('/v1/user', { headers: { Authorization } })
    expect(sent.map((request) => request.headers.get('Authorization'))).toEqual([throughService, throughShared])
  })

  test('has longer to bring files to the service than words', async () => {
    const timeouts: (number | undefined)[] = []
    const adapter = (config: InternalAxiosRequestConfig) => {
      timeouts.push(config.timeout)
      return Promise.resolve({ data: {}, status: 200, statusText: '', headers: {}, config })
    }
    const form = new FormData()
    form.append('message', 'Hello')
    await http.post('/v1/message', form, { adapter })
    form.append('attachments[]', new File(['%PDF'], 'statement.pdf'))
    await http.post('/v1/message', form, { adapter })
    await http.post('/v1/message', form, { adapter, timeout: 1000 })
    expect(timeouts).toEqual([30_000, 300_000, 1000])
  })

  test('follows a forced origin at once', async () => {
    vi.spyOn(console, 'info').mockImplementation(() => undefined)
    const addresses: string[] = []
    fakeService(() => ({}))
    for (const client of [http, apiService.getHttpClient()]) {
      const adapter = client.defaults.adapter
      client.defaults.adapter = (config) => {
        addresses.push(client.getUri(config))
        return (adapter as (config: unknown) => Promise<never>)(config)
      }
    }
    localStorage.setItem('forced_api_url', 'https://a.in/')
    await http.get('/v1/user')
    await apiService.get('/v1/user')
    await remoteCall('bot', 'botList')
    expect(addresses).toEqual(['https://a.in/api/v1/user', 'https://a.in/api/v1/user', 'https://a.in/api/v1/bot'])
  })
})

test('a remote call compiles only as its method takes it', async () => {
  fakeService(() => ({}))
  await remoteCall('bot', 'botShow', { data: { botId: 1 } })
  // @ts-expect-error The method's arguments are nested.
  await remoteCall('bot', 'botShow', { botId: 1 })
  // @ts-expect-error It needs its arguments.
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
    await expect(remoteCall('bot', 'botList')).rejects.toThrow()
    expect(signOut).not.toHaveBeenCalled()
  })

  test('through the API client signs nobody out', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined)
    refuse()
    await expect(apiService.get('/v1/user')).rejects.toThrow('An error occurred')
    expect(signOut).not.toHaveBeenCalled()
  })
})

describe('a failure', () => {
  const failureOf = (request: Promise<unknown>) =>
    request.then(
      () => undefined,
      (error: unknown) => error,
    )
  const clients = {
    shared: () => remoteCall('bot', 'botList'),
    service: () => apiService.get('/v1/x', {}, { skipErrorHandling: true }),
  }

  test.each(['shared', 'service'] as const)('is the same through the %s client', async (name) => {
    fakeService(() => new Refusal(422, { message: 'Wrong', errors: { name: ['Taken'] } }))
    const failure = await failureOf(clients[name]())
    expect(failure).toBeInstanceOf(ServiceFailure)
    expect(failure).toMatchObject({ message: 'Wrong', status: 422, body: { errors: { name: ['Taken'] } } })
    expect(hasUnknownOutcome(failure)).toBe(false)
  })

  test.each([
    [() => Promise.reject(new AxiosError('timeout', 'ECONNABORTED')), 'The service did not answer in time', true],
    [() => Promise.reject(new AxiosError('Network Error', 'ERR_NETWORK')), 'Network Error', true],
    [() => new Refusal(504, '<h1>Gateway timeout</h1>'), 'Request failed with status code 504', true],
    [() => '<!DOCTYPE html><title>Wi-Fi</title>', 'Another page answered in place of the service', true],
    [() => new Refusal(500, {}), 'Request failed with status code 500', false],
    [() => ({ success: false, message: 'No' }), 'No', false],
  ])('without an answer of the service leaves the outcome open (%#)', async (answer, message, isOpen) => {
    fakeService(answer)
    const failure = await failureOf(clients.shared())
    expect([(failure as Error).message, hasUnknownOutcome(failure)]).toEqual([message, isOpen])
  })
})

test.each([
  [500, { message: 'Server Error' }, true],
  [503, '', true],
  [500, { success: false, message: 'Declined' }, false],
  [500, { error: 'Declined' }, false],
  [422, { message: 'No such plan' }, false],
])('a payment answered with %i and %j leaves its outcome open: %s', async (status, body, isOpen) => {
  fakeService(() => new Refusal(status, body))
  const credit = remoteCall('admin', 'addUserMainWalletBalance', { data: { userId: 1, amount: 5 } })
  const withdrawal = apiService.post('/v1/investments/payouts/1/withdraw', {}, {}, { skipErrorHandling: true })
  for (const request of [credit, withdrawal]) {
    await expect(request).rejects.toSatisfy((failure) => hasUnknownOutcome(failure) === isOpen)
  }
})

describe('the API client', () => {
  test.each([
    [[1, 2], { data: [1, 2] }],
    [null, { data: null }],
    [{ id: 1 }, { data: { id: 1 } }],
    [
      { data: [], meta: {} },
      { data: [], meta: {} },
    ],
  ])('answers %j as %j', async (body, answer) => {
    fakeService(() => body)
    expect(await apiService.get('/v1/x')).toEqual(answer)
  })

  test.each([
    [{ message: 'No' }, 'No'],
    [{ message: { a: 1 } }, '{"a":1}'],
    [{}, 'An error occurred'],
    ['<h1>Bad gateway</h1>', 'An error occurred'],
    [null, 'Request failed with status code 500'],
  ])('turns the failure %j into "%s"', async (body, message) => {
    fakeService(() => new Refusal(500, body))
    await expect(apiService.get('/v1/x', {}, { skipErrorHandling: true })).rejects.toThrow(message)
  })

  test('takes a refusal for a failure, whatever the status', async () => {
    fakeService(() => ({ success: false, message: 'Not now', data: null }))
    await expect(apiService.get('/v1/x', {}, { skipErrorHandling: true })).rejects.toThrow('Not now')
    await expect(remoteCall('bot', 'saveBot', { data: {} })).rejects.toThrow('Not now')
    await expect(http.get('/v1/x')).rejects.toThrow('Not now')
  })

  test('logs a failed sign-in without the password or the token', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
    localStorage.setItem('auth_token', 'secret-token')
    fakeService(() => new Refusal(422, { message: 'Wrong', errors: { email: ['Wrong'] } }))
    await expect(apiService.post('/v1/login', { password: 'secret-word' })).rejects.toThrow('Wrong')
    expect(log).toHaveBeenCalledTimes(4)
    const logged = log.mock.calls.flat().flatMap((value) => [String(value), JSON.stringify(value)])
    expect(logged.join()).not.toContain('secret')
    expect(log.mock.calls[3]?.[1]).toBeInstanceOf(ServiceFailure)
  })
})

test.each([
  [{ data: { data: [1] } }, [1]],
  [{ data: { id: 1 } }, { id: 1 }],
  [{ id: 1 }, { id: 1 }],
])('the answer in %j is %j', (body, data) => expect(answerData(body)).toEqual(data))
