import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { Router } from 'vue-router'
import { awaitGoogleReturn } from './googleReturn'
import { listenForPhoneEvents } from './phoneEvents'

type Listener = (event: unknown) => void
const bridge = vi.hoisted(() => {
  const listeners = new Map<string, Listener[]>()
  const addListener = (name: string, listener: Listener) => {
    listeners.set(name, [...(listeners.get(name) ?? []), listener])
    return Promise.resolve({ remove: () => Promise.resolve() })
  }
  return { listeners, addListener, calls: [] as [string, unknown][], permission: 'granted' }
})
const called = (name: string) => (argument: unknown) => {
  bridge.calls.push([name, argument])
  return Promise.resolve()
}

vi.mock('@capacitor/app', () => ({ App: { addListener: bridge.addListener } }))
vi.mock('@capacitor/browser', () => ({ Browser: { close: () => called('close browser')(undefined) } }))
vi.mock('@capacitor/local-notifications', () => ({
  LocalNotifications: {
    /** Plug-ins answer to every name, `then` included: code that awaits a plug-in itself never goes on. */
    then: () => undefined,
    addListener: bridge.addListener,
    requestPermissions: () => Promise.resolve({ display: bridge.permission }),
    createChannel: called('channel'),
    registerActionTypes: called('types'),
    cancel: called('cancel'),
    schedule: called('schedule'),
  },
}))

const fire = (name: string, event: unknown = {}) => bridge.listeners.get(name)?.forEach((listener) => listener(event))

beforeEach(() => {
  bridge.listeners.clear()
  bridge.calls.length = 0
  vi.spyOn(console, 'info').mockImplementation(() => undefined)
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
})

describe('links and taps that open the phone app', () => {
  const push = vi.fn()
  beforeEach(async () => {
    push.mockReset()
    await listenForPhoneEvents({ push } as unknown as Router)
  })

  test('bring a Google return to the sign-in and close its page, unless a flow waits for it', async () => {
    for (const url of ['orvixbot://x?google_exchange=&a=1', 'not an address google_error', 'orvixbot://x?a=1']) {
      fire('appUrlOpen', { url })
    }
    expect(push).not.toHaveBeenCalled()
    const release = awaitGoogleReturn()
    fire('appUrlOpen', { url: 'orvixbot://x?google_exchange=E' })
    expect(push).not.toHaveBeenCalled()
    release()
    release()
    fire('appUrlOpen', { url: 'orvixbot://x?google_exchange=E&a=1' })
    expect(push).toHaveBeenCalledExactlyOnceWith({ path: '/login', query: { google_exchange: 'E', a: '1' } })
    await expect.poll(() => bridge.calls.filter(([name]) => name === 'close browser')).toHaveLength(1)
  })

  test.each([
    ['settings', '/profile'],
    ['unheard', '/dashboard'],
  ])('open the screen of the action %s', (actionId, route) => {
    const tap = (type: string) =>
      fire('localNotificationActionPerformed', { actionId, notification: { extra: { type } } })
    tap('other')
    tap('login')
    expect(push).toHaveBeenCalledExactlyOnceWith(route)
  })
})

test("an iPhone is asked for no channel, and its notification's shortcuts open the app", async () => {
  vi.stubGlobal('webkit', { messageHandlers: { bridge: {} } })
  await listenForPhoneEvents({ push: vi.fn() } as unknown as Router)
  const opens = { foreground: true }
  expect(bridge.calls).toMatchObject([['types', { types: [{ actions: [opens, opens, opens, opens, opens] }] }]])
})

describe('the welcome notification', () => {
  test.each([
    ['granted', ['cancel', 'schedule']],
    ['denied', []],
  ])('with permission %s', async (permission, calls) => {
    bridge.permission = permission
    const { showLoginNotification } = await import('./loginNotification')
    await showLoginNotification('Asha')
    expect(bridge.calls.map(([name]) => name)).toEqual(calls)
  })
})

test('coming back to the app runs every callback, also after one that throws', async () => {
  const { offAppResume, onAppResume } = await import('./appResumer')
  const runs: string[] = []
  const gone = () => runs.push('gone')
  await onAppResume(() => {
    throw new Error('broken')
  })
  await onAppResume(gone)
  await onAppResume(() => runs.push('last'))
  offAppResume(gone)
  fire('resume')
  expect(runs).toEqual(['last'])
})
