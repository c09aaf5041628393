import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import StatusPills from './dashboard/StatusPills.vue'
import IndexPage from './IndexPage.vue'
import DashboardCumulativePnlAreaChart from './widgets/DashboardCumulativePnlAreaChart.vue'
import DashboardDailyPnlBarChart from './widgets/DashboardDailyPnlBarChart.vue'

vi.mock('quasar', async (load) => ({ ...(await load<object>()), useQuasar: () => ({ screen: { lt: { sm: false } } }) }))
vi.mock('vue-router', () => ({ useRoute: () => ({ path: '/dashboard' }), useRouter: () => ({}), RouterLink: {} }))
enableAutoUnmount(afterEach)

const REPORT = 'daily-pnl'
const DAY = { date: '2024-06-05', pnl: 5, trade_count: 1, investment: 100 }

/** Opens the page for a signed-in user. `changes` replaces answers of the service, by method or report. */
function open(changes: Record<string, unknown> = {}) {
  const answers: Record<string, unknown> = {
    getDashboard: { data: { accountId: 1, isMarketOpen: true } },
    tradeList: { data: [{ id: 1 }, { id: 2, isOrderClosed: true }] },
    [REPORT]: { summary: { total_pnl: 5 }, chartData: { dailyPnl: [DAY] } },
    ...changes,
  }
  const sent: string[] = []
  fakeService(({ path, body }) => {
    const name = isRecord(body) && body.method ? String(body.method) : (path.split('/').at(-1) ?? '')
    sent.push(name)
    return answers[name] ?? { data: [] }
  })
  const page = mount(IndexPage, {
    shallow: true,
    global: { stubs: { LoadState: { template: '<div><slot /></div>' }, QBtn: true, QTooltip: true } },
  })
  const shown = () => ({
    days: page.getComponent(DashboardDailyPnlBarChart).props('dailyPnl'),
    holiday: page.getComponent(StatusPills).props('holiday'),
    closable: page.find('[label="Close All"]').exists(),
  })
  return { page, sent, answers, shown }
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  vi.spyOn(console, 'error').mockReturnValue()
  localStorage.setItem('app_settings', '{"autoRefreshEnabled":true,"autoRefreshInterval":5}')
  setActivePinia(createPinia())
  useAuthStore().accessToken = 'token'
})
afterEach(() => {
  vi.useRealTimers()
})

it('refreshes while it is shown, and keeps its figures when the service fails', async () => {
  const { sent, answers, shown } = open()
  await flushPromises()
  const figures = { days: [DAY], holiday: null, closable: true }
  await expect.poll(shown).toEqual(figures)

  for (const name of ['getDashboard', 'tradeList', REPORT]) answers[name] = new Refusal(500)
  sent.length = 0
  await vi.advanceTimersByTimeAsync(5000)
  await flushPromises()
  expect(sent.sort()).toEqual([REPORT, 'getDashboard', 'getMarketIndexTimeLogs', 'tradeList'])
  expect(shown()).toEqual(figures)
})

it('offers to close the trades that the account counts, though their list has failed', async () => {
  const { shown } = open({
    getDashboard: { data: { accountId: 1, isMarketOpen: true, totalOpenTrades: 3 } },
    tradeList: new Refusal(503),
  })
  await flushPromises()
  await expect.poll(() => shown().closable).toBe(true)
})

it('draws results that were sent as texts', async () => {
  const chartData = {
    dailyPnl: [{ ...DAY, pnl: '5.00' }],
    cumulativePnl: [{ date: DAY.date, cumulative_pnl: '-1,200' }],
  }
  const { page, shown } = open({ [REPORT]: { chartData } })
  await flushPromises()
  await expect.poll(() => shown().days).toEqual([DAY])
  const sums = page.getComponent(DashboardCumulativePnlAreaChart).props('cumulativePnl')
  expect(sums).toEqual([{ date: DAY.date, cumulative_pnl: -1200 }])
})

it('starts nothing more when it was left during its first load', async () => {
  const snapshot = deferred<unknown>()
  const { page, sent } = open({ getDashboard: snapshot.promise })
  await flushPromises()
  page.unmount()
  sent.length = 0
  snapshot.resolve({ data: { accountId: 1, isMarketOpen: true } })
  await flushPromises()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(sent).toEqual([])
})

it('names a holiday, and asks for the trades of today within the other filters', async () => {
  useTradeListStore().setFilters({ botId: 7, dateFor: null })
  const { shown } = open({
    getNextMarketHolidays: { is_today_holiday: true, data: [{ days_away: 0, name: 'Diwali' }] },
  })
  await flushPromises()
  await expect.poll(() => shown().holiday).toBe('Diwali')
  expect(useTradeListStore().filters).toMatchObject({ botId: 7, dateFor: 'today' })
})
