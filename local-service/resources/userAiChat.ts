import { Hono } from 'hono'
import { callOf, type Call, type Env } from '../http/context'
import { check } from '../http/refusal'
import { askAssistant } from '../world/userAiChat'

const own = ({ world, user }: Call) => world.aiMessages.filter(({ userId }) => userId === user.id)

export const userAiChatRoutes = new Hono<Env>()
  .post('/ask', (context) => {
    const { world, user, args } = callOf(context)
    const question = args.text('message') ?? ''
    check({ message: !question && 'Ask a question.' })
    return context.json({ message: askAssistant(world, user.id, question) })
  })
  .get('/history', (context) => {
    const call = callOf(context)
    const since = call.args.number('since')
    if (since !== null) return context.json({ messages: own(call).filter(({ id }) => id > since), has_more: false })
    const before = call.args.number('before') ?? Infinity
    const older = own(call).filter(({ id }) => id < before)
    const messages = older.slice(-(call.args.number('limit') ?? 20))
    return context.json({ messages, has_more: older.length > messages.length })
  })
  .delete('/messages', (context) => {
    const { world, user } = callOf(context)
    const others = world.aiMessages.filter(({ userId }) => userId !== user.id)
    world.aiMessages.splice(0, world.aiMessages.length, ...others)
    return context.json({ success: true })
  })
