import { createHmac } from 'node:crypto'
import { Hono } from 'hono'
import { callOf, type Call, type Env } from '../http/context'
import { Refusal } from '../http/refusal'
import { isStaff } from '../world/people'

/** The key that the client is built with unless its build says otherwise. */
const KEY = 'orvixbotrealtimekey0'
const SECRET = 'known-to-the-local-service-alone'

export const signatureFor = (socketId: string, channel: string) =>
  `${KEY}:${createHmac('sha256', SECRET).update(`${socketId}:${channel}`).digest('hex')}`

type MayListen = (call: Call, id: number) => boolean

const isOwn: MayListen = ({ user }, id) => user.id === id

/** Who may listen to a private channel, by what stands before the id in its name. */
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
