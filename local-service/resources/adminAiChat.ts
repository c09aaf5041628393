import type { AdminAiChatPaths } from '@/types/remote/paths/assistants'
import type { ServesPaths } from '../http/pathRoutes'
import { check } from '../http/refusal'
import { bucketOf, isOpen } from '../world/figures'

/** The assistant gives one answer to all questions: how the platform stands. */
export const adminAiChatPaths: ServesPaths<keyof AdminAiChatPaths> = {
  'POST /admin/ai-chat/ask': ({ world, args }) => {
    check({ message: !args.text('message') && 'Ask a question.' })
    const open = [...world.positions.values()].filter(isOpen)
    const figures = {
      Users: world.people.length,
      Bots: world.bots.length,
      'Active bots': world.bots.filter(({ status }) => status).length,
      'Open trades': open.length,
      'Open P&L': `₹${bucketOf(world, open).totalPnL}`,
    }
    const rows = Object.entries(figures).map(([name, figure]) => `- ${name}: **${figure}**`)
    const reply = ['The platform now:', '', ...rows].join('\n')
    return { reply, error: false, mcp_connected: true, tool_calls_made: 1, model: 'local' }
  },
}
