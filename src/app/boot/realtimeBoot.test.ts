import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { START_LOCATION } from 'vue-router'
import { useAuthStore } from '@/stores/authStore'
import type { Notification } from '@/types/notification'
import type { SessionUser } from '@/types/session'
import { getRealtimeClient, realtimeOptions } from '../realtime'
import { realtimeBoot, toastOf } from './realtimeBoot'

const pushers: { channels: string[]; token: () => string; open: boolean }[] = []

vi.mock('pusher-js', () => ({
  default: class {
    private readonly own = { channels: [] as string[], token: () => '', open: true }
    connection = { bind: () => undefined }
    constructor(_: string, options: ReturnType<typeof realtimeOptions>) {
      this.own.token = () => options.channelAuthorization.headersProvider().Authorization
      pushers.push(this.own)
    }
    subscribe(name: string) {
      this.own.channels.push(name)
      return { bind: () => undefined }
    }
    disconnect() {
      this.own.open = false
    }
  },
}))

const router = { push: vi.fn(), currentRoute: ref(START_LOCATION) }
const person = (id: number) => ({ id, name: '', role: 5 }) as SessionUser

beforeEach(() => {
  localStorage.clear()
  pushers.length = 0
  setActivePinia(createPinia())
  vi.spyOn(console, 'info').mockImplementation(() => undefined)
})

test('one connection follows the session: sign-in, a new token, another user, sign-out', async () => {
  const auth = useAuthStore()
  realtimeBoot(router)
  expect(getRealtimeClient()).toBeNull()
  auth.storeToken('T7', person(7))
  await expect.poll(() => pushers).toHaveLength(1)
  expect(pushers[0]?.channels).toEqual([
    'private-user.7',
    'notifications.bot',
    'notifications.trade',
    'notifications.market',
    'notifications.announcement',
  ])
  auth.storeToken('T7-renewed', person(7))
  expect(pushers.length).toBe(1)
  expect(pushers[0]?.token()).toBe('Bearer T7-renewed')
  auth.storeToken('T8', person(8))
  await expect.poll(() => pushers).toHaveLength(2)
  expect(pushers.map(({ open }) => open)).toEqual([false, true])
  expect(pushers[1]?.token()).toBe('Bearer T8')
  auth.clearToken()
  expect(getRealtimeClient()).toBeNull()
  await expect.poll(() => pushers.map(({ open }) => open)).toEqual([false, false])
})

test.each([
  ['https:', 'wss:'],
  ['http:', 'ws:'],
  ['capacitor:', 'wss:'],
])('a page over %s is connected by %s', async (protocol, kind) => {
  const opened: string[] = []
  class Socket {
    constructor(address: string) {
      opened.push(address)
    }
    close = () => undefined
  }
  vi.stubGlobal('WebSocket', Socket)
  const { default: Pusher } = await vi.importActual<typeof import('pusher-js')>('pusher-js/dist/web/pusher.js')
  const options = realtimeOptions(() => 'T', { protocol, hostname: 'h', port: '' })
  new Pusher('key', options).disconnect()
  expect(opened).toEqual([expect.stringContaining(`${kind}//realtime.orvixbot.example:8080/app/key?`)])
})

test.each([
  ['announcement', 'warning', 8000, 'campaign', 'announcement-toast'],
  ['bot', 'info', 5000, 'precision_manufacturing', ''],
  ['unheard', 'info', 5000, 'notifications', ''],
])('a notification of %s looks its own way', (channel, type, timeout, icon, classes) => {
  const notification = { title: 'T', message: 'M', channel_type: channel } as Notification
  expect(toastOf(notification, router)).toMatchObject({ type, timeout, icon, classes, message: 'T', caption: 'M' })
})
