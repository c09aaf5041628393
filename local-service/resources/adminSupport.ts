import type { ActionButton, AdminSupportConversation, SupportMessage, SupportStats } from '@/types/support'
import type { AdminSupportPaths } from '@/types/remote/paths/support'
import { type Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound } from '../http/refusal'
import { dayNumber } from '../world/calendar'
import { lookCloser } from '../world/closerLook'
import { openedIn } from '../world/figures'
import { standingOf } from '../world/onboarding'
import type { Person } from '../world/people'
import { answer, goOnSoon, openConversation, SUPPORT_TEAM } from '../world/support'
import { reportOf } from '../world/userReport'
import type { Conversation, World } from '../world/world'
import { readMessage } from './supportForm'

const RECENT = 30
const DAY = 86_400_000
const MINUTE = 60_000

/** The conversations of all users, the latest first. */
function latest(world: World): Conversation[] {
  // Making the crowd also makes its conversations.
  world.crowd()
  const time = ({ updated_at }: Conversation) => Date.parse(updated_at ?? '') || 0
  return [...world.conversations].sort((one, other) => time(other) - time(one))
}

function toListed(world: World, conversation: Conversation): AdminSupportConversation {
  const person = world.person(conversation.userId)
  return {
    ...conversation,
    messages: undefined,
    user: person && { id: person.id, name: person.name, email: person.email },
  }
}

/** The staff also get the sender's name. A message without a sender is the user's. */
const toStaffMessage = (message: SupportMessage): SupportMessage =>
  message.user_id === SUPPORT_TEAM ? { ...message, sender: { id: SUPPORT_TEAM, name: 'Support team' } } : message

const sumsOf = (...given: Parameters<typeof reportOf>) => {
  const { totalTrades: total, profitTrades: profitable, totalPnl: pnl } = reportOf(...given)
  return { total, profitable, pnl }
}

function statsOf(world: World, { id }: Person): AdminSupportConversation['stats'] {
  const { steps, left, percent } = standingOf(world, id)
  const positions = world.positionsOf(id)
  const today = dayNumber(world.time())
  return {
    todo: { percent, completed: steps.length - left.length, total: steps.length },
    trades_today: sumsOf(world, openedIn(positions, { from: today, to: today })),
    trades_overall: sumsOf(world, positions),
  }
}

function toOpened(world: World, conversation: Conversation): AdminSupportConversation {
  const opened = { ...toListed(world, conversation), messages: conversation.messages.map(toStaffMessage) }
  const person = world.person(conversation.userId)
  if (!person || !opened.user) return opened
  lookCloser(world, person)
  const { plan, channel, created_at } = person
  return {
    ...opened,
    user: {
      ...opened.user,
      plan: plan && { name: plan.name, is_paid: plan.cost > 0, cost: plan.cost },
      channel,
      created_at,
      account_age: `${Math.floor((world.now() - Date.parse(created_at)) / DAY)} days`,
    },
    bots: world.botsOf(person.id).map(({ id, name, status }) => ({ id, name, is_active: status })),
    stats: statsOf(world, person),
  }
}

function find({ world }: Call, id: string): Conversation {
  const conversation = world.conversations.find((one) => String(one.id) === id)
  if (!conversation) throw notFound('Conversation')
  return conversation
}

/** Whether a user has the client open. If so, the user answers, and not this service. */
const isHere = ({ world, sessions }: Call, userId: number) =>
  sessions.of(userId).some(({ usedAt }) => world.now() - (usedAt ?? 0) < 2 * MINUTE)

function buttonsIn({ args }: Call): ActionButton[][] {
  return JSON.parse(args.text('action_buttons') ?? '[]') as ActionButton[][]
}

function countsOf(conversations: Conversation[]): SupportStats {
  const count = (wanted: Conversation['status']) => conversations.filter(({ status }) => status === wanted).length
  return {
    total: conversations.length,
    open: count('open'),
    waiting_on_admin: count('waiting_on_admin'),
    waiting_on_user: count('waiting_on_user'),
    closed: count('closed'),
  }
}

/** Support conversations as the staff see them. */
export const adminSupportPaths: ServesPaths<keyof AdminSupportPaths> = {
  'GET /admin/support/dashboard': ({ world }) => {
    const conversations = latest(world)
    const recent = conversations
      .slice(0, RECENT)
      .map((one) => ({ ...toListed(world, one), message_count: one.messages.length }))
    return { data: { stats: countsOf(conversations), recent } }
  },
  'GET /admin/support/users/search': ({ world, args }) => {
    const wanted = (args.text('q') ?? '').toLowerCase()
    const found = [...world.people, ...world.crowd()].filter(({ id, name, email }) =>
      [String(id), name.toLowerCase(), email].some((text) => text.includes(wanted)),
    )
    return {
      data: found.slice(0, args.number('limit') ?? 10).map(({ id, name, email }) => ({ id, name, email })),
    }
  },
  'GET /admin/support/conversations': ({ world }) => ({ data: latest(world).map((one) => toListed(world, one)) }),
  'POST /admin/support/conversations': ({ world, args }) => {
    const person = world.person(args.number('user_id'))
    check({ user_id: !person && 'Choose a user.' })
    const conversation = openConversation(world, person?.id ?? 0, args.text('subject') ?? '')
    conversation.updated_at = new Date(world.now()).toISOString()
    const message = args.text('message')
    if (message) answer(world, conversation, { message })
    return { data: toListed(world, conversation) }
  },
  'GET /admin/support/conversations/:id': (call) => ({ data: toOpened(call.world, find(call, call.at.id)) }),
  'POST /admin/support/conversations/:id/messages': async (call) => {
    const conversation = find(call, call.at.id)
    check({ message: conversation.status === 'closed' && 'This conversation is closed.' })
    const given = await readMessage(call, call.request)
    const action_buttons = buttonsIn(call)
    const message = answer(call.world, conversation, { ...given, action_buttons })
    if (!isHere(call, conversation.userId)) goOnSoon(call.world, conversation, message)
    return { data: message }
  },
  'POST /admin/support/conversations/:id/close': (call) => {
    find(call, call.at.id).status = 'closed'
    return { success: true }
  },
}
