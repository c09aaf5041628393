import { BROKERS } from '@/shared/catalogues/brokers'
import type { QuestionGroup } from './questions'

const brokers = new Intl.ListFormat('en').format(BROKERS.map(({ name }) => name))

export const answersOnTrading: readonly QuestionGroup[] = [
  {
    id: 'general',
    title: 'General',
    icon: 'info',
    questions: [
      {
        question: 'What is Orvix Bot?',
        answer:
          'A service that trades index options on the Indian market for you. You set up bots with markets, a budget and limits; they open and close positions through your own broker account. Your money stays with your broker.',
      },
      { question: 'Which brokers are supported?', answer: `${brokers}. You connect them under Demat Accounts.` },
      {
        question: 'Can I use it on my phone and through Telegram?',
        answer:
          'Yes. Use the phone app (Download App in the menu) or this site in your phone’s browser, and our Telegram bot for a quick look and for notifications. They all show the same account.',
      },
      {
        question: 'What kind of trading does it do?',
        answer:
          'Intraday trading of options on Nifty 50, Bank Nifty, Nifty Fin Service, Nifty Mid Select and Sensex. Positions are closed on the day they were opened. Options are risky: you can lose what you invest.',
      },
    ],
  },
  {
    id: 'getting-started',
    title: 'Getting Started',
    icon: 'rocket_launch',
    questions: [
      {
        question: 'How do I create an account?',
        answer: 'Sign up with your e-mail address, with Google or through our Telegram bot. It costs nothing.',
      },
      {
        question: 'How do I start without risking money?',
        answer:
          'With the paper-trading bot that was made for you when you signed up. It trades at live prices without real money. Find it under Bots, activate it and watch how it does.',
      },
      {
        question: 'What is the onboarding checklist?',
        answer: [
          'It leads you through your setup, on the dashboard under Getting Started:',
          'Open the checklist to see what is done and what comes next.',
          'Press a step to go to the screen where you do it.',
          'Steps are ticked off as you complete them.',
        ],
      },
      {
        question: 'How do I create a bot?',
        answer: [
          'Press Create Bot on the dashboard, then:',
          'Give it a name, choose its trading account and markets, and leave it on paper trading.',
          'Set its budget and risk: total capital, capital per trade, profit and loss at which a trade is closed.',
          'Set its safety limits: the profit and the loss at which it pauses for the day.',
          'Check the summary and confirm. Nothing is created before that.',
        ],
      },
    ],
  },
  {
    id: 'trading',
    title: 'Trading',
    icon: 'show_chart',
    questions: [
      {
        question: 'What is the difference between paper and live trading?',
        answer: [
          'The bot decides in the same way; what differs is the money:',
          'Paper: trades are simulated at live prices. Nothing reaches your broker.',
          'Live: orders are placed at your broker with your own money, and you pay its charges.',
          'Results on paper don’t promise the same results live.',
        ],
      },
      {
        question: 'How does a bot’s budget work?',
        answer:
          'Total capital is the most that a bot can have in open trades, capital per trade the most for one position. Closed trades free their share, and each trading day begins with the whole budget.',
      },
      {
        question: 'How does the stop loss work?',
        answer:
          'Each bot has a loss in percent at which it closes a trade (“Stop loss at”, on its page “Max Hedge %”). In a fast market the price may have moved further by the time the order is carried out, so a loss can be larger.',
      },
      {
        question: 'How does the bot choose its trades?',
        answer:
          'It follows the prices of its markets and looks for options whose price is on the move, within the strike range, budget and limits that you have set. Its page shows the scripts that it suggests right now. It closes a trade at its stop loss or profit target, when the price turns, in safe mode, and at the latest shortly before the market closes.',
      },
      {
        question: 'What is safe mode?',
        answer: [
          'It protects the result of the day. A bot enters it at its profit target or loss limit, or when you switch it on:',
          'It adds no new lots.',
          'It closes its open trades. At the profit target, those in profit can stay open.',
          'You can resume trading from the bot’s page.',
        ],
      },
      {
        question: 'How many trades can a bot have open at once?',
        answer:
          'As many as you allow under “Open trades at once”, up to the maximum of your plan and within its budget.',
      },
      {
        question: 'Where do I see my profit and loss?',
        answer: [
          'In several places, from now to long ago:',
          'Dashboard: today and overall, booked and unbooked.',
          'Open Trades: each running position with live prices.',
          'Reports: by day, month, bot or trade.',
        ],
      },
    ],
  },
]
