import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { Refusal, fakeService } from '@/testing/fakeService'
import { useReportStore } from './reportStore'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})

it('sends only the filters that are set, and keeps the reports of users and staff apart', async () => {
  const store = useReportStore()
  const sent = fakeService(({ path }) => ({ from: path }))
  await store.fetchReportData('daily-pnl')
  await store.fetchReportData(
    'calendar-stats',
    { botId: 4, dateFor: 'today' },
    { month: '2025-01', market: '', userId: 0 },
  )
  await store.fetchAdminReportData('daily-pnl', { userId: 3, botTypes: ['sensex'], isLive: true, dateFor: null })
  await store.fetchAdminReportData('capital-growth', { botTypes: [], isLive: false })

  expect(sent.map(({ path, params }) => ({ path, params }))).toEqual([
    { path: '/v1/reports/daily-pnl', params: {} },
    { path: '/v1/reports/calendar-stats', params: { botId: 4, dateFor: 'today', month: '2025-01', userId: 0 } },
    { path: '/v1/admin/reports/daily-pnl', params: { userId: 3, botTypes: ['sensex'], isLive: '1' } },
    { path: '/v1/admin/reports/capital-growth', params: {} },
  ])
  expect(store.reportData).toMatchObject({
    'daily-pnl': { from: '/v1/reports/daily-pnl' },
    'admin_daily-pnl': { from: '/v1/admin/reports/daily-pnl' },
  })
  expect(store.filters).toEqual({ botTypes: [], isLive: false })
})

it('passes a failure on and keeps the former answer', async () => {
  const store = useReportStore()
  fakeService(() => ({ total: 1 }))
  await store.fetchReportData('daily-pnl')
  fakeService(() => new Refusal(500))
  await expect(store.fetchReportData('daily-pnl')).rejects.toThrow('500')
  expect(store.error).toContain('500')
  expect(store.loading).toBe(false)
  expect(store.reportData['daily-pnl']).toEqual({ total: 1 })
})

it.each([
  [{ totalTrades: 8, profitableTrades: 3, totalPnl: 1000 }, 37.5, 125],
  [{ totalTrades: '3', profitableTrades: 1, totalPnl: '100' }, 33.3, 33.33],
  [{ totalTrades: 0, profitableTrades: 0, totalPnl: 50 }, 0, 0],
  [{}, 0, 0],
])('adds ratios to the user statistics: %j', async (row, winRatio, avgProfit) => {
  const store = useReportStore()
  fakeService(() => ({ live: { dailyPnlReport: [row], rest: 1 }, paper: { rest: 2 }, name: 'A' }))
  expect(await store.fetchReportData('user-statistics')).toEqual({
    live: { dailyPnlReport: [{ ...row, winRatio, avgProfit }], rest: 1 },
    paper: { rest: 2 },
    name: 'A',
  })
})

it.each([null, 'text', [{ live: 1 }], { dailyPnlReport: [{}] }])('leaves %j as it is', (payload) => {
  expect(useReportStore().enrichReportDataWithPerformanceStats(payload)).toBe(payload)
})
