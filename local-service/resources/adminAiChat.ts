import { Hono } from 'hono'
import { callOf, type Env } from '../http/context'
import { check, Refusal } from '../http/refusal'
import { bucketOf, isOpen } from '../world/figures'
import { isStaff } from '../world/people'

/** The assistant knows one answer: how the platform stands. */
export const adminAiChatRoutes = new Hono<Env>().post('/ask', (context) => {
  const { world, user, args } = callOf(context)
  if (!isStaff(user)) throw new Refusal(403, { message: 'This is for staff only.' })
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
  return context.json({ reply, error: false, mcp_connected: true, tool_calls_made: 1, model: 'local' })
})
