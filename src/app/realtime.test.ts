import type Pusher from 'pusher-js'
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { connectRealtime, disconnectRealtime } from './realtime'
import { useChannel } from './useChannel'

type Handler = (payload?: unknown) => void

/** A stand-in for the connection's channels: which are open, and who listens to what. */
class FakePusher {
  static channels = new Map<string, { subscribed: boolean; bound: [string, Handler][] }>()
  static tellState: Handler
  connection = {
    bind(event: string, handler: Handler) {
      if (event === 'state_change') FakePusher.tellState = handler
    },
  }
  disconnect = () => undefined

  subscribe(name: string) {
    const channel = FakePusher.channels.get(name) ?? { subscribed: false, bound: [] }
    FakePusher.channels.set(name, channel)
    return Object.assign(channel, {
      bind: (event: string, handler: Handler) => channel.bound.push([event, handler]),
      unbind(event: string, handler: Handler) {
        channel.bound = channel.bound.filter(([name, held]) => name !== event || held !== handler)
      },
    })
  }

  unsubscribe(name: string) {
    FakePusher.channels.delete(name)
  }
}

afterEach(() => vi.useRealTimers())

function screen() {
  const scope = effectScope()
  const heard = vi.fn()
  const joined = vi.fn()
  scope.run(() => useChannel(() => 'news', { '.told': heard }, { public: true, joined }))
  return { heard, joined, leave: () => scope.stop() }
}

it('keeps a channel open for as long as anyone listens on it', () => {
  connectRealtime(FakePusher as unknown as typeof Pusher, () => '')
  const first = screen()
  const second = screen()
  const channel = FakePusher.channels.get('news')
  if (!channel) throw new Error('The channel is not open')
  const tell = (event: string) => channel.bound.forEach(([name, handler]) => name === event && handler())

  tell('pusher:subscription_succeeded')
  first.leave()
  tell('told')
  expect(first.heard.mock.calls.length).toBe(0)
  expect(second.heard.mock.calls.length).toBe(1)

  channel.subscribed = true
  const late = screen()
  expect([second, late].map(({ joined }) => joined.mock.calls.length)).toEqual([1, 1])
  second.leave()
  expect(FakePusher.channels.has('news')).toBe(true)
  late.leave()
  expect(FakePusher.channels.has('news')).toBe(false)
})

it('joins and leaves only what differs when its channels change, and all when the line is replaced', async () => {
  const connect = () => connectRealtime(FakePusher as unknown as typeof Pusher, () => '')
  connect()
  const ids = ref([1, 2, 3])
  const heard = vi.fn()
  const desk = effectScope()
  desk.run(() => useChannel(() => ids.value.map((id) => `chat.${id}`), { '.told': heard }))
  const other = effectScope()
  other.run(() => useChannel(() => 'chat.2', { '.told': vi.fn() }))
  const joinings = vi.spyOn(FakePusher.prototype, 'subscribe')
  const open = () => [...FakePusher.channels.keys()]

  ids.value = [4, 3]
  await nextTick()
  expect(joinings.mock.calls).toEqual([['private-chat.4']])
  expect(open()).toEqual(['private-chat.2', 'private-chat.3', 'private-chat.4'])

  FakePusher.channels.clear()
  connect()
  await nextTick()
  expect(open().sort()).toEqual(['private-chat.2', 'private-chat.3', 'private-chat.4'])
  FakePusher.channels.get('private-chat.3')?.bound.forEach(([, handler]) => handler())
  expect(heard).toHaveBeenCalledOnce()

  other.stop()
  desk.stop()
  expect(open()).toEqual([])
})

it('opens many channels a few at a time, also once a broken line is back', async () => {
  FakePusher.channels.clear()
  connectRealtime(FakePusher as unknown as typeof Pusher, () => '')
  FakePusher.tellState({ current: 'connected' })
  const desk = effectScope()
  const joined = vi.fn()
  desk.run(() => useChannel(() => Array.from({ length: 20 }, (_, id) => `chat.${id}`), {}, { joined }))
  const answer = (event: string, count = 1) => {
    for (const { bound } of [...FakePusher.channels.values()].slice(-count))
      for (const [name, handler] of [...bound]) if (name === `pusher:subscription_${event}`) handler()
  }

  expect(FakePusher.channels.size).toBe(4)
  answer('succeeded', 2)
  answer('error')
  expect(FakePusher.channels.size).toBe(7)
  expect(joined).toHaveBeenCalledTimes(2)
  while (FakePusher.channels.size < 20) answer('succeeded', 4)

  FakePusher.tellState({ current: 'connecting' })
  await nextTick()
  expect(FakePusher.channels.size).toBe(4)
  FakePusher.tellState({ current: 'connected' })
  answer('succeeded', 4)
  expect(FakePusher.channels.size).toBe(8)
  desk.stop()
  expect(FakePusher.channels.size).toBe(0)
})

it('tries a channel that was not opened again, less and less often, unless it is forbidden or left', () => {
  vi.useFakeTimers()
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  FakePusher.channels.clear()
  connectRealtime(FakePusher as unknown as typeof Pusher, () => '')
  const first = screen()
  const second = screen()
  const tries = vi.spyOn(FakePusher.prototype, 'subscribe').mockClear()
  const answer = (event: string, payload?: object) => {
    const { bound } = FakePusher.channels.get('news') ?? { bound: [] }
    for (const [name, handler] of [...bound]) if (name === `pusher:subscription_${event}`) handler(payload)
  }
  const triesWithin = (seconds: number) => {
    tries.mockClear()
    vi.advanceTimersByTime(seconds * 1000)
    return tries.mock.calls.length
  }

  answer('error', { status: 502 })
  expect([triesWithin(1.9), triesWithin(0.1)]).toEqual([0, 1])
  answer('error', { status: 429 })
  expect([triesWithin(3.9), triesWithin(0.1)]).toEqual([0, 1])
  answer('succeeded')
  expect(second.joined).toHaveBeenCalledOnce()
  answer('error', { status: 502 })
  expect(triesWithin(2)).toBe(1)
  answer('error', { status: 403 })
  expect(triesWithin(600)).toBe(0)

  answer('error', { status: 502 })
  first.leave()
  second.leave()
  expect(triesWithin(600)).toBe(0)
  const last = screen()
  answer('error', { status: 502 })
  connectRealtime(FakePusher as unknown as typeof Pusher, () => '')
  expect(triesWithin(600)).toBe(0)
  last.leave()
})

it('logs why the server refuses something on an open line', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'info').mockReturnValue()
  const line: { onopen?: () => void; onmessage?: (message: { data: string }) => void } = {}
  vi.stubGlobal('WebSocket', function open() {
    return Object.assign(line, { send: () => undefined, close: () => undefined })
  })
  const { default: Client } = await vi.importActual<typeof import('pusher-js')>('pusher-js/dist/web/pusher.js')
  connectRealtime(Client, () => '')
  const say = (event: string, data: object) => line.onmessage?.({ data: JSON.stringify({ event, data }) })

  line.onopen?.()
  say('pusher:connection_established', { socket_id: '1.2', activity_timeout: 120 })
  say('pusher:error', { code: 4009, message: 'Connection is unauthorized' })
  expect(log.mock.calls).toEqual([['[Realtime] Error:', new Error('Connection is unauthorized')]])
  disconnectRealtime()
})
