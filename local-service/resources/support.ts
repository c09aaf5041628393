import { Hono } from 'hono'
import type { SupportMessage } from '@/types/support'
import { callOf, type Call, type Env } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Conversation } from '../world/world'
import { addMessage, openConversation } from '../world/support'

const own = ({ world, user }: Call) => world.conversations.filter(({ userId }) => userId === user.id)

function find(call: Call, id: string): Conversation {
  const found = own(call).find((conversation) => String(conversation.id) === id)
  if (!found) throw notFound('Conversation')
  return found
}

const withoutMessages = (conversation: Conversation) => ({ ...conversation, messages: undefined })

/** The message of a form, with its files kept inside the answer: there is no disk to put them on. */
async function readMessage(request: Request) {
  const form = await request.formData()
  const files = form.getAll('attachments[]').filter((part) => part instanceof File)
  const attachment_data = await Promise.all(
    files.map(async (file) => ({
      original_name: file.name,
      url: `data:${file.type};base64,${Buffer.from(await file.arrayBuffer()).toString('base64')}`,
    })),
  )
  const message = form.get('message')
  const text = typeof message === 'string' ? message.trim() : ''
  check({ message: !text && !files.length && 'Write a message or attach a file.' })
  return { message: text, attachment_data } satisfies Partial<SupportMessage>
}

export const supportRoutes = new Hono<Env>()
  .get('/', (context) => context.json({ data: own(callOf(context)).map(withoutMessages) }))
  .post('/', async (context) => {
    const { world, user, args } = callOf(context)
    const first = await readMessage(context.req.raw)
    const conversation = openConversation(world, user.id, args.text('subject') ?? 'New conversation')
    const message = addMessage(world, conversation, user.id, first)
    return context.json({ data: { ...withoutMessages(conversation), message } })
  })
  .get('/:id', (context) => context.json({ data: find(callOf(context), context.req.param('id')) }))
  .post('/:id/messages', async (context) => {
    const call = callOf(context)
    const conversation = find(call, context.req.param('id'))
    return context.json({
      data: addMessage(call.world, conversation, call.user.id, await readMessage(context.req.raw)),
    })
  })
  .post('/:id/button-callback', (context) => {
    const call = callOf(context)
    const conversation = find(call, context.req.param('id'))
    const message = `You chose **${call.args.text('callback') ?? ''}**. We will look into it.`
    return context.json({ data: addMessage(call.world, conversation, 0, { message }) })
  })
  .delete('/:id', (context) => {
    const call = callOf(context)
    const { conversations } = call.world
    conversations.splice(conversations.indexOf(find(call, context.req.param('id'))), 1)
    return context.json({ success: true })
  })
