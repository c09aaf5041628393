import { Hono } from 'hono'
import type { SupportPaths } from '@/types/remote/paths/support'
import type { Call, Env } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound } from '../http/refusal'
import { isStaff } from '../world/people'
import type { Conversation } from '../world/world'
import { addMessage, answerSoon, openConversation, SUPPORT_TEAM } from '../world/support'
import { readMessage } from './supportForm'

const own = ({ world, user }: Call) => world.conversations.filter(({ userId }) => userId === user.id)

function find(call: Call, id: string, among = own(call)): Conversation {
  const found = among.find((conversation) => String(conversation.id) === id)
  if (!found) throw notFound('Conversation')
  return found
}

const withoutMessages = (conversation: Conversation) => ({ ...conversation, messages: undefined })

export const supportPaths: ServesPaths<keyof SupportPaths> = {
  'GET /support/conversations': (call) => ({ data: own(call).map(withoutMessages) }),
  'POST /support/conversations': async (call) => {
    const first = await readMessage(call, call.request)
    const conversation = openConversation(call.world, call.user.id, call.args.text('subject') ?? 'New conversation')
    const message = addMessage(call.world, conversation, call.user.id, first)
    answerSoon(call.world, conversation, message)
    return { data: { ...withoutMessages(conversation), message } }
  },
  'GET /support/conversations/:id': (call) => {
    // Staff may open the conversations of all users.
    const among = isStaff(call.user) ? call.world.conversations : undefined
    return { data: find(call, call.at.id, among) }
  },
  'POST /support/conversations/:id/messages': async (call) => {
    const conversation = find(call, call.at.id)
    const message = addMessage(call.world, conversation, call.user.id, await readMessage(call, call.request))
    answerSoon(call.world, conversation, message)
    return { data: message }
  },
  'POST /support/conversations/:id/button-callback': (call) => {
    const conversation = find(call, call.at.id)
    const isSolved = call.args.text('callback') === 'solved'
    const message = isSolved ? 'Glad to hear it. We close this conversation.' : 'Thank you. We look into it.'
    const answer = addMessage(call.world, conversation, SUPPORT_TEAM, { message })
    if (isSolved) conversation.status = 'closed'
    return { data: answer }
  },
  'DELETE /support/conversations/:id': (call) => {
    const { conversations } = call.world
    conversations.splice(conversations.indexOf(find(call, call.at.id)), 1)
    return { success: true }
  },
}

/** Attached files, for everybody who knows their addresses. */
export const supportFiles = new Hono<Env>().get('/:key', (context) => {
  const upload = context.var.world.uploads.find(({ key }) => key === context.req.param('key'))
  if (!upload) throw notFound('File')
  return context.body(upload.bytes, 200, { 'content-type': upload.type, 'x-content-type-options': 'nosniff' })
})
