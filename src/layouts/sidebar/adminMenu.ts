import type { MenuGroup } from './menuEntry'

type Row = [title: string, link: string, icon: string]

const GROUPS: { title: string; icon: string; links: Row[] }[] = [
  {
    title: 'Overview',
    icon: 'dashboard',
    links: [
      ['Dashboard', '/admin', 'dashboard'],
      ['User Dashboard', '/admin/user-dashboard', 'people'],
      ['Machine Dashboard', '/admin/machine-dashboard', 'memory'],
      ['Bot Dashboard', '/admin/bot-dashboard', 'precision_manufacturing'],
      ['Strategy Dashboard', '/admin/strategy-dashboard', 'insights'],
      ['Trade Dashboard', '/admin/trade-dashboard', 'trending_up'],
      ['Live Trade Dashboard', '/admin/live-trade-dashboard', 'bolt'],
      ['Revenue Dashboard', '/admin/revenue-dashboard', 'payments'],
      ['UI Dashboard', '/admin/ui-dashboard', 'web'],
    ],
  },
  {
    title: 'User Management',
    icon: 'people',
    links: [
      ['All Users', '/admin/users', 'people'],
      ['Staff', '/admin/staff', 'badge'],
      ['User Approvals', '/admin/user-approvals', 'how_to_reg'],
    ],
  },
  {
    title: 'Trading',
    icon: 'trending_up',
    links: [
      ['Bots', '/admin/bots', 'precision_manufacturing'],
      ['Trades', '/admin/trades', 'trending_up'],
      ['Open Trades', '/admin/trades/open', 'account_balance_wallet'],
      ['Derivatives', '/admin/derivatives', 'candlestick_chart'],
    ],
  },
  {
    title: 'AI',
    icon: 'auto_awesome',
    links: [
      ['AI Trade Analysis', '/admin/trade-ai-analysis', 'psychology'],
      ['Open Session Analysis', '/admin/open-session-analysis', 'wb_sunny'],
      ['Trade AI Report Check', '/admin/trade-ai-report-check', 'fact_check'],
    ],
  },
  {
    title: 'Reports',
    icon: 'assessment',
    links: [
      ['Performance Overview', '/admin/reports/performance-overview', 'insights'],
      ['Daily P&L', '/admin/reports/daily-pnl', 'attach_money'],
      ['Capital Growth', '/admin/reports/capital-growth', 'show_chart'],
      ['Bot Performance', '/admin/reports/bot-performance', 'speed'],
      ['Trade Analysis', '/admin/reports/trade-analysis', 'analytics'],
      ['Trade Log Analysis', '/admin/reports/trade-log-analysis', 'manage_search'],
      ['Market Trade Report', '/admin/reports/brenlo-dashboard', 'summarize'],
      ['Schedule Manager', '/admin/schedule-manager', 'schedule'],
      ['Derivative Max/Min', '/admin/reports/derivative-max-min', 'swap_vert'],
      ['Revenue Projection', '/admin/revenue-projection', 'query_stats'],
    ],
  },
  {
    title: 'Billing',
    icon: 'payments',
    links: [
      ['Plans', '/admin/plans', 'workspace_premium'],
      ['Plan Requests', '/admin/plan-requests', 'request_quote'],
      ['Discount Codes', '/admin/discount-codes', 'local_offer'],
      ['Creem Transactions', '/admin/creem-transactions', 'receipt_long'],
    ],
  },
  {
    title: 'Investment',
    icon: 'savings',
    links: [
      ['Plans', '/admin/investment-plans', 'savings'],
      ['Accounts', '/admin/investment-accounts', 'account_balance'],
      ['Stats', '/admin/investment-stats', 'bar_chart'],
    ],
  },
  {
    title: 'Onboarding',
    icon: 'playlist_add_check',
    links: [
      ['Master Steps', '/admin/onboarding-steps', 'checklist'],
      ['User Progress', '/admin/user-onboarding', 'trending_up'],
    ],
  },
  {
    title: 'Communication',
    icon: 'forum',
    links: [
      ['Notifications', '/admin/notifications', 'notifications'],
      ['Email Center', '/admin/emails', 'email'],
      ['Feature Requests', '/admin/feature-requests', 'lightbulb'],
      ['Campaigns', '/admin/campaigns', 'campaign'],
      ['Support Dashboard', '/admin/support-dashboard', 'support_agent'],
      ['Support Chat', '/admin/support', 'chat'],
    ],
  },
  {
    title: 'Analytics',
    icon: 'analytics',
    links: [
      ['User Activity', '/admin/user-activity', 'timeline'],
      ['Market Suggestion Analytics', '/admin/market-suggestion-analytics', 'tips_and_updates'],
      ['Broker Analytics', '/admin/broker-analytics', 'pie_chart'],
      ['IP Journeys', '/admin/ip-journeys', 'travel_explore'],
      ['Email Click Stats', '/admin/email-click-stats', 'ads_click'],
    ],
  },
  {
    title: 'System',
    icon: 'dns',
    links: [
      ['Supervisor Programs', '/admin/supervisor', 'visibility'],
      ['Service Status', '/admin/service-status', 'monitor_heart'],
      ['Service Analytics', '/admin/service-analytics', 'analytics'],
      ['Machine Connections', '/admin/machine-connections', 'hub'],
      ['Workflow Analysis', '/admin/workflow-analysis', 'account_tree'],
      ['Skill Knowledge', '/admin/skill-knowledge', 'school'],
      ['Creem Provider', '/admin/providers/creem', 'credit_card'],
      ['TagadaPay Provider', '/admin/providers/tagadapay', 'credit_card'],
      ['Zelvo Provider', '/admin/providers/zelvo', 'credit_card'],
      ['UPI Provider', '/admin/providers/upi', 'qr_code_2'],
      ['Environment', '/admin/env-manager', 'tune'],
      ['Troubleshoot', '/admin/troubleshoot', 'build'],
    ],
  },
  {
    title: 'Managers',
    icon: 'dns',
    links: [
      ['Machines', '/admin/machines', 'memory'],
      ['Order Managers', '/admin/order-managers', 'shopping_cart'],
      ['Trader Managers', '/admin/trader-managers', 'groups'],
      ['Enterprise Allotment', '/admin/enterprise-allotment', 'domain'],
      ['Queue Manager', '/admin/queue-manager', 'queue'],
      ['Market Feed Manager', '/admin/market-feed-manager', 'rss_feed'],
    ],
  },
  {
    title: 'Playgrounds',
    icon: 'science',
    links: [
      ['Upstox Playground', '/admin/upstox-playground', 'science'],
      ['Order Playground', '/admin/order-manager-playground', 'science'],
      ['Trade Manager Playground', '/admin/trade-manager-playground', 'science'],
    ],
  },
  {
    title: 'Logs',
    icon: 'article',
    links: [
      ['API Logs', '/admin/api-logs', 'api'],
      ['Log Files', '/admin/logs', 'description'],
      ['Log Errors', '/admin/log-errors', 'error_outline'],
      ['Error Log Viewer', '/admin/error-log-viewer', 'bug_report'],
      ['Queue Monitor', '/admin/queue-monitor', 'pending_actions'],
      ['Email Logs', '/admin/email-logs', 'mark_email_read'],
    ],
  },
  {
    title: 'Content',
    icon: 'article',
    links: [
      ['Blog Posts', '/admin/blog', 'edit_note'],
      ['File Manager', '/admin/file-manager', 'folder'],
    ],
  },
]

/**
 * The id of the one account whose menu offers the commands screen. The screen itself is open to every administrator.
 */
const COMMANDS_USER = 2

export function adminMenu(userId: string | number, go: (path: string) => unknown): MenuGroup[] {
  const entry = ([title, link, icon]: Row) => ({
    title,
    link,
    icon,
    action: () => go(link),
    ...(link === '/admin/trades' && { activeExcludePrefixes: ['/admin/trades/open'] }),
  })
  const commands = entry(['Commands', '/admin/commands', 'terminal'])
  const maintenance = {
    title: 'Maintenance Mode',
    link: '#',
    icon: 'engineering',
    action: () => window.dispatchEvent(new Event('open-maintenance-dialog')),
  }
  return [
    ...GROUPS.map((group, index) => ({ ...group, defaultExpanded: index === 0, links: group.links.map(entry) })),
    {
      title: 'Quick Actions',
      icon: 'build_circle',
      links: Number.parseInt(String(userId), 10) === COMMANDS_USER ? [maintenance, commands] : [maintenance],
    },
  ]
}
