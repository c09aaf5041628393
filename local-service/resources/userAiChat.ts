import type { UserAiChatPaths } from '@/types/remote/paths/assistants'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check } from '../http/refusal'
import { askAssistant } from '../world/userAiChat'

const own = ({ world, user }: Call) => world.aiMessages.filter(({ userId }) => userId === user.id)

export const userAiChatPaths: ServesPaths<keyof UserAiChatPaths> = {
  'POST /ai-chat/ask': ({ world, user, args }) => {
    const question = args.text('message') ?? ''
    check({ message: !question && 'Ask a question.' })
    return { message: askAssistant(world, user.id, question) }
  },
  'GET /ai-chat/history': (call) => {
    const since = call.args.number('since')
    if (since !== null) return { messages: own(call).filter(({ id }) => id > since), has_more: false }
    const before = call.args.number('before') ?? Infinity
    const older = own(call).filter(({ id }) => id < before)
    const messages = older.slice(-(call.args.number('limit') ?? 20))
    return { messages, has_more: older.length > messages.length }
  },
  'DELETE /ai-chat/messages': ({ world, user }) => {
    const others = world.aiMessages.filter(({ userId }) => userId !== user.id)
    world.aiMessages.splice(0, world.aiMessages.length, ...others)
    return { success: true }
  },
}
