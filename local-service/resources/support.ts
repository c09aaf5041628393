import { Hono } from 'hono'
import { callOf, type Call, type Env } from '../http/context'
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

export const supportRoutes = new Hono<Env>()
  .get('/', (context) => context.json({ data: own(callOf(context)).map(withoutMessages) }))
  .post('/', async (context) => {
    const call = callOf(context)
    const first = await readMessage(call, context.req.raw)
    const conversation = openConversation(call.world, call.user.id, call.args.text('subject') ?? 'New conversation')
    const message = addMessage(call.world, conversation, call.user.id, first)
    answerSoon(call.world, conversation, message)
    return context.json({ data: { ...withoutMessages(conversation), message } })
  })
  .get('/:id', (context) => {
    const call = callOf(context)
    // Staff follow links to the conversations of others.
    const among = isStaff(call.user) ? call.world.conversations : undefined
    return context.json({ data: find(call, context.req.param('id'), among) })
  })
  .post('/:id/messages', async (context) => {
    const call = callOf(context)
    const conversation = find(call, context.req.param('id'))
    const message = addMessage(call.world, conversation, call.user.id, await readMessage(call, context.req.raw))
    answerSoon(call.world, conversation, message)
    return context.json({ data: message })
  })
  .post('/:id/button-callback', (context) => {
    const call = callOf(context)
    const conversation = find(call, context.req.param('id'))
    const isSolved = call.args.text('callback') === 'solved'
    const message = isSolved ? 'Glad to hear it. We close this conversation.' : 'Thank you. We look into it.'
    const answer = addMessage(call.world, conversation, SUPPORT_TEAM, { message })
    if (isSolved) conversation.status = 'closed'
    return context.json({ data: answer })
  })
  .delete('/:id', (context) => {
    const call = callOf(context)
    const { conversations } = call.world
    conversations.splice(conversations.indexOf(find(call, context.req.param('id'))), 1)
    return context.json({ success: true })
  })

/** What was attached, for everybody who has its address. */
export const supportFiles = new Hono<Env>().get('/:key', (context) => {
  const upload = context.var.world.uploads.find(({ key }) => key === context.req.param('key'))
  if (!upload) throw notFound('File')
  return context.body(upload.bytes, 200, { 'content-type': upload.type, 'x-content-type-options': 'nosniff' })
})
