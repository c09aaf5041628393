import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { endSession } from '@/shared/loads/sessionGuard'
import { fakeMethods } from '@/testing/fakeService'
import { useTradeListStore } from './tradeListStore'
import { forgetUserData } from './userData'

type Store = ReturnType<typeof useTradeListStore>

let service: ReturnType<typeof fakeMethods>
const meta = (current_page: number, last_page: number) => ({
  current_page,
  last_page,
  per_page: 10,
  total: 20,
  from: 1,
  to: 10,
})
const rows = (...list: number[]) => ({ data: list.map((id) => ({ id })) })
const ids = () => useTradeListStore().items.map((trade) => trade.id)

beforeEach(() => {
  setActivePinia(createPinia())
  service = fakeMethods({ tradeList: rows(), tradeFeeds: rows() })
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'log').mockReturnValue()
})

test.each<[string, (store: Store) => Promise<unknown>, object, object]>([
  ['ten trades at most', (store) => store.fetchTrades(1, 50), {}, { method: 'tradeList', perPage: 10 }],
  [
    'a later, smaller page',
    (store) => store.fetchTrades(2, 5),
    { page: 2, perPage: 5 },
    { method: 'tradeList', perPage: 5 },
  ],
  [
    'the filters that are set: false is one, 0 and empty texts are not',
    (store) => {
      store.setFilters({ isLive: false, botId: 0, tradeType: '', dateFor: 'today', dateTo: '2026-01-05', tradeId: '7' })
      return store.fetchTrades()
    },
    {},
    { method: 'tradeList', perPage: 10, isLive: false, for: 'today', to: '2026-01-05', tradeId: '7' },
  ],
  [
    'open trades, whatever the filters',
    (store) => {
      store.setFilters({ isLive: false, tradeStatus: 'closed' })
      return store.fetchOpenTrades()
    },
    { perPage: 1000 },
    { method: 'tradeList', perPage: 1000, tradeStatus: 'open' },
  ],
  [
    'ten trades of the feed at least',
    (store) => store.fetchTradeFeeds(1, 5),
    { perPage: 10 },
    { method: 'tradeFeeds', perPage: 10 },
  ],
  ['25 trades of the feed', (store) => store.fetchTradeFeeds(), {}, { method: 'tradeFeeds', perPage: 25 }],
])('asks for %s', async (_, ask, query, body) => {
  await ask(useTradeListStore())
  expect(service.request(0)).toMatchObject({ path: '/v1/trade' })
  expect(service.request(0).params).toEqual(query)
  expect(service.request(0).body).toEqual(body)
})

test('a page beyond the last one is not asked for', async () => {
  const store = useTradeListStore()
  const stats = { openCount: 1, closedCount: 2, totalPnl: -40, winRate: 50, totalTrades: 3 }
  service.answers.tradeList = { ...rows(1, 2), meta: { ...meta(2, 2), stats } }
  await store.fetchTrades(2)
  await store.fetchTrades(3)
  expect(service.requests.length).toBe(1)
  expect(ids()).toEqual([1, 2])
  expect(store.stats).toEqual(stats)
  expect(store.itemsLoading).toBe(false)
  store.resetStore()
  await store.fetchTrades(2)
  expect(service.requests).toHaveLength(1)
  expect(store.selectedTrade?.id).toBe(0)
  expect(ids()).toEqual([])
  expect(store.pageMeta.last_page).toBe(1)
})

test('the feed grows by pages', async () => {
  const store = useTradeListStore()
  service.answers.tradeFeeds = { ...rows(1, 2), meta: meta(1, 2) }
  expect(await store.fetchTradeFeeds()).toMatchObject({ hasMore: true, trades: [{ id: 1 }, { id: 2 }] })
  service.answers.tradeFeeds = { ...rows(3), meta: meta(2, 2) }
  expect(await store.fetchTradeFeeds(2, 100)).toEqual({ hasMore: false, trades: [{ id: 3 }], pageMeta: meta(2, 2) })
  expect(service.request(1)).toMatchObject({ path: '/v1/trade', params: { page: 2, perPage: 30 } })
  expect(ids()).toEqual([1, 2, 3])
})

test.each<[string, (store: Store) => Promise<unknown>, number[]]>([
  ['first page', (store) => store.fetchTrades(), []],
  ['later page', (store) => store.fetchTrades(2), [5]],
  ['silent refresh', (store) => store.fetchTrades(1, 10, true), [5]],
  ['feed', (store) => store.fetchTradeFeeds().catch(() => 'passed on'), []],
  ['silent feed', (store) => store.fetchTradeFeeds(1, 25, true).catch(() => 'passed on'), [5]],
])('after a failed %s the rows are emptied or kept', async (_, ask, left) => {
  const store = useTradeListStore()
  store.items = rows(5).data
  service.answers.tradeList = { success: false }
  service.answers.tradeFeeds = { success: false }
  await ask(store)
  expect(ids()).toEqual(left)
  expect(store.itemsLoading).toBe(false)
  expect(console.error).toHaveBeenCalledOnce()
})

test('shows what was asked for last: the list, the open trades or the feed', async () => {
  const store = useTradeListStore()
  delete service.answers.tradeList
  delete service.answers.tradeFeeds
  const loads = [store.fetchTrades(), store.fetchTradeFeeds(), store.fetchOpenTrades(1, 1000, true)]
  await flushPromises()
  service.request(2).answer({ ...rows(3), meta: meta(1, 1) })
  service.request(0).answer({ ...rows(1), meta: meta(1, 9) })
  service.request(1).answer({ ...rows(2), meta: meta(1, 9) })
  await Promise.all(loads)
  expect(ids()).toEqual([3])
  expect(store.pageMeta.last_page).toBe(1)
  expect(store.itemsLoading).toBe(false)
})

test('answers to a former session change nothing in the next one', async () => {
  const store = useTradeListStore()
  delete service.answers.tradeList
  const former = [store.fetchTrades(), store.fetchTradeById(4), store.closeSingleTrade(4)]
  await flushPromises()
  endSession()
  forgetUserData('signed-out')
  const bodies = [rows(1), { data: { id: 4 } }, { success: true }]
  bodies.forEach((body, index) => service.request(index).answer(body))
  await Promise.all(former)
  expect(ids()).toEqual([])
  expect(store.selectedTrade?.id).toBe(0)
  expect(service.requests.length).toBe(3)
})

test('an opened trade is renewed in the list or added to it, and the one opened last stays selected', async () => {
  const store = useTradeListStore()
  store.items = [{ id: 1, isOrderClosed: false }]
  const loads = [store.fetchTradeById(1), store.fetchTradeById(2)]
  await flushPromises()
  expect(service.request(0).body).toEqual({ method: 'tradeView', data: { id: 1 } })
  service.request(1).answer({ data: { id: 2 } })
  service.request(0).answer({ data: { id: 1, isOrderClosed: true } })
  expect(await Promise.all(loads)).toEqual([{ id: 1, isOrderClosed: true }, { id: 2 }])
  expect(store.items).toEqual([{ id: 1, isOrderClosed: true }, { id: 2 }])
  expect(store.selectedTrade).toEqual({ id: 2 })

  service.answers.tradeView = {}
  expect(await store.fetchTradeById(3)).toBeNull()
})

test.each([
  [{ success: true }, ['closeSingleTrade', 'tradeView'], true],
  [{ success: false, message: 'Market closed' }, ['closeSingleTrade'], undefined],
])('closing a trade answers %j', async (answer, methods, isClosed) => {
  const store = useTradeListStore()
  store.items = rows(4).data
  service.answers.closeSingleTrade = answer
  service.answers.tradeView = { data: { id: 4, isOrderClosed: true } }
  expect(await store.closeSingleTrade(4)).toEqual(answer)
  expect(service.request(0).body).toEqual({ method: 'closeSingleTrade', data: { tradeId: 4 } })
  expect(service.requests.map(({ body }) => body.method)).toEqual(methods)
  expect(store.items[0]?.isOrderClosed).toBe(isClosed)
})

test('closing several trades names them or a filter, and fails without either', async () => {
  const store = useTradeListStore()
  service.answers.bulkCloseTrades = { success: true, result: { closed_count: 2, total_pnl: 10 } }
  await expect(store.bulkCloseTrades([])).rejects.toThrow('Either tradeIds or filterType must be provided')
  expect(service.requests).toHaveLength(0)
  expect(await store.bulkCloseTrades([1, 2], 'loss')).toEqual(service.answers.bulkCloseTrades)
  await store.bulkCloseTrades([], 'loss')
  expect(service.requests.map(({ body }) => body.data)).toEqual([{ tradeIds: [1, 2] }, { filterType: 'loss' }])
})

test('a refused preview is a failure, not an empty one', async () => {
  const store = useTradeListStore()
  service.answers.getOpenTradesPreview = rows(1)
  expect(await store.getOpenTradesPreview()).toEqual([{ id: 1 }])
  service.answers.getOpenTradesPreview = { success: false, message: 'Not now' }
  await expect(store.getOpenTradesPreview()).rejects.toThrow('Not now')
})
