export interface TourStep {
  /** The `data-tour` attribute of the element that the step shows. */
  target: string
  title: string
  body: string
  /** The side of the element where the card should stand. Without it, below the element. */
  placement?: Placement
}

export type Placement = 'top' | 'bottom' | 'left' | 'right'
export type TourId = 'dashboard' | 'bots_list' | 'bot_detail' | 'bot_create'

export interface TourDefinition {
  id: TourId
  label: string
  icon: string
  /** With a raised version, the tour counts as unseen for everyone. */
  version: number
  steps: TourStep[]
}

/** The tours, in the order of the help menu. */
export const TOURS: Record<TourId, TourDefinition> = {
  dashboard: {
    id: 'dashboard',
    label: 'Dashboard tour',
    icon: 'dashboard',
    version: 1,
    steps: [
      {
        target: 'dashboard-status',
        title: 'Market & account status',
        body: 'See whether the market is open and your broker token is valid. While the token is red, no order is placed until you validate it again.',
        placement: 'bottom',
      },
      {
        target: 'dashboard-pnl-strip',
        title: 'Your P&L at a glance',
        body: "Today's and all-time profit, active bots and open positions. The figures follow your trades as they happen.",
        placement: 'bottom',
      },
      {
        target: 'dashboard-market-indices',
        title: 'Market indices',
        body: "Live index levels with the day's high and low. Open a card to see that market.",
        placement: 'bottom',
      },
      {
        target: 'dashboard-charts',
        title: 'Performance charts',
        body: 'Your P&L over time, day by day and added up.',
        placement: 'top',
      },
      {
        target: 'dashboard-quick-actions',
        title: 'Quick actions',
        body: 'Shortcuts to create a bot, review your trades, read reports and manage your demat accounts.',
        placement: 'top',
      },
      {
        target: 'dashboard-getting-started',
        title: 'Getting started checklist',
        body: 'How far your setup has come. Finish a step to unlock the next one.',
        placement: 'top',
      },
    ],
  },
  bots_list: {
    id: 'bots_list',
    label: 'Bots page tour',
    icon: 'smart_toy',
    version: 1,
    steps: [
      {
        target: 'bots-header',
        title: 'Your bots',
        body: 'The summary of your bots: how many there are, active (A), inactive (I) and live (L), with their combined P&L.',
        placement: 'bottom',
      },
      {
        target: 'bots-new',
        title: 'Create a bot',
        body: 'NEW sets up a new strategy. Each bot has its own budget, risk limits and safe mode.',
        placement: 'bottom',
      },
      {
        target: 'bots-filters',
        title: 'Filter your bots',
        body: 'Narrow the list by name, status, live mode, market, P&L or date range.',
        placement: 'bottom',
      },
      {
        target: 'bots-cards',
        title: 'Bot cards',
        body: "Each card shows a bot's status, mode and P&L. Open it to configure the bot, activate it or review its trades.",
        placement: 'top',
      },
    ],
  },
  bot_detail: {
    id: 'bot_detail',
    label: 'Bot page tour',
    icon: 'precision_manufacturing',
    version: 1,
    steps: [
      {
        target: 'bot-performance',
        title: 'Performance metrics',
        body: 'Net P&L, capital used and win rate, for today and overall.',
        placement: 'bottom',
      },
      {
        target: 'bot-charts',
        title: 'Charts',
        body: 'Daily P&L, the timeline, and how the bot does by day of the week and of the month.',
        placement: 'top',
      },
      {
        target: 'bot-configuration',
        title: 'Configuration',
        body: 'All settings of the bot: markets, budget, risk limits and safe mode. Edit All changes them together.',
        placement: 'top',
      },
      {
        target: 'bot-suggested-scripts',
        title: 'Suggested scripts',
        body: 'The option strikes the bot is watching now, each with its direction and premium.',
        placement: 'top',
      },
      {
        target: 'bot-latest-trades',
        title: 'Latest trades',
        body: 'The positions the bot opened and closed most recently, with their P&L.',
        placement: 'top',
      },
    ],
  },
  bot_create: {
    id: 'bot_create',
    label: 'Create bot tour',
    icon: 'add_circle',
    version: 1,
    steps: [
      {
        target: 'bot-create-stepper',
        title: 'Three quick steps',
        body: 'First the basics, then budget & risk, then safety. You can move between the steps at any time.',
        placement: 'bottom',
      },
      {
        target: 'bot-create-details',
        title: 'Bot details',
        body: 'Give the bot a name and choose the trading account it uses.',
        placement: 'bottom',
      },
      {
        target: 'bot-create-markets',
        title: 'Markets to trade',
        body: 'Pick one or more markets. The first one you pick is the primary market.',
        placement: 'bottom',
      },
      {
        target: 'bot-create-mode',
        title: 'Trading mode',
        body: 'Start with paper trading, and go live when you are ready.',
        placement: 'top',
      },
      {
        target: 'bot-create-actions',
        title: 'Continue',
        body: 'Go on to the next step. Nothing is created before you confirm at the end.',
        placement: 'top',
      },
    ],
  },
}

export const tourSeenKey = (id: TourId) => `${id}_v${TOURS[id].version}`

const SCREENS: readonly [RegExp, TourId][] = [
  [/^\/(dashboard)?$/, 'dashboard'],
  [/^\/(enterprise-)?bots$/, 'bots_list'],
  [/^\/(enterprise-)?bots\/create\/?$/, 'bot_create'],
  [/^\/(enterprise-)?bots\/\d+\/?$/, 'bot_detail'],
]

/** Returns the tour of the screen at a path, or null. */
export const tourForPath = (path: string): TourId | null => SCREENS.find(([screen]) => screen.test(path))?.[1] ?? null
