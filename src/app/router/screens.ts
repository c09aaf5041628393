import type { RouteLocationNormalized } from 'vue-router'
import { getMarketName } from '@/shared/catalogues/markets'
import { liveTradersOnly } from './guards'
import type { Screen } from './routes'
import { numbered } from './titles'

/** The screens for signing in and those that fill the whole page, without the frame. */
export const blankScreens: Screen[] = [
  { path: '/login', title: 'Sign in', load: () => import('@/auth/LoginPage.vue') },
  { path: '/logout', load: () => import('@/auth/LoginPage.vue') },
  { path: '/signup', title: 'Create account', load: () => import('@/auth/SignupPage.vue') },
  { path: '/forgot-password', title: 'Forgot password', load: () => import('@/auth/ForgotPasswordPage.vue') },
  { path: '/reset-password', title: 'Reset password', load: () => import('@/auth/ResetPasswordPage.vue') },
  { path: '/account-created', title: 'Account created', load: () => import('@/auth/AccountCreatedPage.vue') },
  { path: '/google/complete', title: 'Signing in', load: () => import('@/auth/GoogleOAuthCompletePage.vue') },
  { path: '/trades/views/reel', title: 'Trade Reel', load: () => import('@/features/trades/feeds/reel/ReelPage.vue') },
]

export const botView = () => import('@/features/bots/view/BotPage.vue')
export const processLogs = () => import('@/features/bots/logs/ProcessLogsPage.vue')
export const rawLogs = () => import('@/features/bots/logs/RawLogsPage.vue')
export const botPerformance = () => import('@/features/reports/bot-performance/BotPerformancePage.vue')
const backtests = () => import('@/features/bots/backtests/MarketBacktestPage.vue')
const plans = () => import('@/features/billing/plans/PlanUpgradePage.vue')
const support = () => import('@/features/support/SupportChatPage.vue')
const investmentBot = (route: RouteLocationNormalized) => ({ id: Number(route.params.id), readonly: true })

export const mainScreens: Screen[] = [
  {
    path: '/dashboard/v2',
    title: 'Dashboard v2',
    load: () => import('@/features/home/second/DashboardV2Page.vue'),
  },
  {
    path: '/dashboard/live',
    title: 'Live Trade Dashboard',
    guard: liveTradersOnly,
    load: () => import('@/features/home/live/LiveTradeDashboardPage.vue'),
  },
  {
    path: '/dashboard/api-logs',
    title: 'API Logs',
    load: () => import('@/features/help/api-logs/ApiLogsPage.vue'),
  },
  { path: '/market', title: 'All Markets', load: () => import('@/features/home/market/all/AllMarketsPage.vue') },
  { path: '/market/all', title: 'All Markets', load: () => import('@/features/home/market/all/AllMarketsPage.vue') },
  {
    path: '/market/:marketKey',
    title: (route) => `Market • ${getMarketName(String(route.params.marketKey || 'Market'))}`,
    props: true,
    load: () => import('@/features/home/market/view/MarketPage.vue'),
  },
  {
    path: '/derivative/:id',
    title: numbered('Derivative #'),
    props: true,
    load: () => import('@/features/home/market/contract/ContractPage.vue'),
  },
  { path: '/trades', title: 'Trades - Trade List', load: () => import('@/features/trades/list/TradesPage.vue') },
  { path: '/trades/open', title: 'Open Trades', load: () => import('@/features/trades/open/OpenTradesPage.vue') },
  { path: '/trades/feeds', title: 'Trade Feeds', load: () => import('@/features/trades/feeds/feed/FeedsPage.vue') },
  { path: '/trades/compare', title: 'Compare Trades', load: () => import('@/features/trades/compare/ComparePage.vue') },
  { path: '/trades/:id', title: numbered('Trade #'), load: () => import('@/features/trades/view/TradePage.vue') },
  {
    path: '/enterprise-trades',
    title: 'Enterprise Trades - Trade List',
    load: () => import('@/features/trades/list/EnterpriseTradesPage.vue'),
  },
  {
    path: '/enterprise-trades/:id',
    title: numbered('Enterprise Trade #'),
    enterprise: true,
    load: () => import('@/features/trades/view/TradePage.vue'),
  },
  { path: '/bots', title: 'Bots', load: () => import('@/features/bots/list/BotsPage.vue') },
  { path: '/bots/create', title: 'Create Bot', load: () => import('@/features/bots/create/CreatePage.vue') },
  {
    path: '/enterprise-bots/create',
    title: 'Create Enterprise Bot',
    load: () => import('@/features/bots/create/EnterpriseCreatePage.vue'),
  },
  { path: '/bots/:id/process-logs', title: numbered('Process Logs - Bot #'), load: processLogs },
  { path: '/bots/:id/raw-logs', title: numbered('Raw Logs - Bot #'), load: rawLogs },
  {
    path: '/trading/live',
    title: 'Live Trading',
    load: () => import('@/features/bots/manual/LiveTradingPage.vue'),
  },
  {
    path: '/trading/live-test',
    title: 'Live Trading Test',
    guard: liveTradersOnly,
    load: () => import('@/features/bots/live-test/LiveTestPage.vue'),
  },
  {
    path: '/enterprise-bots',
    title: 'Enterprise Bots',
    load: () => import('@/features/bots/list/EnterpriseListPage.vue'),
  },
  {
    path: '/bots/report-snapshots',
    title: 'Bot Report Snapshots',
    load: () => import('@/features/bots/report-snapshots/BotReportSnapshotsPage.vue'),
  },
  { path: '/bots/:id', title: numbered('Bot #'), props: true, load: botView },
  {
    path: '/enterprise-bots/:id',
    title: numbered('Enterprise Bot #'),
    props: true,
    enterprise: true,
    load: botView,
  },
  {
    path: '/investment-plans',
    title: 'Investment Plans',
    load: () => import('@/features/investments/plans/PlansListPage.vue'),
  },
  {
    path: '/investment-plans/:id',
    title: numbered('Plan #'),
    props: true,
    load: () => import('@/features/investments/plan/PlanDetailPage.vue'),
  },
  {
    path: '/my-investments',
    title: 'My Investments',
    load: () => import('@/features/investments/mine/MyInvestmentsPage.vue'),
  },
  {
    path: '/my-investments/payouts',
    title: 'My Payouts',
    load: () => import('@/features/investments/payouts/MyPayoutsPage.vue'),
  },
  { path: '/my-investments/bots/:id', title: numbered('Investment Bot #'), props: investmentBot, load: botView },
  { path: '/backtest', title: 'Backtest', load: backtests },
  { path: '/backtest/:id', title: numbered('Backtest #'), load: backtests },
  { path: '/reports', title: 'Reports', load: () => import('@/features/reports/ReportsPage.vue') },
  {
    path: '/reports/performance-overview',
    title: 'Performance Overview - Reports',
    load: () => import('@/features/reports/performance-overview/PerformanceOverviewPage.vue'),
  },
  {
    path: '/reports/daily-pnl',
    title: 'Daily P&L - Reports',
    load: () => import('@/features/reports/daily-pnl/DailyPnlPage.vue'),
  },
  {
    path: '/notifications',
    title: 'Notifications',
    load: () => import('@/features/reports/notifications/NotificationsPage.vue'),
  },
  {
    path: '/reports/user-statistics',
    title: 'User Statistics - Reports',
    load: () => import('@/features/reports/user-statistics/UserStatisticsPage.vue'),
  },
  {
    path: '/reports/capital-growth',
    title: 'Capital Growth - Reports',
    load: () => import('@/features/reports/capital-growth/CapitalGrowthPage.vue'),
  },
  { path: '/reports/bot-performance', title: 'Bot Performance - Reports', load: botPerformance },
  {
    path: '/reports/trade-analysis',
    title: 'Trade Analysis - Reports',
    load: () => import('@/features/reports/trade-analysis/TradeAnalysisPage.vue'),
  },
  {
    path: '/reports/calendar-stats',
    title: 'Calendar Stats - Reports',
    load: () => import('@/features/reports/calendar-stats/CalendarStatsPage.vue'),
  },
  { path: '/profile', title: 'Profile', load: () => import('@/features/account/profile/ProfilePage.vue') },
  { path: '/coming-soon', title: 'Coming Soon', load: () => import('@/features/account/ComingSoonPage.vue') },
  {
    path: '/account/demate-accounts',
    title: 'Demate Accounts',
    load: () => import('@/features/account/brokers/DemateAccountsPage.vue'),
  },
  {
    path: '/account/broker-selection',
    title: 'Broker Survey',
    load: () => import('@/features/account/brokers/survey/BrokerSelectionPage.vue'),
  },
  { path: '/account/plan-upgrade', title: 'Plans & Upgrades', load: plans },
  { path: '/account/plan-upgrade/legacy', title: 'Plan & Upgrade (Legacy)', load: plans },
  {
    path: '/account/invoices',
    title: 'Payment Receipts',
    load: () => import('@/features/billing/receipts/InvoicesPage.vue'),
  },
  {
    path: '/account/usage-rewards',
    title: 'Usage & Rewards',
    load: () => import('@/features/billing/wallet/WalletUsagePage.vue'),
  },
  {
    path: '/beta/plans-upgrade',
    title: 'Plans & Upgrades (Beta)',
    load: () => import('@/features/account/PlansBetaPage.vue'),
  },
  {
    path: '/documentation',
    title: 'Documentation',
    load: () => import('@/features/help/documentation/DocumentationPage.vue'),
  },
  { path: '/faq', title: 'FAQ', load: () => import('@/features/help/faq/FAQPage.vue') },
  {
    path: '/service-status',
    title: 'Service Status',
    load: () => import('@/features/help/service-status/ServiceStatusPage.vue'),
  },
  { path: '/support', title: 'Support', screen: 'support', load: support },
  { path: '/support/:id', title: 'Support', screen: 'support', load: support },
  { path: '/ai-helper', title: 'AI Helper', load: () => import('@/features/assistant/UserAiChatPage.vue') },
  { path: '/beta/backtest', title: 'Backtest (Beta)', load: () => import('@/features/bots/BetaPage.vue') },
]

/** The screens outside all layouts. */
export const outerScreens: Screen[] = [
  { path: '/access-denied', title: 'Access Denied', load: () => import('@/layouts/errors/ErrorAccessDenied.vue') },
  { path: '/:catchAll(.*)*', title: 'Not Found', load: () => import('@/layouts/errors/ErrorNotFound.vue') },
]
