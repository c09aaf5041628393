import type { GuideSection } from './guide'

/** The guide's sections that concern more than a single screen. */
export const advice: readonly GuideSection[] = [
  {
    id: 'telegram',
    label: 'Telegram',
    icon: 'send',
    title: 'Telegram Bot',
    badge: 'Access',
    text: 'Keep an eye on your account from Telegram, without opening the app.',
    cards: [
      {
        icon: 'play_circle',
        title: 'Getting started',
        lines: [
          'Open our bot with the Telegram button at the end of this page.',
          'Send `/start` to begin.',
          'Send `/menu` to see everything it can do.',
        ],
      },
      {
        icon: 'notifications_active',
        title: 'Notifications',
        text: 'Switch them on or off under Preferences in your profile.',
        lines: [
          'Safe-mode alerts of your bots.',
          'Your daily P&L report.',
          'Announcements about the market and the service.',
        ],
      },
      {
        icon: 'sync',
        title: 'One account',
        lines: [
          'Telegram and the app show the same bots and trades.',
          'Link Telegram under Linked accounts in your profile.',
          'Lost your way in the chat? `/menu` brings you back.',
        ],
      },
    ],
  },
  {
    id: 'issues',
    label: 'Issues',
    icon: 'support',
    title: 'Common Issues',
    badge: 'Troubleshooting',
    text: 'What to check first. If it does not help, our team will.',
    cards: [
      {
        icon: 'pause_circle',
        title: 'Bot not trading',
        lines: [
          'Is the market open today?',
          'Is the bot active?',
          'Is it in safe mode? Then it adds no new lots.',
          'Does its card say “NO BUDGET”? Raise its total capital.',
          'Live bots: is the broker token on the dashboard valid?',
          'All fine? It may be waiting: a bot trades only when it sees an opportunity.',
        ],
      },
      {
        icon: 'link_off',
        title: 'Demat connection failed',
        lines: [
          'Compare the credentials with those in your broker’s portal, without blanks around them.',
          'Enter the redirect URL and static IPs there exactly as Demat Accounts shows them.',
          'Read the broker’s setup guide there: it explains the error codes.',
        ],
      },
      {
        icon: 'lock',
        title: 'No access to your account',
        lines: [
          'Set a new password with “Forgot password” on the sign-in page.',
          'Signed up with Google or Telegram? Sign in the same way.',
          'Still locked out? Write to us by e-mail.',
        ],
      },
      {
        icon: 'difference',
        title: 'P&L differs from your broker’s',
        lines: [
          'Compare the same day and only live trades: paper trades never reach your broker.',
          'Open trades change with every price; compare after the market has closed.',
          'Broker charges are taken off net P&L, not off gross P&L.',
        ],
      },
      {
        icon: 'shield',
        title: 'Bot in safe mode',
        lines: [
          'It has reached its profit target or its loss limit, or somebody switched it by hand.',
          'The bot’s card tells which, and since when.',
          'It adds no new lots meanwhile.',
          'Its open trades are closed, unless you chose to keep those in profit.',
          'Resume trading from the quick actions on its page.',
        ],
      },
      {
        icon: 'notifications_off',
        title: 'Notifications not received',
        lines: [
          'Switch Telegram notifications on in your profile.',
          'Check that Telegram is linked, and that you have not blocked our bot.',
          'Everything is also listed under Notifications.',
        ],
      },
      {
        icon: 'key_off',
        title: 'API token problems',
        lines: [
          'Most brokers end a session every day: authorise again under Demat Accounts.',
          'A red token badge on the dashboard means that no live order is placed.',
          'Changed your API secret? Enter the new one under Demat Accounts.',
        ],
      },
    ],
    open: { label: 'Chat with Support', icon: 'support_agent', to: '/support' },
  },
  {
    id: 'tips',
    label: 'Tips',
    icon: 'lightbulb',
    title: 'Tips',
    badge: 'Best Practices',
    text: 'Habits that keep your risk small and your results clear.',
    cards: [
      {
        icon: 'rocket_launch',
        title: 'Getting started',
        lines: [
          'Follow the checklist on the dashboard.',
          'Begin with one paper bot and one market.',
          'Watch it for a few weeks, good days and bad.',
          'Go live with a small budget.',
          'Only trade with money that you can afford to lose.',
        ],
      },
      {
        icon: 'tune',
        title: 'Bot management',
        lines: [
          'Give every bot a loss limit.',
          'Change one setting at a time, or you won’t know what helped.',
          'Duplicate a bot to try another setting on paper.',
          'Deactivate bots that you no longer follow.',
        ],
      },
      {
        icon: 'query_stats',
        title: 'Trade analysis',
        lines: [
          'Judge by weeks, not by single trades.',
          'Compare a good trade with a bad one to see what differed.',
          'Look at the reasons for closing: they show which limits are too tight.',
        ],
      },
      {
        icon: 'today',
        title: 'Daily operations',
        lines: [
          'Before 9:15 am, check that your broker token is valid.',
          'Keep enough funds at your broker.',
          'Look at your open trades now and then.',
          'Read the daily report after the market has closed.',
        ],
      },
    ],
  },
]
