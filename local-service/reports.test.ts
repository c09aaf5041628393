import { expect, it } from 'vitest'
import type { MarketTradeReport } from '@/types/marketTradeReport'
import type { AccountSnapshot } from '@/types/snapshot'
import type { StrategyDashboardData } from '@/types/strategyDashboard'
import { startService } from './runningService'

interface Report {
  summary: Record<string, number>
  chartData: Record<string, Record<string, number>[]>
}

it('gives the same sums in all reports, on the dashboard and to staff', async () => {
  const running = await startService()
  const trader = running.tokenOf('Trader')
  const admin = running.tokenOf('Administrator')
  const report = async (path: string, token = trader) =>
    (await running.send<Report>('GET', `/api/v1/${path}`, token)).body

  for (const [dateFor, period] of [
    ['', 'overall'],
    ['today', 'today'],
  ] as const) {
    const query = `dateFor=${dateFor}`
    const [daily, performance, growth, seen] = await Promise.all([
      report(`reports/daily-pnl?${query}`),
      report(`reports/performance-overview?${query}`),
      report(`reports/capital-growth?${query}`),
      report(`admin/reports/performance-overview?userId=11&${query}`, admin),
    ])
    const { body } = await running.call<{ data: AccountSnapshot }>(trader, 'users', 'getDashboard')
    const { net, booked } = body.data.dashboardStrip?.[period] ?? {}

    const total = Number(net?.totalPnL)
    expect(daily.summary.total_pnl).toBeCloseTo(total, 2)
    expect(daily.chartData.cumulativePnl?.at(-1)?.cumulative_pnl).toBeCloseTo(total, 2)
    expect(performance.summary.total_pnl).toBeCloseTo(total, 2)
    expect(performance.chartData.dailyPnlTrend).toEqual(
      daily.chartData.dailyPnl?.map(({ date, pnl }) => ({ date, pnl })),
    )
    expect(growth.summary.total_returns).toBeCloseTo(Number(booked?.totalPnL), 2)
    expect(seen).toEqual(performance)
  }
  expect((await report('admin/reports/daily-pnl')).summary).toBeUndefined()
  await running.stop()
})

it('counts only live trades for users, and all or only live ones for staff, by market, day and target', async () => {
  const running = await startService({ size: { historyDays: 6 } })
  const trader = running.tokenOf('Trader')
  const admin = running.tokenOf('Administrator')
  const report = async (path: string, token: string) =>
    (await running.send<MarketTradeReport>('GET', `/api/v1/${path}`, token)).body
  const own = await report('reports/brenlo-dashboard?dateFor=overall', trader)
  const live = await report('admin/reports/brenlo-dashboard?userId=11&isLive=1', admin)
  const all = await report('admin/reports/brenlo-dashboard?userId=11', admin)

  const positions = running.service.world.positionsOf(11)
  expect(own.summary?.total_trades).toBe(positions.filter(({ isLive }) => isLive).length)
  expect(all.summary?.total_trades).toBe(positions.length)
  expect(live.summary).toMatchObject({ ...own.summary })

  const { marketOverview, pnlChartsIgnoresDateMode: days, tradeList7d } = own.chartData ?? {}
  const net = Number(own.summary?.total_net_pnl)
  const sum = (amounts: number[] = []) => amounts.reduce((total, amount) => total + amount, 0)
  expect(sum(marketOverview?.map(({ total_pnl }) => total_pnl))).toBeCloseTo(net, 2)
  expect(sum(tradeList7d?.map(({ pnl }) => pnl))).toBeCloseTo(net, 2)
  expect(days?.cumulativePnl?.at(-1)?.cumulative_pnl).toBeCloseTo(net, 2)

  const { tradeQuality = {}, includedTrades } = all.chartData ?? {}
  const crossed = sum(Object.values(tradeQuality ?? {}).map((band) => band.crossed))
  expect(crossed).toBe(includedTrades?.length)
  expect(crossed).toBeGreaterThan(0)
  await running.stop()
})

it('reports only the chosen days and markets to staff, in sums that agree, and refuses more than 93 days', async () => {
  const running = await startService({ size: { historyDays: 12 } })
  const admin = running.tokenOf('Administrator')
  const report = (query: string) =>
    running.send<MarketTradeReport>('GET', `/api/v1/admin/reports/brenlo-dashboard?${query}`, admin)
  const days = (from: string) => `tradeDateFrom=${from}&tradeDateTo=2026-03-10`
  const sum = (amounts: (number | undefined)[] = []) => amounts.reduce<number>((sum, one) => sum + (one ?? 0), 0)

  const { body } = await report(days('2026-03-03'))
  const { summary = {}, chartData } = body
  const total = Number(summary?.total_trades)
  expect(total).toBeGreaterThan(0)
  expect(sum(chartData?.sevenDayTimeline?.map((day) => day.total_trades))).toBe(total)
  expect(
    sum(
      chartData?.dailyMarketShare?.map((day) =>
        sum([day.nifty, day.bank_nifty, day.sensex, day.fusion].map((share) => share?.trades)),
      ),
    ),
  ).toBe(total)
  expect(chartData?.pnlChartsIgnoresDateMode?.cumulativePnl?.at(-1)?.cumulative_pnl).toBeCloseTo(
    Number(summary?.total_net_pnl),
    2,
  )
  expect(sum(chartData?.barRatioDistribution?.map(({ value }) => value))).toBe(summary?.never_come_in_profit)
  expect(sum(chartData?.marketTypeContribution?.map(({ value }) => value))).toBe(summary?.never_come_in_profit)

  const sensex = (await report(`${days('2026-03-03')}&botTypes[]=sensex`)).body
  expect(sensex.summary?.total_trades).toBe(
    chartData?.marketOverview?.find(({ key }) => key === 'sensex')?.total_trades,
  )
  expect((await report(days('2025-12-08'))).status).toBe(200)
  expect((await report(days('2025-12-07'))).status).toBe(422)
  await running.stop()
})

it('splits the same sum by bot, by month and by side', async () => {
  const running = await startService()
  const trader = running.tokenOf('Trader')
  const admin = running.tokenOf('Administrator')
  const report = async <Body = Report>(path: string, token = trader) =>
    (await running.send<Body>('GET', `/api/v1/${path}`, token)).body
  const sumOf = (rows: Record<string, number>[] = [], name: string) =>
    rows.reduce((sum, row) => sum + (row[name] ?? 0), 0)

  const [performance, bots, seenBots, split, month] = await Promise.all([
    report('reports/performance-overview'),
    report('reports/bot-performance'),
    report('admin/reports/bot-performance?userId=11', admin),
    report('reports/trade-analysis'),
    report<Report & { weeks: ({ pnl: number | null } | null)[][]; prev_month: string }>('reports/calendar-stats'),
  ])
  const before = await report(`reports/calendar-stats?month=${month.prev_month}`)
  const { total_pnl = NaN, booked_pnl = NaN, closed_trades } = performance.summary

  expect(bots.summary.total_pnl).toBeCloseTo(total_pnl, 2)
  expect(sumOf(bots.chartData.botPerformance, 'total_pnl')).toBeCloseTo(total_pnl, 2)
  expect(seenBots).toEqual(bots)
  expect(sumOf(split.chartData.buySellPnl, 'pnl')).toBeCloseTo(booked_pnl, 2)
  expect(sumOf(split.chartData.pnlDistribution, 'count')).toBe(closed_trades)

  const days = [...(before.chartData.dailyPnl ?? []), ...(month.chartData.dailyPnl ?? [])]
  expect(days).toEqual(performance.chartData.dailyPnlTrend?.slice(-days.length))
  const cells = month.weeks.flat().flatMap((cell) => (cell?.pnl ? [{ pnl: cell.pnl }] : []))
  expect(sumOf(cells, 'pnl')).toBeCloseTo(month.summary.total_pnl ?? NaN, 2)
  await running.stop()
})

it('gives the strategies sums that agree with the trade report', async () => {
  const running = await startService({ size: { historyDays: 6 } })
  const admin = running.tokenOf('Administrator')
  for (const period of [null, 'today', 'yesterday']) {
    const { body } = await running.call<{ data: StrategyDashboardData }>(admin, 'admin', 'strategyDashboard', {
      for: period,
    })
    const report = await running.send<MarketTradeReport>(
      'GET',
      `/api/v1/admin/reports/brenlo-dashboard?dateFor=${period ?? 'overall'}`,
      admin,
    )
    const { summary, strategies = [], chartData } = body.data
    const sum = (amounts: (number | undefined)[] = []) => amounts.reduce<number>((sum, one) => sum + (one ?? 0), 0)
    expect(summary?.totalTrades).toBe(report.body.summary?.total_trades)
    expect(summary?.totalPnl).toBeCloseTo(report.body.summary?.total_net_pnl ?? NaN, 1)
    expect(sum(strategies?.map(({ totalTrades }) => totalTrades))).toBe(summary?.totalTrades)
    expect(sum(chartData?.marketDistribution?.map(({ y }) => y))).toBe(summary?.totalTrades)
  }
  await running.stop()
})
