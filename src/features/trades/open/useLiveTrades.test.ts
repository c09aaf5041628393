import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { oldestData } from '@/shared/loads/dataAge'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { showPage } from '@/testing/showPage'
import type { Trade } from '@/types/trade'
import { useLiveTrades } from './useLiveTrades'

type Handler = (payload: { trade?: Partial<Trade> }) => void
const channel = vi.hoisted(() => ({ handlers: {} as Record<string, unknown>, join: () => {} }))
vi.mock('@/app/useChannel', () => ({
  useChannel: (_: unknown, handlers: Record<string, unknown>, { joined }: { joined: () => void }) =>
    Object.assign(channel, { handlers, join: joined }),
}))
vi.mock('@/app/realtime', () => ({ isRealtimeConnected: () => true }))

const tell = (event: string, trade?: Partial<Trade>) => (channel.handlers[event] as Handler)({ trade })

let scope = effectScope()
function start() {
  scope = effectScope()
  const live = scope.run(useLiveTrades)
  if (!live) throw new Error('No scope')
  return { live, scope, store: useTradeListStore() }
}

beforeEach(() => {
  setActivePinia(createPinia())
  useAuthStore().AccountSnapshot = { isMarketOpen: true }
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'log').mockImplementation(() => {})
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

const SNAPSHOT = { data: { accountId: 1, isMarketOpen: true } }
const isList = (body: unknown) => JSON.stringify(body).includes('tradeList')

it('applies the events that came while a list was loading', async () => {
  const answer = deferred<object>()
  fakeService(({ body }) => (isList(body) ? answer.promise : SNAPSHOT))
  const { live, store } = start()
  const loading = live.load()
  tell('.trade.closed', { id: 1 })
  tell('.trade.opened', { id: 3 })
  answer.resolve({ data: [{ id: 1 }, { id: 2 }] })
  await loading
  expect(store.items.filter(({ isOrderClosed }) => !isOrderClosed).map(({ id }) => id)).toEqual([2, 3])
})

it('applies the updates of one moment together', async () => {
  fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }, { id: 2 }] } : SNAPSHOT))
  const { live, store } = start()
  await live.load()
  const before = store.items
  tell('.trade.updated', { id: 1, currentLtp: 5 })
  tell('.trade.updated', { id: 2, currentLtp: 6 })
  tell('.trade.updated')
  expect(store.items).toBe(before)
  await expect.poll(() => store.items).not.toBe(before)
  expect(store.items.map(({ currentLtp }) => currentLtp)).toEqual([5, 6])
})

it('applies the last events when the market closes', async () => {
  useAuthStore().user.id = 11
  fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }, { id: 2 }] } : SNAPSHOT))
  const { live, store } = start()
  await live.load()
  tell('.trade.closed', { id: 1 })
  useAuthStore().AccountSnapshot = { isMarketOpen: false }
  await expect.poll(() => store.items.map(({ isOrderClosed }) => isOrderClosed === true)).toEqual([true, false])
})

it('loads the trades again after joining the channel, until that succeeds, and keeps its figures meanwhile', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  let answer: unknown = { data: [{ id: 1 }] }
  const sent = fakeService(({ body }) => (isList(body) ? answer : SNAPSHOT))
  const lists = () => sent.filter(({ body }) => isList(body)).length
  const { live, store } = start()
  await live.load()
  channel.join()
  expect(lists()).toBe(1)

  answer = new Refusal(500)
  await vi.advanceTimersByTimeAsync(5000)
  expect(lists()).toBe(2)
  expect(store.items).toEqual([{ id: 1 }])
  answer = { data: [{ id: 2 }] }
  await vi.advanceTimersByTimeAsync(5000)
  expect(lists()).toBe(3)
  expect(store.items).toEqual([{ id: 2 }])
  await vi.advanceTimersByTimeAsync(20_000)
  expect(lists()).toBe(3)
})

it('asks for the trades every few seconds while there is no live connection', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  const sent = fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }] } : SNAPSHOT))
  const { live } = start()
  await live.load()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(sent.filter(({ body }) => isList(body))).toHaveLength(5)
})

it('asks for the account’s figures once a period, whoever wants them, but at once after a step', async () => {
  vi.useFakeTimers()
  const sent = fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }] } : SNAPSHOT))
  const asked = async (milliseconds: number) => {
    sent.length = 0
    await vi.advanceTimersByTimeAsync(milliseconds)
    return [sent.filter(({ body }) => !isList(body)).length, sent.filter(({ body }) => isList(body)).length]
  }
  const { live } = start()
  await live.load()
  channel.join()
  await asked(6000)
  const moving = setInterval(() => tell('.trade.updated', { id: 1 }), 300)
  expect((await asked(60_000))[0]).toBeGreaterThan(10)
  const refreshing = setInterval(() => live.refreshes.forEach((refresh) => void refresh()), 5000)
  expect((await asked(60_000))[0]).toBeLessThan(14)
  void live.load()
  expect((await asked(0))[0]).toBe(1)

  clearInterval(refreshing)
  await asked(5000)
  showPage('hidden')
  expect(await asked(60_000)).toEqual([0, 0])
  showPage('visible')
  expect(await asked(10)).toEqual([1, 1])
  clearInterval(moving)
})

it('asks for the account’s figures after the last event, even if it has just asked, and until they come', async () => {
  vi.useFakeTimers()
  let account: unknown = SNAPSHOT
  const sent = fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }, { id: 2 }] } : account))
  const asked = async (milliseconds: number) => {
    sent.length = 0
    await vi.advanceTimersByTimeAsync(milliseconds)
    return sent.filter(({ body }) => !isList(body)).length
  }
  const { live } = start()
  channel.join()
  await live.load()
  await asked(20_000)

  tell('.trade.closed', { id: 1 })
  expect(await asked(6000)).toBe(1)
  void live.load()
  await asked(2000)
  tell('.trade.closed', { id: 2 })
  expect(await asked(10_000)).toBe(1)
  expect(await asked(60_000)).toBe(0)

  account = new Refusal(503)
  tell('.trade.opened', { id: 3 })
  expect(await asked(12_000)).toBeGreaterThan(1)
  account = SNAPSHOT
  expect(await asked(6000)).toBe(1)
  expect(await asked(60_000)).toBe(0)
})

it('tells the age of the account’s figures when only these fail to come, and tries again', async () => {
  vi.useFakeTimers()
  let account: unknown = SNAPSHOT
  fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }] } : account))
  const { live } = start()
  channel.join()
  await live.load()
  const shownAt = Date.now()
  account = new Refusal(503)
  await vi.advanceTimersByTimeAsync(10_000)
  await live.load()
  const failedAt = Date.now()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(oldestData.value).toEqual({ updatedAt: shownAt, lateAt: failedAt + 15_000 })
  account = SNAPSHOT
  await vi.advanceTimersByTimeAsync(6000)
  expect(oldestData.value).toBeNull()
})

it('goes on asking when the clock is set back', async () => {
  vi.useFakeTimers()
  const sent = fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }] } : SNAPSHOT))
  const { live } = start()
  await live.load()
  vi.setSystemTime(Date.now() - 3_600_000)
  sent.length = 0
  await vi.advanceTimersByTimeAsync(3000)
  expect(sent.map(({ body }) => isList(body)).sort()).toEqual([false, true])
})

it('asks for the account’s figures when somebody refreshes after hours: the market may have opened', async () => {
  useAuthStore().AccountSnapshot = { isMarketOpen: false }
  fakeService(({ body }) => (isList(body) ? { data: [] } : SNAPSHOT))
  const { live } = start()
  await live.load()
  expect(live.isMarketOpen.value).toBe(true)
})

it('asks for the account’s figures at a refresh after hours, but not when the screen opens then', async () => {
  const closed = { data: { accountId: 1, isMarketOpen: false } }
  const sent = fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }] } : closed))
  const refresh = async ({ live }: ReturnType<typeof start>) => {
    sent.length = 0
    await Promise.all(live.refreshes.map((each) => each()))
    return sent.length
  }
  const watched = start()
  await watched.live.load()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 30_000 })
  expect(await refresh(watched)).toBe(2)
  watched.scope.stop()
  expect(await refresh(start())).toBe(1)
})

it('applies no event once its screen is left', async () => {
  fakeService(({ body }) => (isList(body) ? { data: [{ id: 1, currentLtp: 4 }] } : SNAPSHOT))
  const { live, scope, store } = start()
  await live.load()
  vi.useFakeTimers()
  tell('.trade.updated', { id: 1, currentLtp: 5 })
  scope.stop()
  vi.runAllTimers()
  expect(store.items).toEqual([{ id: 1, currentLtp: 4 }])
})
