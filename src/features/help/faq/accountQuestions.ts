import type { QuestionGroup } from './questions'

export const answersOnAccounts: readonly QuestionGroup[] = [
  {
    id: 'account',
    title: 'Account & Subscription',
    icon: 'manage_accounts',
    questions: [
      {
        question: 'Which plans are there?',
        answer: [
          'Plan & Upgrade in the menu lists them with their prices. Moving from a free to a paid one clears your paper trading data. They differ in:',
          'Whether live trading is allowed; paper trading always is.',
          'How many bots you can have.',
          'The highest budget, lots and open trades of a bot.',
          'The fee for each closed trade, which is taken from your wallet.',
        ],
      },
      {
        question: 'I have subscribed. Why can’t I trade live yet?',
        answer:
          'Live trading opens 24 hours after you subscribe, while we verify your account. Demat Accounts shows the exact time. You can connect your broker meanwhile.',
      },
      {
        question: 'What do I need for live trading?',
        answer: [
          'Five things:',
          'A plan that allows it.',
          'A connected broker account whose token is valid today.',
          'An order manager, with its static IP entered in your broker’s portal.',
          'Enough funds at your broker.',
          'A bot that is active and switched to live.',
        ],
      },
      {
        question: 'Do I need a demat account for paper trading?',
        answer: 'No. You can create bots and trade on paper without one. Only live trading needs it.',
      },
      {
        question: 'How does the referral programme work?',
        answer:
          'Share the code or link from your profile. When people who signed up with it trade, you earn a reward for their closed trades, by the fee tier of their plan. Usage & Rewards shows what you have earned.',
      },
    ],
  },
  {
    id: 'brokers',
    title: 'Brokers & API',
    icon: 'link',
    questions: [
      {
        question: 'Which broker should I use for live trading?',
        answer:
          'Any that Demat Accounts offers to connect. With Upstox you can also run the Live Trading Test, which checks your token, static IP and funds before the first order.',
      },
      {
        question: 'What are order managers and static IPs?',
        answer: [
          'Brokers accept automatic orders only from addresses that they know:',
          'An order manager is the server that places your orders.',
          'It has a static IP: an address that never changes.',
          'Enter that IP in your broker’s portal, as the setup guide under Demat Accounts shows.',
        ],
      },
      {
        question: 'Which brokers come next?',
        answer:
          'Those that most of you use. Tick yours in the Broker Survey: it changes nothing in your account, and it decides what we work on first.',
      },
      {
        question: 'My broker token has expired. What now?',
        answer: [
          'Most brokers end a session every day. To begin a new one:',
          'Open Demat Accounts.',
          'Press Authorize on the account’s card and sign in at your broker.',
          'Check that the token badge on the dashboard is green.',
        ],
      },
      {
        question: 'My broker says that the static IP is used by another account',
        answer: [
          'A broker takes each IP for one account only:',
          'If the other account is yours, remove the IP there first. Some brokers allow a change only once a week.',
          'If not, write to Support, and we look for another IP for you.',
        ],
      },
    ],
  },
  {
    id: 'telegram',
    title: 'Telegram Bot',
    icon: 'send',
    questions: [
      {
        question: 'Which commands does the Telegram bot know?',
        answer: ['Two are enough:', '/start begins the conversation.', '/menu shows everything else, as buttons.'],
      },
      {
        question: 'Which notifications does it send?',
        answer: [
          'With Telegram notifications switched on in your profile:',
          'Alerts when a bot enters safe mode.',
          'Your daily P&L report.',
          'Announcements about the market and the service.',
        ],
      },
    ],
  },
  {
    id: 'troubleshooting',
    title: 'Troubleshooting',
    icon: 'support',
    questions: [
      {
        question: 'Why is my bot not trading?',
        answer: [
          'Check these, in this order:',
          'The market is open: 9:15 am to 3:30 pm on trading days.',
          'The bot is active and not in safe mode.',
          'Its card doesn’t say “NO BUDGET”.',
          'For a live bot: the token badge on the dashboard is green, and your broker account has funds.',
          'If all is well, it is waiting for an opportunity. Its process logs show what it is doing.',
        ],
      },
      {
        question: 'Why is my bot in safe mode?',
        answer:
          'It has reached its profit target or loss limit, or it was switched on by hand. The bot’s card says which, and since when.',
      },
      {
        question: 'What does “No Budget” mean?',
        answer:
          'The bot’s budget is too low for a trade in its markets. Raise its total capital and its capital per trade on its page.',
      },
      {
        question: 'Why can’t I connect my demat account?',
        answer: [
          'Mostly something differs from what your broker has:',
          'Copy the credentials again, without blanks around them.',
          'Enter the redirect URL and the static IPs in your broker’s portal exactly as shown under Demat Accounts.',
          'Look up the error code in the setup guide there.',
        ],
      },
      {
        question: 'The app doesn’t load. What can I do?',
        answer:
          'Reload the page and check your connection. Shortly after the market closes, maintenance may interrupt the service for some minutes. If it lasts, sign out and in again or try another browser.',
      },
      {
        question: 'Why do my P&L figures look wrong?',
        answer:
          'Check which period and mode are shown: paper and live trades may be counted together, and open trades change with every price. Net figures have broker charges taken off. If they still differ from your broker’s, send Support the trade’s number.',
      },
      {
        question: 'How do I get an order manager?',
        answer:
          'Connect a real broker under Demat Accounts. If no static IP shows up there, request an order manager in the same dialog; our team reviews it shortly.',
      },
    ],
  },
]
