import type { Person } from './people'
import { chance, pick, turn } from './random'
import { addMessage, openConversation, SUPPORT_TEAM } from './support'
import { supportReply } from './supportReplies'
import type { World } from './world'

const COUNT = 120
const MINUTE = 60_000

const QUESTIONS: [subject: string, question: string, more: string][] = [
  [
    'Bot stopped trading',
    'My bot has not opened a position since this morning. Is something wrong?',
    'It is running, and the budget is free. What else can I check?',
  ],
  [
    'Broker connection',
    'How do I connect my Upstox account? The guide asks for an API key that I can’t find.',
    'I have the key now, but it says that the session has expired.',
  ],
  [
    'Profit and loss differ',
    'The P&L here differs from what my broker shows for yesterday. Which one is right?',
    'The difference is ₹212.40. Are these the charges?',
  ],
  [
    'Payment went through twice',
    'I was charged twice for the Pro plan. Please return one of the payments.',
    'Here is the reference of the second payment: 40921877.',
  ],
  ['Trading hours', 'When do my bots open their last position of the day?', 'And on the day of a weekly expiry?'],
  ['Change of email', 'I want to sign in with another email address.', 'Will my bots keep running meanwhile?'],
]

/** Adds questions of the crowd. The latest ones still wait; most of the others have been answered. */
export function addCrowdTalks(world: World, people: readonly Person[]): void {
  for (let place = COUNT - 1; place >= 0; place--) {
    const person = turn(Math.floor(chance(world.seed, place, 1) * people.length), people)
    const [subject, question, more] = pick(chance(world.seed, place, 2), QUESTIONS)
    const last = 3 + 3 * place ** 2
    const ago = (minutes: number) => ({ created_at: new Date(world.now() - minutes * MINUTE).toISOString() })

    const talk = openConversation(world, person.id, subject)
    addMessage(world, talk, person.id, { message: question, ...ago(last + 95) })
    addMessage(world, talk, SUPPORT_TEAM, { ...supportReply(question), ...ago(last + 40) })
    const draw = chance(world.seed, place, 3)
    if (place < 7 || draw < 0.1) addMessage(world, talk, person.id, { message: more, ...ago(last) })
    else if (draw < 0.7) talk.status = 'closed'
  }
}
