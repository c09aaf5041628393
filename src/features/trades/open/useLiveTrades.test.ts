import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useAuthStore } from '@/stores/authStore'
import { useTradeListStore } from '@/stores/tradeListStore'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { Trade } from '@/types/trade'
import { useLiveTrades } from './useLiveTrades'

type Handler = (payload: { trade?: Partial<Trade> }) => void
const joined = vi.hoisted(() => ({ handlers: {} as Record<string, unknown> }))
vi.mock('@/app/useChannel', () => ({
  useChannel: (_: unknown, handlers: Record<string, unknown>) => (joined.handlers = handlers),
}))

const tell = (event: string, trade?: Partial<Trade>) => (joined.handlers[event] as Handler)({ trade })
const frame = () => new Promise((drawn) => requestAnimationFrame(() => drawn(undefined)))

function start() {
  const scope = effectScope()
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

const SNAPSHOT = { data: { accountId: 1, isMarketOpen: true } }
const isList = (body: unknown) => JSON.stringify(body).includes('tradeList')

it('knows what happened while a list was on its way', async () => {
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

it('applies the updates of one frame together', async () => {
  fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }, { id: 2 }] } : SNAPSHOT))
  const { live, store } = start()
  await live.load()
  const before = store.items
  tell('.trade.updated', { id: 1, currentLtp: 5 })
  tell('.trade.updated', { id: 2, currentLtp: 6 })
  tell('.trade.updated')
  expect(store.items).toBe(before)
  await frame()
  expect(store.items.map(({ currentLtp }) => currentLtp)).toEqual([5, 6])
})

it('applies what came last when the market closes', async () => {
  useAuthStore().user.id = 11
  fakeService(({ body }) => (isList(body) ? { data: [{ id: 1 }, { id: 2 }] } : SNAPSHOT))
  const { live, store } = start()
  await live.load()
  tell('.trade.closed', { id: 1 })
  useAuthStore().AccountSnapshot = { isMarketOpen: false }
  await frame()
  expect(store.items.map(({ isOrderClosed }) => isOrderClosed === true)).toEqual([true, false])
})

it('loads again when a broken line is back, and keeps its figures when that fails', async () => {
  let answer: unknown = { data: [{ id: 1 }] }
  const sent = fakeService(({ body }) => (isList(body) ? answer : SNAPSHOT))
  const { live, store } = start()
  await live.load()
  answer = new Refusal(500)
  tell('.pusher:subscription_succeeded')
  await vi.waitFor(() => expect(live.busy.value).toBe(false))
  expect(sent.filter(({ body }) => isList(body))).toHaveLength(2)
  expect(store.items).toEqual([{ id: 1 }])
})

it('changes nothing once its screen is left', async () => {
  fakeService(({ body }) => (isList(body) ? { data: [{ id: 1, currentLtp: 4 }] } : SNAPSHOT))
  const { live, scope, store } = start()
  await live.load()
  tell('.trade.updated', { id: 1, currentLtp: 5 })
  scope.stop()
  await frame()
  await nextTick()
  expect(store.items).toEqual([{ id: 1, currentLtp: 4 }])
})
