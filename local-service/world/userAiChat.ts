import { bucketOf, isOpen, openedIn } from './figures'
import { dayNumber } from './calendar'
import type { World } from './world'

export interface AiMessage {
  id: number
  userId: number
  role: 'user' | 'assistant'
  content: string
  timestamp: string
  processed: boolean
}

/** Milliseconds until the assistant answers. */
const THINKING = 2500

const rupees = new Intl.NumberFormat('en-IN', { style: 'currency', currency: 'INR' })

export function addAiMessage(world: World, userId: number, role: AiMessage['role'], content: string): AiMessage {
  const timestamp = new Date(world.now()).toISOString()
  const message = { id: world.nextId(), userId, role, content, timestamp, processed: true }
  world.aiMessages.push(message)
  world.tell(`private-user.ai-chat.${userId}`, 'UserAiChatMessageCreated', () => ({ message }))
  return message
}

const listOf = (rows: string[], none: string) => (rows.length ? rows.map((row) => `- ${row}`).join('\n') : none)

type Answer = (world: World, userId: number) => string

const todaysPnl: Answer = (world, userId) => {
  const today = dayNumber(world.time())
  const rows = world.botsOf(userId).map((bot) => {
    const todays = openedIn(world.positionsOfBot(bot), { from: today, to: today })
    return `${bot.name}: **${rupees.format(bucketOf(world, todays).totalPnL)}**`
  })
  return `Today’s P&L of your bots:\n\n${listOf(rows, 'You have no bots yet.')}`
}

const openTrades: Answer = (world, userId) => {
  const open = world.positionsOf(userId).filter(isOpen)
  const { totalPnL } = bucketOf(world, open)
  return `You have **${open.length}** open trades, at ${rupees.format(totalPnL)} in all. [See them](/trades/open)`
}

const activeBots: Answer = (world, userId) => {
  const active = world.botsOf(userId).filter(({ status }) => status)
  return `Your active bots:\n\n${listOf(
    active.map(({ id, name }) => `[${name}](/bots/${id})`),
    'None is active.',
  )}`
}

const ANSWERS: [topic: RegExp, answer: Answer][] = [
  [/\b(set|change|update|halve|double)\b/i, () => 'I can’t change settings here. You do that on the bot’s page.'],
  [/p&l|profit/i, todaysPnl],
  [/trade/i, openTrades],
  [/bot/i, activeBots],
]

const lost: Answer = () => 'I can tell you about your **bots**, your **trades** and their **P&L**.'

/** Keeps the question at once. The answer follows over the channel. */
export function askAssistant(world: World, userId: number, question: string): AiMessage {
  const asked = addAiMessage(world, userId, 'user', question)
  const answer = ANSWERS.find(([topic]) => topic.test(question))?.[1] ?? lost
  world.later(THINKING, () => {
    if (world.aiMessages.includes(asked)) addAiMessage(world, userId, 'assistant', answer(world, userId))
  })
  return asked
}
