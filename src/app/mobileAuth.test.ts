import { beforeEach, expect, test, vi } from 'vitest'
import { endSession } from '@/shared/loads/sessionGuard'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import { isGoogleReturnAwaited } from './googleReturn'
import { startBrokerAuth, startGoogleAuth } from './mobileAuth'

type Listener = (event: { url: string }) => void

/** A stand-in for the phone bridge: the listeners by event, the opened pages, and the plug-in that is missing. */
const bridge = vi.hoisted(() => ({
  listeners: new Map<string, Set<Listener>>(),
  opened: [] as string[],
  missing: '',
}))

vi.mock('@/shared/page/nativeApp', () => ({ isNativeApp: () => bridge.missing !== 'phone' }))
vi.mock('@capacitor/core', () => ({ Capacitor: { isPluginAvailable: (name: string) => name !== bridge.missing } }))

const addListener = vi.hoisted(() => (name: string, listener: Listener) => {
  const all = bridge.listeners.get(name) ?? new Set()
  bridge.listeners.set(name, all.add(listener))
  return Promise.resolve({ remove: () => Promise.resolve(void all.delete(listener)) })
})
vi.mock('@capacitor/app', () => ({ App: { addListener } }))
vi.mock('@capacitor/browser', () => ({
  Browser: {
    addListener,
    open: ({ url }: { url: string }) => Promise.resolve(void bridge.opened.push(url)),
    close: () => Promise.reject(new Error('Not open')),
  },
}))

const tell = (name: string, url = '') => [...(bridge.listeners.get(name) ?? [])].forEach((listen) => listen({ url }))
const listening = () => [...bridge.listeners.values()].reduce((sum, { size }) => sum + size, 0)
const settled = () => vi.advanceTimersByTimeAsync(0)

const CODE = 'c'.repeat(64)
const ANSWER = { token: 'T', user: { id: 7 } }
function callbacks() {
  const takeBack = vi.fn()
  return { done: vi.fn(), failed: vi.fn(() => takeBack), takeBack }
}

let sent: SentRequest[]

beforeEach(() => {
  vi.useFakeTimers()
  bridge.listeners.clear()
  bridge.opened.length = 0
  bridge.missing = ''
  sent = fakeService(() => ANSWER)
  return () => vi.useRealTimers()
})

test('a Google return is exchanged once and ends the flow', async () => {
  const { done, failed } = callbacks()
  await startGoogleAuth('login', done, failed)
  expect(bridge.opened[0]).toMatch(/\/auth\/google\?return_to=login&mobile_app=true$/)

  const second = callbacks()
  await startGoogleAuth('login', second.done, second.failed)
  expect(second.failed).toHaveBeenCalledWith('Authentication already in progress')

  tell('appUrlOpen', 'orvixbot://app/bots')
  expect(isGoogleReturnAwaited()).toBe(true)
  tell('appUrlOpen', `orvixbot://app/login?google_exchange=${CODE}`)
  tell('appUrlOpen', `orvixbot://app/login?google_exchange=${CODE}`)
  expect(isGoogleReturnAwaited()).toBe(true)
  tell('browserFinished')
  await settled()
  expect(sent.map(({ path }) => path)).toEqual(['/sanctum/csrf-cookie', '/v1/auth/google/exchange'])
  expect(sent[1]?.body).toEqual({ exchange_token: CODE })
  expect(done).toHaveBeenCalledExactlyOnceWith(ANSWER)
  expect(failed.mock.calls.length).toBe(0)
  expect(listening()).toBe(0)
  expect(isGoogleReturnAwaited()).toBe(false)
})

test.each([
  ['an error code', () => tell('appUrlOpen', 'orvixbot://app/login?google_error=cancelled'), 'cancelled'],
  ['a closed page', () => tell('browserFinished'), 'Authentication was cancelled'],
  ['no return', () => tell('resume'), 'Authentication was interrupted. Please try again.'],
  ['a return without a usable code', () => tell('appUrlOpen', 'orvixbot://app/?google_exchange=short'), undefined],
  ['a return of the other kind', () => tell('appUrlOpen', 'orvixbot://app/?upstox_success=1'), undefined],
])('%s ends a Google flow', async (_, happen, message) => {
  const { done, failed } = callbacks()
  await startGoogleAuth('signup', done, failed)
  happen()
  await vi.advanceTimersByTimeAsync(1500)
  expect(failed.mock.calls).toEqual(message ? [[message]] : [])
  expect(done).not.toHaveBeenCalled()
  expect(listening()).toBe(0)
  expect(isGoogleReturnAwaited()).toBe(false)
})

test('coming back to the app late does not disturb the next flow', async () => {
  const first = callbacks()
  await startGoogleAuth('login', first.done, first.failed)
  tell('resume')
  tell('browserFinished')
  await settled()
  const next = callbacks()
  await startGoogleAuth('login', next.done, next.failed)
  await vi.advanceTimersByTimeAsync(2000)
  expect(first.failed.mock.calls.length).toBe(1)
  expect(next.failed.mock.calls.length).toBe(0)
  tell('browserFinished')
  await settled()
})

test.each([
  ['https://broker.example/grant', 'https://broker.example/grant?mobile_app=true'],
  ['https://broker.example/grant?client=1', 'https://broker.example/grant?client=1&mobile_app=true'],
])('a broker grants access at %s', async (address, opened) => {
  const { done, failed } = callbacks()
  await startBrokerAuth(address, done, failed)
  expect(bridge.opened).toEqual([opened])
  tell('appUrlOpen', 'orvixbot://app/dashboard?upstox_success=1')
  await settled()
  expect(done.mock.calls.length).toBe(1)
  expect(failed.mock.calls.length).toBe(0)
  expect(listening()).toBe(0)
})

test('a broker’s success still counts after the visit was given up, once and for the same person', async () => {
  const visit = async (giveUp: string) => {
    const { done, failed, takeBack } = callbacks()
    await startBrokerAuth('https://broker.example/grant', done, failed)
    tell(giveUp)
    await vi.advanceTimersByTimeAsync(1500)
    expect(failed).toHaveBeenCalledOnce()
    return { done, failed, takeBack }
  }
  const succeed = async () => {
    tell('appUrlOpen', 'orvixbot://app/dashboard?upstox_success=1')
    await settled()
  }

  const late = await visit('resume')
  tell('appUrlOpen', 'orvixbot://app/dashboard?upstox_error=Refused')
  await settled()
  expect(late.takeBack.mock.calls.length).toBe(0)
  await succeed()
  await succeed()
  expect(late.done.mock.calls.length).toBe(1)
  expect(late.failed.mock.calls.length).toBe(1)
  expect(late.takeBack.mock.calls.length).toBe(1)
  expect(listening()).toBe(0)

  const overtaken = await visit('browserFinished')
  const next = await visit('resume')
  await succeed()
  expect(overtaken.done.mock.calls.length).toBe(0)
  expect(next.done.mock.calls.length).toBe(1)

  const formerPerson = await visit('resume')
  endSession()
  await succeed()
  const yesterday = await visit('resume')
  vi.setSystemTime(Date.now() + 3_600_000)
  await succeed()
  expect(formerPerson.done.mock.calls.length).toBe(0)
  expect(yesterday.done.mock.calls.length).toBe(0)
})

test.each([
  ['phone', 'Mobile authentication is not available'],
  ['Browser', 'Mobile authentication is not available'],
  ['App', 'The phone bridge plug-ins are not available'],
])('says what is missing: %s', async (missing, message) => {
  bridge.missing = missing
  const { done, failed } = callbacks()
  await startGoogleAuth('login', done, failed)
  expect(failed.mock.calls).toEqual([[message]])
  expect(isGoogleReturnAwaited()).toBe(false)
})

test('a failed exchange is told in the service’s words', async () => {
  fakeService(({ verb }) => (verb === 'post' ? new Refusal(422, { message: 'This sign-in has expired.' }) : {}))
  const { done, failed } = callbacks()
  await startGoogleAuth('login', done, failed)
  tell('appUrlOpen', `orvixbot://app/login?google_exchange=${CODE}`)
  await settled()
  expect(failed).toHaveBeenCalledExactlyOnceWith('This sign-in has expired.')
})
