import type { SupportMessage } from '@/types/support'
import { turn } from './random'

type Reply = Pick<SupportMessage, 'message' | 'action_buttons'>

const SOLVED = { text: 'That helps', callback: 'solved' }

const REPLIES: [topic: RegExp, text: string, link: { text: string; url: string }][] = [
  [
    /create.*bot/i,
    'Open **Bots**, press *Create Bot*, choose a market and a budget. A new bot trades on paper until you send it live.',
    { text: 'Create a bot', url: '/bots/create' },
  ],
  [
    /p&l|profit|loss/i,
    'The dashboard shows today’s P&L. For other days, open the **reports**.',
    { text: 'Open the dashboard', url: '/dashboard' },
  ],
  [
    /hours|holiday|when.*open/i,
    'Bots trade from **9:15 am to 3:30 pm** on trading days, and close every position the same day.',
    { text: 'See the markets', url: '/market' },
  ],
  [
    /connect|broker|upstox/i,
    'Add your account under **Demat Accounts**. The guide there leads you through the broker’s portal.',
    { text: 'Read the guide', url: '/documentation' },
  ],
  [
    /withdraw/i,
    'Your money stays in your own broker account the whole time: you withdraw it there.',
    { text: 'Read the FAQ', url: '/faq' },
  ],
]

export function supportReply(question: string): Reply {
  const [, message, link] = REPLIES.find(([topic]) => topic.test(question)) ?? []
  if (!message || !link) return { message: 'Thank you for writing. We look into it and answer here.' }
  return { message, action_buttons: [[link, SOLVED]] }
}

const THANKS = [
  'Thank you, that was quick. I’ll try it now.',
  'It still looks the same to me. Can you see it on your side?',
  'That did it, thank you!',
  'Is there anything that I have to change on my broker’s side?',
]

export const userReply = (place: number) => turn(place, THANKS)
