import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { signatureFor } from './auth'

interface Frame {
  event?: string
  data?: { channel?: string; auth?: string }
}

/** The server's side of the Pusher channels protocol. */
export class Sockets {
  private readonly server = new WebSocketServer({ noServer: true })
  private readonly subscriptions = new Map<WebSocket, Set<string>>()
  private lastId = 0

  constructor(private readonly onConnection: () => void) {}

  get count(): number {
    return this.subscriptions.size
  }

  accept(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    this.server.handleUpgrade(request, socket, head, (client) => this.open(client))
  }

  /** Whether one page listens to all of these. */
  isHeardTogether = (channels: string[]) =>
    [...this.subscriptions.values()].some((own) => channels.every((channel) => own.has(channel)))

  isHeard = (channel: string) => [...this.subscriptions.values()].some((channels) => channels.has(channel))

  /** The ids of all channels with this beginning that somebody listens to. */
  idsHeard(prefix: string): number[] {
    const channels = new Set([...this.subscriptions.values()].flatMap((own) => [...own]))
    return [...channels].filter((name) => name.startsWith(prefix)).map((name) => Number(name.slice(prefix.length)))
  }

  send(channel: string, event: string, payload: unknown): void {
    const text = JSON.stringify({ event, channel, data: JSON.stringify(payload) })
    for (const [client, channels] of this.subscriptions) if (channels.has(channel)) client.send(text)
  }

  /** Ends all connections without a goodbye, as a broken line does. */
  drop(): void {
    for (const client of this.subscriptions.keys()) client.terminate()
  }

  private open(client: WebSocket): void {
    const id = `${++this.lastId}.${process.pid}`
    const channels = new Set<string>()
    this.subscriptions.set(client, channels)
    client.on('close', () => this.subscriptions.delete(client))
    client.on('error', () => client.terminate())
    client.on('message', (data) => {
      const frame = parse(String(data))
      const channel = frame?.data?.channel
      if (frame?.event === 'pusher:ping') reply('pusher:pong')
      if (!channel) return
      if (frame.event === 'pusher:unsubscribe') channels.delete(channel)
      if (frame.event !== 'pusher:subscribe') return
      if (channel.startsWith('private-') && frame.data?.auth !== signatureFor(id, channel)) {
        reply('pusher:subscription_error', { type: 'AuthError', error: 'Not authorised', status: 401 }, channel)
        return
      }
      channels.add(channel)
      reply('pusher_internal:subscription_succeeded', {}, channel)
    })
    const reply = (event: string, data: unknown = {}, channel?: string) =>
      client.send(JSON.stringify({ event, channel, data: JSON.stringify(data) }))
    reply('pusher:connection_established', { socket_id: id, activity_timeout: 120 })
    this.onConnection()
  }
}

function parse(text: string): Frame | null {
  try {
    return JSON.parse(text) as Frame | null
  } catch {
    return null
  }
}
