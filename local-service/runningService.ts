import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { WebSocket } from 'ws'
import { createLocalService, type ServiceOptions } from './service'
import { demoAccounts } from './world/people'

interface Answer<Body> {
  status: number
  body: Body
}

type AccountLabel = 'Trader' | 'Administrator' | 'New user' | 'Enterprise trader' | 'New trader'

/** A trading day, late in the morning in India. */
const START = Date.parse('2026-03-10T06:00:00Z')

/** For tests. Runs the service on a port of its own, with a clock that moves only when told to. */
export async function startService(options: ServiceOptions = {}) {
  let now = START
  const service = createLocalService({ now: () => now, ...options })
  const server = createServer((request, response) =>
    service.handle(request, response, () => response.writeHead(418).end()),
  )
  // The tests share this process. After a long step the server would close connections that "fetch" is about to use
  // again.
  server.keepAliveTimeout = 0
  server.on('upgrade', service.upgrade)
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const host = `127.0.0.1:${(server.address() as AddressInfo).port}`

  async function send<Body>(verb: string, path: string, token = '', body?: unknown): Promise<Answer<Body>> {
    const response = await fetch(`http://${host}${path}`, {
      method: verb,
      redirect: 'manual',
      headers: { authorization: `Bearer ${token}`, 'content-type': 'application/json' },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    const text = await response.text()
    return { status: response.status, body: (text.startsWith('{') ? JSON.parse(text) : text) as Body }
  }

  return {
    service,
    send,
    host,
    call: <Body>(token: string, resource: string, method: string, args: object = {}) =>
      send<Body>('POST', `/api/v1/${resource}`, token, { method, ...args }),
    tokenOf(label: AccountLabel): string {
      const person = service.world.person(demoAccounts.find((account) => account.label === label)?.id)
      if (!person) throw new Error(`Nobody is called ${label}`)
      return service.sessions.start(person).token
    },
    pass(seconds: number) {
      now += seconds * 1000
      service.tick()
    },
    async stop() {
      service.close()
      server.close()
      await once(server, 'close')
    },
  }
}

export type RunningService = Awaited<ReturnType<typeof startService>>

interface Frame {
  event: string
  channel?: string
  data: string
}

/** Connects to the channels with the bare protocol. */
export async function connect({ host, send }: RunningService, token: string) {
  const socket = new WebSocket(`ws://${host}/app/any-key?protocol=7`)
  const frames: Frame[] = []
  const waiting = new Set<() => void>()
  socket.on('message', (data) => {
    frames.push(JSON.parse(String(data)) as Frame)
    for (const look of waiting) look()
  })

  /** Waits for the next event of this name and takes it off the list. Returns its payload. */
  const next = <Payload>(event: string) =>
    new Promise<Payload>((resolve) => {
      const look = () => {
        const place = frames.findIndex((frame) => frame.event === event)
        const [frame] = place < 0 ? [] : frames.splice(place, 1)
        if (!frame) return
        waiting.delete(look)
        resolve(JSON.parse(frame.data) as Payload)
      }
      waiting.add(look)
      look()
    })
  const tell = (event: string, data: object) => socket.send(JSON.stringify({ event, data }))

  const { socket_id } = await next<{ socket_id: string }>('pusher:connection_established')
  return {
    next,
    tell,
    closed: once(socket, 'close'),
    authorise: (channel_name: string) =>
      send<{ auth: string }>('POST', '/broadcasting/auth', token, { socket_id, channel_name }),
  }
}
