import { Notify } from 'quasar'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { forgetUserData } from '@/stores/userData'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { useBotReportSnapshots } from './botReportSnapshots'

const notices = () => vi.mocked(Notify.create).mock.calls.map(([notice]) => (notice as { message: string }).message)

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  Notify.create = vi.fn()
})

it('sends to each view only the filters that it knows and that are set', async () => {
  const sent = fakeService(() => ({}))
  const store = useBotReportSnapshots()
  store.setFilter({ botId: 7, type: 'daily', from: '2026-01-05', to: '' })
  expect(store.hasActiveFilters).toBe(true)
  await Promise.all([store.fetchSnapshots(), store.fetchBotPnLVsDate(), store.fetchBotSummaries()])
  expect(sent.map(({ body }) => body)).toEqual([
    { method: 'botReportSnapshots', botId: 7, type: 'daily', from: '2026-01-05' },
    { method: 'botPnLVsDate', botId: 7, from: '2026-01-05' },
    { method: 'botReportSnapshotsSummary', from: '2026-01-05' },
  ])
  store.clearFilters()
  expect(store.hasActiveFilters).toBe(false)
})

it('empties only the view whose load failed, and says so unless it was silent', async () => {
  fakeService(({ body }) => {
    const { method } = body as { method: string }
    if (method === 'botPnLVsDate') return new Refusal(500)
    return { data: [{}], bots: [{}] }
  })
  const store = useBotReportSnapshots()
  store.botPnLData = { dates: [], bots: [] }
  await Promise.all([store.fetchSnapshots(), store.fetchBotPnLVsDate(), store.fetchBotSummaries()])
  await store.fetchBotPnLVsDate(true)
  expect(store.dateGroups.length).toBe(1)
  expect(store.botPnLData).toBe(null)
  expect(store.botSummaries.length).toBe(1)
  expect(notices()).toEqual(['Failed to fetch bot PnL data'])

  fakeService(() => new Refusal(404))
  expect(await store.fetchSnapshotDetails(5)).toBeNull()
  expect(notices()[1]).toBe('Failed to fetch snapshot details')
})

it('shows only the answer to the newest filters, and forgets it after a sign-out', async () => {
  const answers = [deferred<unknown>(), deferred<unknown>()]
  let asked = 0
  fakeService(() => answers[asked++]?.promise)
  const store = useBotReportSnapshots()
  const loads = [store.fetchSnapshots(), store.fetchSnapshots()]
  answers[1]?.resolve({ data: [{ dateKey: 'new' }] })
  await loads[1]
  answers[0]?.resolve({ data: [{ dateKey: 'old' }] })
  await loads[0]
  expect(store.dateGroups).toEqual([{ dateKey: 'new' }])
  expect(store.loading).toBe(false)
  forgetUserData('signed-out')
  expect(store.dateGroups).toEqual([])
})
