import type { AccountSnapshot } from '@/types/snapshot'
import type { MenuEntry, MenuGroup } from './menuEntry'

type Go = (path: string) => unknown

const counted = (count: number) => (count > 0 ? { badge: String(count), badgeColor: 'primary' } : {})

/** Makes the entries of a group. An entry is not highlighted for a page below its own that has an entry too. */
function entries(go: Go, rows: (MenuEntry & { link: string })[]): MenuEntry[] {
  const below = (link: string) => rows.map((row) => row.link).filter((other) => other.startsWith(`${link}/`))
  return rows.map((row) => ({ ...row, activeExcludePrefixes: below(row.link), action: () => go(row.link) }))
}

interface Account {
  snapshot?: AccountSnapshot
  canTradeLive: boolean
}

export function tradingGroup({ snapshot, canTradeLive }: Account, go: Go): MenuGroup {
  const { botsCount = 0, todayTotalTrades = 0, totalOpenTrades = 0 } = snapshot ?? {}
  const enterprise = [
    { title: 'Enterprise Trades', link: '/enterprise-trades', icon: 'dns' },
    { title: 'Enterprise Bots', link: '/enterprise-bots', icon: 'precision_manufacturing' },
  ]
  const live = [
    { title: 'Live Trade Dashboard', link: '/dashboard/live', icon: 'bolt' },
    { title: 'Live Trading Test', link: '/trading/live-test', icon: 'fact_check' },
  ]
  return {
    title: 'Trading',
    icon: 'trending_up',
    defaultExpanded: true,
    links: entries(go, [
      { title: 'Bots', link: '/bots', icon: 'precision_manufacturing', ...counted(botsCount) },
      {
        title: 'Trades',
        link: '/trades',
        icon: 'trending_up',
        ...counted(todayTotalTrades),
      },
      { title: 'Markets', link: '/market', icon: 'show_chart' },
      {
        title: 'Open Trades',
        link: '/trades/open',
        icon: 'account_balance_wallet',
        disabled: snapshot?.isMarketOpen === false && totalOpenTrades === 0,
        disabledTooltip: 'Open trades portfolio is only available during market hours.',
        ...counted(totalOpenTrades),
      },
      ...(snapshot?.isEnterpriseAllotted === true ? enterprise : []),
      ...(canTradeLive ? live : []),
    ]),
  }
}

export const fixedGroups = (go: Go): Record<'investment' | 'reports' | 'account' | 'system', MenuGroup> => ({
  investment: {
    title: 'Investment',
    icon: 'currency_rupee',
    tag: 'Beta',
    links: entries(go, [
      { title: 'Investment Plans', link: '/investment-plans', icon: 'savings' },
      { title: 'My Investments', link: '/my-investments', icon: 'workspace_premium' },
    ]),
  },
  reports: {
    title: 'Reports',
    icon: 'assessment',
    links: entries(go, [
      { title: 'All Reports', link: '/reports', icon: 'assessment' },
      { title: 'Performance Overview', link: '/reports/performance-overview', icon: 'insights' },
      { title: 'Daily P&L', link: '/reports/daily-pnl', icon: 'attach_money' },
      { title: 'Capital Growth', link: '/reports/capital-growth', icon: 'show_chart' },
      { title: 'Bot Performance', link: '/reports/bot-performance', icon: 'speed' },
      { title: 'Trade Analysis', link: '/reports/trade-analysis', icon: 'analytics' },
      { title: 'Calendar Stats', link: '/reports/calendar-stats', icon: 'calendar_month' },
    ]),
  },
  account: {
    title: 'Account',
    icon: 'person',
    links: entries(go, [
      { title: 'Profile', link: '/profile', icon: 'person' },
      { title: 'Demate Accounts', link: '/account/demate-accounts', icon: 'account_balance_wallet' },
      { title: 'Broker Survey', link: '/account/broker-selection', icon: 'checklist' },
      { title: 'Usage & Rewards', link: '/account/usage-rewards', icon: 'stacked_bar_chart' },
    ]),
  },
  system: {
    title: 'System',
    icon: 'settings',
    links: entries(go, [
      { title: 'Backtest', link: '/backtest', icon: 'science' },
      { title: 'Service Status', link: '/service-status', icon: 'monitor_heart' },
    ]),
  },
})
