import { createHmac } from 'node:crypto'
import { Hono } from 'hono'
import { callOf, type Call, type Env } from '../http/context'
import { Refusal } from '../http/refusal'
import { isStaff } from '../world/people'

/** The application key that the client has unless its build names another. */
const KEY = 'orvixbotrealtimekey0'
const SECRET = 'known-to-the-local-service-alone'

export const signatureFor = (socketId: string, channel: string) =>
  `${KEY}:${createHmac('sha256', SECRET).update(`${socketId}:${channel}`).digest('hex')}`

type MayListen = (call: Call, id: number) => boolean

const isOwn: MayListen = ({ user }, id) => user.id === id

/** Tells who may listen to a private channel. Keys are the beginnings of channel names, before the id. */
const CHANNELS: Record<string, MayListen> = {
  'private-user.': isOwn,
  'private-user.ai-chat.': isOwn,
  'private-trades.open.': isOwn,
  'private-support.conversation.': ({ world, user }, id) =>
    isStaff(user) ||
    world.conversations.some((conversation) => conversation.id === id && conversation.userId === user.id),
}

export const channelAuth = new Hono<Env>().post('/', (context) => {
  const call = callOf(context)
  const channel = call.args.text('channel_name') ?? ''
  const [, prefix = '', id] = /^(.*\.)(\d+)$/.exec(channel) ?? []
  const mayListen = Object.hasOwn(CHANNELS, prefix) ? CHANNELS[prefix] : undefined
  if (!mayListen?.(call, Number(id))) throw new Refusal(403, { message: 'This channel is not yours.' })
  return context.json({ auth: signatureFor(call.args.text('socket_id') ?? '', channel) })
})
