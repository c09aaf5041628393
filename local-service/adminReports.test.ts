import { afterEach, beforeEach, expect, it } from 'vitest'
import type { MarketTradeReport } from '@/types/marketTradeReport'
import type { SafeModeSpikes } from '@/types/fleet'
import type { TodayReport, TradeSummary } from '@/types/platform'
import type { PlanPurchaseSeries, RevenueStats } from '@/types/revenue'
import type { DayReport, OpenTradesStatus, RunningPnlPoint } from '@/types/tradeReports'
import type { TradeListStats } from '@/types/trade'
import type { UserRecord } from '@/types/user'
import { startService, type RunningService } from './runningService'
import { sumOf } from './world/figures'

let running: RunningService
beforeEach(async () => (running = await startService()))
afterEach(() => running.stop())

const ask = async <Answer>(method: string, args?: object, resource = 'admin') =>
  (await running.call<Answer>(running.tokenOf('Administrator'), resource, method, args)).body
const told = async <Answer>(method: string, args?: object) => (await ask<{ data: Answer }>(method, args)).data

it('gives staff the same totals of all trading in every report', async () => {
  const summary = await told<TradeSummary>('systemTradeSummary')
  const { meta } = await ask<{ meta: { stats: TradeListStats } }>('adminTradesList', { per_page: 1 })
  expect(summary).toMatchObject({
    totalTrades: meta.stats.totalTrades,
    totalPnl: meta.stats.totalPnl,
    openTradesCount: meta.stats.openCount,
  })

  const { data: users } = await ask<{ data: UserRecord[] }>('userList', { sortBy: 'totalTrades', per_page: 1_000 })
  expect(sumOf(users.map(({ tradeStats }) => Number(tradeStats?.totalTrades)))).toBe(summary.totalTrades)
  expect(sumOf(users.map(({ tradeStats }) => Number(tradeStats?.totalPnL)))).toBe(summary.totalPnl)

  const report = await running.send<MarketTradeReport>(
    'GET',
    '/api/v1/admin/reports/brenlo-dashboard?dateFor=overall',
    running.tokenOf('Administrator'),
  )
  expect(report.body.summary).toMatchObject({
    total_net_pnl: summary.totalPnl,
    profit_trades: summary.profitTrades,
    loss_trades: summary.lossTrades,
    win_rate: summary.winRate,
  })

  const { data: running_pnl } = await told<{ data: RunningPnlPoint[] }>('cumulativePnl', { days: 30 })
  expect(running_pnl.at(-1)?.cumulativePnl).toBe(summary.totalPnl)
  const { reports } = await told<{ reports: DayReport[] }>('dailyReports', { data: { days: 60 } })
  expect(sumOf(reports.map(({ net }) => Number(net)))).toBe(summary.totalPnl)
  const today = await told<TodayReport>('todayReport')
  expect(today.trades?.totalPnl).toEqual(reports.at(-1)?.net)
  expect(today.bots?.totalPnl).toEqual(reports.at(-1)?.net)
})

it('gives staff the same totals of all bots everywhere, and shows other users only their own', async () => {
  const { botBreakdown } = await told<TradeSummary>('systemTradeSummary')
  const bots = await told<{ total: number; active: number; live: number }>('adminBotsSummary')
  expect(bots).toMatchObject({
    total: botBreakdown?.totalBotsAll,
    active: botBreakdown?.activeBots,
    live: botBreakdown?.liveBots,
    withOpenTrades: botBreakdown?.botsWithOpenTrades,
  })
  const { data: owners } = await ask<{ data: UserRecord[] }>('userList', { activeBots: 'has', per_page: 1_000 })
  expect(sumOf(owners.map(({ botStats }) => Number(botStats?.activeBots)))).toBe(bots.active)
  expect(await told<OpenTradesStatus>('currentOpenTradesStatus')).toMatchObject({ activeBotsCount: bots.active })
  const { totals } = await told<SafeModeSpikes>('safeModeSpikes', { data: { days: 1 } })
  expect(totals?.total).toBe(botBreakdown?.safeModeConvertedBotCount)

  const listed = await ask<{ data: unknown[] }>('botList', { perPage: 200 }, 'bot')
  expect(listed.data).toHaveLength(bots.total)
  const own = await running.call<{ data: { userId: number }[] }>(running.tokenOf('Trader'), 'bot', 'botList', {
    perPage: 200,
  })
  expect(new Set(own.body.data.map(({ userId }) => userId)).size).toBe(1)
})

it('counts as many purchases of plans as the revenue does', async () => {
  const revenue = await told<RevenueStats>('adminRevenueDashboard')
  const purchases = await told<PlanPurchaseSeries>('adminPlansPurchaseGraph', { days: 30 })
  expect(purchases).toMatchObject({ total_purchases: revenue.sales_30d, total_revenue: revenue.gross_revenue_30d })
  expect(sumOf(purchases.revenues.map(Number))).toBe(revenue.gross_revenue_30d)
})
