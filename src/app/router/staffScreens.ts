import type { Screen } from './routes'
import { botPerformance, botView, processLogs, rawLogs } from './screens'
import { numbered } from './titles'

const supportDesk = () => import('@/admin/support/SupportPage.vue')

/** The staff's screens, all below "/admin". They are open to administrators, also while they act as a user. */
export const staffScreens: Screen[] = [
  { path: '/admin', title: 'Admin Dashboard', load: () => import('@/admin/dashboards/hub/DashboardPage.vue') },
  {
    path: '/admin/bot-dashboard',
    title: 'Admin • Bot Dashboard',
    load: () => import('@/admin/dashboards/bots/BotDashboardPage.vue'),
  },
  {
    path: '/admin/strategy-dashboard',
    title: 'Admin • Strategy Dashboard',
    load: () => import('@/admin/dashboards/strategies/StrategyDashboardPage.vue'),
  },
  {
    path: '/admin/trade-dashboard',
    title: 'Trade Dashboard - Admin',
    load: () => import('@/admin/dashboards/trades/TradeDashboardPage.vue'),
  },
  {
    path: '/admin/live-trade-dashboard',
    title: 'Live Trade Dashboard - Admin',
    load: () => import('@/admin/dashboards/trades/live/StaffLiveTradeDashboardPage.vue'),
  },
  {
    path: '/admin/user-dashboard',
    title: 'Admin • User Dashboard',
    load: () => import('@/admin/dashboards/users/UserDashboardPage.vue'),
  },
  {
    path: '/admin/ip-journeys',
    title: 'Admin • IP Journeys',
    load: () => import('@/admin/dashboards/visitors/journeys/IpJourneyPage.vue'),
  },
  {
    path: '/admin/user-activity',
    title: 'Admin • User Activity',
    load: () => import('@/admin/dashboards/visitors/activity/UserActivityPage.vue'),
  },
  {
    path: '/admin/ui-dashboard',
    title: 'UI Dashboard - Admin',
    load: () => import('@/admin/dashboards/visitors/UiDashboardPage.vue'),
  },
  { path: '/admin/users', title: 'Admin • Users', load: () => import('@/admin/users/list/UsersListPage.vue') },
  { path: '/admin/staff', title: 'Admin • Staff', load: () => import('@/admin/staff/StaffManagementPage.vue') },
  {
    path: '/admin/users/:id',
    title: numbered('Admin • User #'),
    props: true,
    load: () => import('@/admin/users/view/UserViewPage.vue'),
  },
  {
    path: '/admin/onboarding-steps',
    title: 'Admin • Onboarding Steps',
    load: () => import('@/admin/users/steps/OnboardingStepsListPage.vue'),
  },
  {
    path: '/admin/user-onboarding',
    title: 'Admin • User Onboarding',
    load: () => import('@/admin/users/onboarding/UserOnboardingProgressPage.vue'),
  },
  {
    path: '/admin/user-approvals',
    title: 'Admin • User Approvals',
    load: () => import('@/admin/users/approvals/UserApprovalsPage.vue'),
  },
  { path: '/admin/bots', title: 'Admin • Bots', load: () => import('@/admin/bots/BotsListPage.vue') },
  { path: '/admin/bots/:id', title: numbered('Admin • Bot #'), props: true, admin: true, load: botView },
  {
    path: '/admin/bots/:id/process-logs',
    title: numbered('Admin • Process Logs - Bot #'),
    admin: true,
    load: processLogs,
  },
  { path: '/admin/bots/:id/raw-logs', title: numbered('Admin • Raw Logs - Bot #'), admin: true, load: rawLogs },
  { path: '/admin/trades', title: 'Admin • Trades', load: () => import('@/admin/trades/TradesListPage.vue') },
  {
    path: '/admin/trades/open',
    title: 'Admin • Open Trades',
    load: () => import('@/admin/trades/open/StaffOpenTradesPage.vue'),
  },
  {
    path: '/admin/trades/compare',
    title: 'Admin • Compare Trades',
    load: () => import('@/features/trades/compare/ComparePage.vue'),
  },
  {
    path: '/admin/trades/:id',
    title: numbered('Admin • Trade #'),
    load: () => import('@/features/trades/view/TradePage.vue'),
  },
  {
    path: '/admin/trade-ai-analysis',
    title: 'Admin • AI Trade Analysis',
    load: () => import('@/admin/analyses/trades/TradeAiAnalysisPage.vue'),
  },
  {
    path: '/admin/open-session-analysis',
    title: 'Admin • Open Session Analysis',
    load: () => import('@/admin/analyses/open-session/OpenSessionAnalysisPage.vue'),
  },
  {
    path: '/admin/trade-ai-report-check',
    title: 'Admin • Trade AI Report Check',
    load: () => import('@/admin/analyses/report-check/TradeAiReportCheckPage.vue'),
  },
  {
    path: '/admin/market-suggestion-analytics',
    title: 'Admin • Market Suggestion Analytics',
    load: () => import('@/admin/suggestions/MarketSuggestionAnalyticsPage.vue'),
  },
  {
    path: '/admin/api-logs',
    title: 'Admin • API Logs',
    load: () => import('@/admin/logs/feed/ApiLogsListPage.vue'),
  },
  { path: '/admin/logs', title: 'Admin • Log Files', load: () => import('@/admin/logs/files/LogsPage.vue') },
  {
    path: '/admin/log-errors',
    title: 'Admin • Log Errors',
    load: () => import('@/admin/logs/scan/LogErrorsPage.vue'),
  },
  {
    path: '/admin/error-log-viewer',
    title: 'Admin • Error Log Viewer',
    load: () => import('@/admin/logs/errors/ErrorLogViewerPage.vue'),
  },
  {
    path: '/admin/email-logs',
    title: 'Admin • Email Logs',
    load: () => import('@/admin/logs/emails/EmailLogsPage.vue'),
  },
  {
    path: '/admin/queue-monitor',
    title: 'Admin • Queue Monitor',
    load: () => import('@/admin/operations/monitor/QueueMonitorPage.vue'),
  },
  {
    path: '/admin/queue-manager',
    title: 'Admin • Queue Manager',
    load: () => import('@/admin/operations/queues/QueueManagerPage.vue'),
  },
  {
    path: '/admin/supervisor',
    title: 'Admin • Supervisor Programs',
    load: () => import('@/admin/operations/supervisor/SupervisorProgramsPage.vue'),
  },
  {
    path: '/admin/campaigns',
    title: 'Admin • Campaigns',
    load: () => import('@/admin/campaigns/CampaignsListPage.vue'),
  },
  {
    path: '/admin/campaigns/create',
    title: 'Admin • Create Campaign',
    load: () => import('@/admin/campaigns/CampaignFormPage.vue'),
  },
  {
    path: '/admin/campaigns/:id',
    title: numbered('Admin • Campaign #'),
    props: true,
    load: () => import('@/admin/campaigns/CampaignFormPage.vue'),
  },
  {
    path: '/admin/campaigns/:id/logs',
    title: numbered('Admin • Campaign #', ' Logs'),
    props: true,
    load: () => import('@/admin/campaigns/CampaignLogsPage.vue'),
  },
  {
    path: '/admin/feature-requests',
    title: 'Admin • Feature Requests',
    load: () => import('@/admin/feature-requests/FeatureRequestsPage.vue'),
  },
  { path: '/admin/blog', title: 'Admin • Blog', load: () => import('@/admin/blog/BlogListPage.vue') },
  {
    path: '/admin/blog/:id',
    title: numbered('Admin • Blog Post #'),
    props: true,
    load: () => import('@/admin/blog/BlogEditPage.vue'),
  },
  {
    path: '/admin/commands',
    title: 'Admin • Commands',
    load: () => import('@/admin/operations/commands/CommandsPage.vue'),
  },
  {
    path: '/admin/troubleshoot',
    title: 'Admin • Troubleshoot',
    load: () => import('@/admin/operations/troubleshoot/TroubleshootPage.vue'),
  },
  {
    path: '/admin/env-manager',
    title: 'Admin • Environment',
    load: () => import('@/admin/operations/environment/EnvManagerPage.vue'),
  },
  {
    path: '/admin/schedule-manager',
    title: 'Admin • Schedule Manager',
    load: () => import('@/admin/operations/schedule/ScheduleManagerPage.vue'),
  },
  {
    path: '/admin/support-dashboard',
    title: 'Admin • Support Dashboard',
    load: () => import('@/admin/support/SupportDashboardPage.vue'),
  },
  { path: '/admin/support', title: 'Admin • Support', screen: 'support-desk', load: supportDesk },
  {
    path: '/admin/support/:id',
    title: numbered('Admin • Support #'),
    props: true,
    screen: 'support-desk',
    load: supportDesk,
  },
  {
    path: '/admin/file-manager',
    title: 'Admin • File Manager',
    load: () => import('@/admin/files/FileManagerPage.vue'),
  },
  {
    path: '/admin/workflow-analysis',
    title: 'Admin • Workflow Analysis',
    load: () => import('@/admin/documents/WorkflowAnalysisPage.vue'),
  },
  {
    path: '/admin/skill-knowledge',
    title: 'Admin • Skill Knowledge',
    load: () => import('@/admin/documents/SkillKnowledgePage.vue'),
  },
  {
    path: '/admin/derivatives',
    title: 'Admin • Derivatives',
    load: () => import('@/admin/derivatives/DerivativesListPage.vue'),
  },
  {
    path: '/admin/derivatives/:id',
    title: numbered('Admin • Derivative #'),
    props: true,
    load: () => import('@/admin/derivatives/DerivativeViewPage.vue'),
  },
  {
    path: '/admin/machines',
    title: 'Admin • Machines',
    load: () => import('@/admin/machines/list/MachinesPage.vue'),
  },
  {
    path: '/admin/machine-dashboard',
    title: 'Admin • Machine Dashboard',
    load: () => import('@/admin/machines/dashboard/MachineDashboardPage.vue'),
  },
  {
    path: '/admin/machine-connections',
    title: 'Admin • Machine Connections',
    load: () => import('@/admin/machines/connections/MachineConnectionsPage.vue'),
  },
  {
    path: '/admin/enterprise-allotment',
    title: 'Admin • Enterprise Allotment',
    load: () => import('@/admin/machines/allotment/EnterpriseAllotmentPage.vue'),
  },
  {
    path: '/admin/plan-requests',
    title: 'Admin • Plan Requests',
    load: () => import('@/admin/plans/requests/PlanUpgradeRequestsPage.vue'),
  },
  {
    path: '/admin/plans',
    title: 'Admin • Plans Management',
    load: () => import('@/admin/plans/management/PlansManagementPage.vue'),
  },
  {
    path: '/admin/discount-codes',
    title: 'Admin • Discount Codes',
    load: () => import('@/admin/discount-codes/DiscountCodesPage.vue'),
  },
  {
    path: '/admin/reports/derivative-max-min',
    title: 'Derivative Max/Min - Admin Reports',
    load: () => import('@/admin/reports/derivative-max-min/DerivativeMaxMinPage.vue'),
  },
  {
    path: '/admin/reports/brenlo-dashboard',
    title: 'Market Trade Report - Admin',
    load: () => import('@/admin/reports/market-trades/MarketTradeReportPage.vue'),
  },
  {
    path: '/admin/reports/trade-log-analysis',
    title: 'Trade Log Analysis - Admin Reports',
    load: () => import('@/admin/reports/trade-logs/TradeLogAnalysisPage.vue'),
  },
  {
    path: '/admin/providers/creem',
    title: 'Admin • Creem Provider',
    load: () => import('@/admin/providers/ProviderCreemConfigPage.vue'),
  },
  {
    path: '/admin/providers/tagadapay',
    title: 'Admin • TagadaPay Provider',
    load: () => import('@/admin/providers/ProviderTagadapayConfigPage.vue'),
  },
  {
    path: '/admin/providers/zelvo',
    title: 'Admin • Zelvo Provider',
    load: () => import('@/admin/providers/ProviderZelvoConfigPage.vue'),
  },
  {
    path: '/admin/providers/upi',
    title: 'Admin • UPI Provider',
    load: () => import('@/admin/providers/ProviderUpiConfigPage.vue'),
  },
  {
    path: '/admin/creem-transactions',
    title: 'Admin • Creem Transactions',
    load: () => import('@/admin/revenue/CreemTransactionsPage.vue'),
  },
  {
    path: '/admin/revenue-dashboard',
    title: 'Admin • Revenue Dashboard',
    load: () => import('@/admin/revenue/RevenueDashboardPage.vue'),
  },
  {
    path: '/admin/revenue-projection',
    title: 'Admin • Revenue Projection',
    load: () => import('@/admin/revenue/RevenueProjectionPage.vue'),
  },
  {
    path: '/admin/reports/performance-overview',
    title: 'Performance Overview - Admin Reports',
    load: () => import('@/admin/reports/StaffPerformanceOverviewPage.vue'),
  },
  {
    path: '/admin/reports/daily-pnl',
    title: 'Daily P&L - Admin Reports',
    load: () => import('@/admin/reports/StaffDailyPnlPage.vue'),
  },
  {
    path: '/admin/reports/capital-growth',
    title: 'Capital Growth - Admin Reports',
    load: () => import('@/admin/reports/StaffCapitalGrowthPage.vue'),
  },
  {
    path: '/admin/reports/bot-performance',
    title: 'Bot Performance - Admin Reports',
    props: () => ({ isStaff: true }),
    load: botPerformance,
  },
  {
    path: '/admin/reports/trade-analysis',
    title: 'Trade Analysis - Admin Reports',
    load: () => import('@/admin/reports/StaffTradeAnalysisPage.vue'),
  },
  {
    path: '/admin/investment-stats',
    title: 'Admin • Investment Stats',
    load: () => import('@/admin/investments/stats/StatsPage.vue'),
  },
  {
    path: '/admin/broker-analytics',
    title: 'Admin • Broker Analytics',
    load: () => import('@/admin/reports/broker-analytics/BrokerAnalyticsPage.vue'),
  },
  {
    path: '/admin/investment-plans',
    title: 'Admin • Investment Plans',
    load: () => import('@/admin/investments/list/StaffPlansListPage.vue'),
  },
  {
    path: '/admin/investment-plans/create',
    title: 'Admin • Create Investment Plan',
    load: () => import('@/admin/investments/create/CreatePlanPage.vue'),
  },
  {
    path: '/admin/investment-plans/:id',
    title: numbered('Admin • Investment Plan #'),
    props: true,
    load: () => import('@/admin/investments/view/StaffPlanDetailPage.vue'),
  },
  {
    path: '/admin/investment-accounts',
    title: 'Admin • Investment Accounts',
    load: () => import('@/admin/investments/accounts/AccountsPage.vue'),
  },
  {
    path: '/admin/order-managers',
    title: 'Admin • Order Managers',
    load: () => import('@/admin/servers/orders/OrderManagersPage.vue'),
  },
  {
    path: '/admin/trader-managers',
    title: 'Admin • Trader Managers',
    load: () => import('@/admin/servers/traders/TraderManagersPage.vue'),
  },
  {
    path: '/admin/trader-managers/:id/allocations',
    title: 'Admin • Trader Manager Allocations',
    props: true,
    load: () => import('@/admin/servers/allocations/TraderManagerAllocationsPage.vue'),
  },
  {
    path: '/admin/upstox-playground',
    title: 'Admin • Upstox API Playground',
    load: () => import('@/admin/playgrounds/broker/UpstoxApiPlaygroundPage.vue'),
  },
  {
    path: '/admin/order-manager-playground',
    title: 'Admin • Order Manager Playground',
    load: () => import('@/admin/playgrounds/orders/OrderManagerPlaygroundPage.vue'),
  },
  {
    path: '/admin/trade-manager-playground',
    title: 'Admin • Trade Manager Playground',
    load: () => import('@/admin/playgrounds/trades/TradeManagerPlaygroundPage.vue'),
  },
  {
    path: '/admin/notifications',
    title: 'Admin • Notifications',
    load: () => import('@/admin/notifications/NotificationsAdminPage.vue'),
  },
  {
    path: '/admin/emails',
    title: 'Admin • Email Center',
    load: () => import('@/admin/mail/center/EmailCenterPage.vue'),
  },
  {
    path: '/admin/email-click-stats',
    title: 'Admin • Email Click Stats',
    load: () => import('@/admin/mail/clicks/EmailClickStatsPage.vue'),
  },
  {
    path: '/admin/service-status',
    title: 'Admin • Service Status',
    load: () => import('@/admin/operations/services/status/StaffServiceStatusPage.vue'),
  },
  {
    path: '/admin/service-analytics',
    title: 'Admin • Service Analytics',
    load: () => import('@/admin/operations/services/analytics/ServiceLogAnalyticsPage.vue'),
  },
  {
    path: '/admin/market-feed-manager',
    title: 'Admin • Market Feed Manager',
    load: () => import('@/admin/operations/feed/MarketFeedManagerPage.vue'),
  },
]
