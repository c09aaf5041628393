import type { Channel, default as Pusher } from 'pusher-js'
import { ref, shallowRef } from 'vue'
import { logFailure } from '@/shared/answers/failures'
import { readAnswer } from '@/shared/answers/readAnswer'
import { buildSettings } from '@/shared/buildSettings'
import { noteChange } from '@/shared/loads/sharedAnswers'
import { serviceAddress } from './config'
import { bearer } from './sessionToken'

/**
 * One listener's hold on a channel. Several holds on the same channel don't notice each other. An event written with a
 * leading dot is the server's full name; any other gets the server's namespace in front.
 */
export interface RealtimeChannel {
  listen(event: string, handler: (payload: never) => void): RealtimeChannel
  stopListening(event: string): RealtimeChannel
  /**
   * Calls `handler` whenever the service has opened the channel, also after a broken line, and at once if it is open
   * already.
   */
  onJoined(handler: () => void): RealtimeChannel
  /** Ends everything that this hold listens to. The last hold to leave closes the channel. */
  leave(): void
}

export interface RealtimeClient {
  channel(name: string): RealtimeChannel
  /** A channel that the service opens to its owner only. */
  private(name: string): RealtimeChannel
  disconnect(): void
}

const client = shallowRef<RealtimeClient | null>(null)

/**
 * Returns the present connection, or null while signed out or not yet connected. Reactive where it is read reactively.
 */
export const getRealtimeClient = () => client.value

const connected = ref(false)

/** Tells whether the line is up at this moment. A broken line comes back by itself, and its channels with it. */
export const isRealtimeConnected = () => connected.value

const NAMESPACE = 'App\\Events\\'
const serverName = (event: string) => (event.startsWith('.') ? event.slice(1) : NAMESPACE + event)

/**
 * Milliseconds before a channel is tried again for the first time. Each further pause is twice as long, up to
 * `LONGEST_PAUSE`.
 */
const FIRST_PAUSE = 2000
const LONGEST_PAUSE = 60_000

/**
 * Keeps trying to open a channel that the service did not open. The connection itself would try again only after its
 * next break, which may be days away. Returns a function that gives up.
 */
function keepOpening(channel: Channel, open: () => void): () => void {
  let pause = FIRST_PAUSE
  let timer: ReturnType<typeof setTimeout> | undefined
  const tryLater = (failure?: { status?: number }) => {
    clearTimeout(timer)
    if (failure?.status === 403) return
    // The random part keeps channels that were refused together from all coming back at the same moment.
    timer = setTimeout(open, pause * (0.5 + Math.random()))
    pause = Math.min(2 * pause, LONGEST_PAUSE)
  }
  const resetPause = () => {
    pause = FIRST_PAUSE
  }
  channel.bind('pusher:subscription_error', tryLater)
  channel.bind('pusher:subscription_succeeded', resetPause)
  return () => {
    clearTimeout(timer)
    channel.unbind('pusher:subscription_error', tryLater)
    channel.unbind('pusher:subscription_succeeded', resetPause)
  }
}

/**
 * Returns a function that hands out holds on the channels of one connection. Once the connection has been replaced, its
 * holds ignore what still arrives.
 */
function channelsOf(pusher: Pusher, isPresent: () => boolean) {
  const holds = new Map<string, { count: number; giveUp: () => void }>()

  return (name: string): RealtimeChannel => {
    const channel = pusher.subscribe(name)
    const handlers: [event: string, handler: (payload: never) => void][] = []
    let left = false
    const shared = holds.get(name) ?? {
      count: 0,
      giveUp: keepOpening(channel, () => isPresent() && pusher.subscribe(name)),
    }
    shared.count += 1
    holds.set(name, shared)

    const own: RealtimeChannel = {
      listen(event, handler) {
        const read = (payload: never) => {
          if (!isPresent()) return
          readAnswer(payload)
          noteChange()
          handler(payload)
        }
        handlers.push([event, read])
        channel.bind(serverName(event), read)
        return own
      },
      onJoined(handler) {
        own.listen('.pusher:subscription_succeeded', handler)
        if (channel.subscribed) handler()
        return own
      },
      stopListening(event) {
        for (const [name, handler] of handlers) if (name === event) channel.unbind(serverName(name), handler)
        return own
      },
      leave() {
        if (left) return
        left = true
        for (const [name, handler] of handlers) channel.unbind(serverName(name), handler)
        shared.count -= 1
        if (shared.count) return
        holds.delete(name)
        shared.giveUp()
        if (isPresent()) pusher.unsubscribe(name)
      },
    }
    return own
  }
}

/**
 * Returns the settings of the connection to the broadcast server. An empty host or port means the page's own. The token
 * is read whenever a private channel opens, which happens again after each broken line.
 */
export function realtimeOptions(token: () => string, page: Pick<Location, 'protocol' | 'hostname' | 'port'>) {
  // The page of the iPhone's app is neither http nor https, and may open secure connections only.
  const secure = page.protocol !== 'http:'
  const port = Number(buildSettings.realtimePort || page.port || (secure ? 443 : 80))
  return {
    cluster: '',
    wsHost: buildSettings.realtimeHost || page.hostname,
    wsPort: port,
    wssPort: secure ? port : 443,
    forceTLS: secure,
    // Of the library's transports, "ws" is the one that it opens first, with TLS too. "wss" is only a second try of pages
    // without TLS.
    enabledTransports: ['ws' as const],
    disableStats: true,
    // In milliseconds. A line that falls silent without closing is asked for a sign of life, and given up without one.
    activityTimeout: 7000,
    pongTimeout: 3000,
    channelAuthorization: {
      transport: 'ajax' as const,
      endpoint: serviceAddress('/broadcasting/auth'),
      headersProvider: () => ({ Authorization: bearer(token()), Accept: 'application/json' }),
    },
  }
}

/** The broadcast server's words stand in `data` while the line is open, and in `error` when it can't be opened. */
interface LineFailure {
  data?: { message?: string }
  error?: { data?: { message?: string } }
}

/** Builds the connection, which replaces a former one. The former channels end, and their screens subscribe again. */
export function connectRealtime(Client: typeof Pusher, token: () => string): RealtimeClient {
  disconnectRealtime()
  const pusher = new Client(buildSettings.realtimeKey, realtimeOptions(token, window.location))
  const isPresent = () => client.value === own
  pusher.connection.bind('state_change', ({ current }: { current: string }) => {
    if (isPresent()) connected.value = current === 'connected'
  })
  pusher.connection.bind('connected', () => console.info('[Realtime] Connected'))
  pusher.connection.bind('disconnected', () => console.info('[Realtime] Disconnected'))
  pusher.connection.bind('error', ({ data, error }: LineFailure) =>
    logFailure(new Error((data ?? error?.data)?.message ?? 'Connection failed'), '[Realtime] Error:'),
  )
  const join = channelsOf(pusher, isPresent)
  const own: RealtimeClient = {
    channel: join,
    private: (name) => join(`private-${name}`),
    disconnect: () => pusher.disconnect(),
  }
  client.value = own
  return own
}

export function disconnectRealtime(): void {
  client.value?.disconnect()
  client.value = null
  connected.value = false
}
