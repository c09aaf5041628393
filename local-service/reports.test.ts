// @vitest-environment node
import { expect, it } from 'vitest'
import type { AccountSnapshot } from '@/types/snapshot'
import { startService } from './runningService'

interface Report {
  summary: Record<string, number>
  chartData: Record<string, Record<string, number>[]>
}

it('tells the same sums in all reports, on the dashboard, and to staff', async () => {
  const running = await startService()
  const [trader, admin] = [running.tokenOf('Trader'), running.tokenOf('Administrator')]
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
