/** The reports of a user, in the order in which they are offered. */
export const REPORTS = [
  {
    id: 'user-statistics',
    title: 'User Statistics',
    description: '7-day summary and key metrics',
    icon: 'person',
  },
  {
    id: 'performance-overview',
    title: 'Performance Overview',
    description: 'Overall P&L and win rate analysis',
    icon: 'insights',
  },
  {
    id: 'daily-pnl',
    title: 'Daily P&L',
    description: 'Day-wise profit and loss breakdown',
    icon: 'today',
  },
  {
    id: 'capital-growth',
    title: 'Capital Growth',
    description: 'Capital invested and returns tracking',
    icon: 'account_balance_wallet',
  },
  {
    id: 'bot-performance',
    title: 'Bot Performance',
    description: 'Compare all bots performance',
    icon: 'smart_toy',
  },
  {
    id: 'trade-analysis',
    title: 'Trade Analysis',
    description: 'Detailed trade statistics',
    icon: 'analytics',
  },
  {
    id: 'calendar-stats',
    title: 'Calendar Stats',
    description: 'Monthly calendar view of daily P&L',
    icon: 'calendar_month',
  },
].map((report) => ({ ...report, route: `/reports/${report.id}` }))
