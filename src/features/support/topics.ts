/** The questions that many people ask first, offered while there are no conversations. */
export const TOPICS = [
  {
    icon: 'smart_toy',
    title: 'Create a bot',
    text: 'Setup, budget and activation',
    question: 'How do I create a trading bot?',
  },
  {
    icon: 'assessment',
    title: 'Check P&L',
    text: 'Find profit, loss and reports',
    question: 'How to check my P&L?',
  },
  {
    icon: 'link',
    title: 'Connect broker',
    text: 'Upstox account and token',
    question: 'How to connect my Upstox account?',
  },
  {
    icon: 'schedule',
    title: 'Trading hours',
    text: 'Market timing and holidays',
    question: 'What are the trading hours?',
  },
]

/** Questions that are offered while a conversation has no messages. */
export const QUESTIONS = [
  'How do I create a trading bot?',
  'How to check my P&L?',
  'What are the trading hours?',
  'How to connect my Upstox account?',
  'How to withdraw funds?',
]
