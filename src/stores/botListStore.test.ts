import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { endSession } from '@/shared/loads/sessionGuard'
import { Refusal, fakeMethods } from '@/testing/fakeService'
import { useBotListStore } from './botListStore'
import { forgetUserData } from './userData'

let service: ReturnType<typeof fakeMethods>
const page = (...ids: number[]) => ({ data: ids.map((id) => ({ id, status: true })) })
const ids = () => useBotListStore().items.map((bot) => bot.id)
const methods = () => service.requests.map(({ body }) => body.method)

beforeEach(() => {
  setActivePinia(createPinia())
  service = fakeMethods()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'log').mockReturnValue()
})

test.each([
  ['none set', {}, { for: 'today' }],
  [
    'empty texts are left out, "false" is not',
    { statusFilter: 'false', isLiveFilter: '', botTypeId: '', idFilter: '12', dateFor: null, dateFrom: '2026-01-05' },
    { statusFilter: 'false', idFilter: '12', from: '2026-01-05' },
  ],
])('the list is asked for with its filters: %s', async (_, filters, sent) => {
  const store = useBotListStore()
  const stats = { activeCount: 1, inactiveCount: 0, liveCount: 0, totalPnl: 12.5, totalBots: 1 }
  service.answers.botList = { ...page(5), meta: { stats } }
  store.setFilters(filters)
  await store.fetchBots()
  expect(service.request(0)).toMatchObject({ path: '/v1/bot' })
  expect(service.request(0).body).toEqual({ method: 'botList', ...sent })
  expect(ids()).toEqual([5])
  expect(store.stats).toEqual(stats)
  expect(store.itemsLoading).toBe(false)

  store.clearFilters()
  expect(store.filters).toMatchObject({ statusFilter: null, dateFor: 'today' })
})

test('what should be a list and is none holds no bots', async () => {
  service.answers.botList = { data: { 1: { id: 5 } } }
  const store = useBotListStore()
  expect(await store.fetchBots()).toBe(true)
  await store.fetchNames()
  expect(store.items).toEqual([])
  expect(store.names).toEqual([])
})

test.each([
  [true, [5]],
  [false, []],
])('a failed refresh (silent: %s) leaves the rows %j', async (silent, left) => {
  for (const failure of ['HTTP', 'body']) {
    service.answers.botList = page(5)
    await useBotListStore().fetchBots()
    delete service.answers.botList
    const refresh = useBotListStore().fetchBots(silent)
    await flushPromises()
    const request = service.request(service.requests.length - 1)
    if (failure === 'HTTP') request.answer(new Refusal(500))
    else request.answer({ success: false })
    await refresh
    expect(ids()).toEqual(left)
  }
})

test('of overlapping loads the newest wins, and the list counts as loading until it is there', async () => {
  const store = useBotListStore()
  const loads = [store.fetchBots(), store.fetchBots(true)]
  await flushPromises()
  service.request(0).answer(page(1))
  await loads[0]
  expect(ids()).toEqual([])
  expect(store.itemsLoading).toBe(true)
  service.request(1).answer(page(2))
  await loads[1]
  expect(ids()).toEqual([2])
  expect(store.itemsLoading).toBe(false)
})

test('what a former session asked for or saved changes nothing in the next one', async () => {
  const store = useBotListStore()
  store.selectBot({ id: 8 })
  const former = [store.fetchBots(), store.fetchBotTrades(), store.fetchBot(8), store.updateBots({ id: 8 })]
  await flushPromises()
  endSession()
  forgetUserData('other-user')
  const present = store.fetchBots()
  await flushPromises()
  const bodies = [page(1), page(2), { data: { id: 8 } }, { success: true }]
  bodies.forEach((body, index) => service.request(index).answer(body))
  await Promise.all(former)
  expect(ids()).toEqual([])
  expect(store.trades).toEqual([])
  expect(store.selectedBot.name).toBe('Nifty x1')
  expect(store.itemsLoading).toBe(true)
  expect(service.requests).toHaveLength(5)
  service.request(4).answer(page(9))
  await present
  expect(ids()).toEqual([9])
  expect(store.itemsLoading).toBe(false)
})

test("a bot's trades are asked for by page, and only up to the last one", async () => {
  const store = useBotListStore()
  store.selectBot({ id: 8 })
  const meta = { current_page: 1, from: 1, last_page: 2, per_page: 100, to: 100, total: 150 }
  service.answers.botTrades = { ...page(1), meta }
  await store.fetchBotTrades(1, 250, false, { tradeType: 'buy', pnlFilter: '', dateFor: 'yesterday' })
  expect(service.request(0).body).toEqual({
    method: 'botTrades',
    data: { botId: 8 },
    page: 1,
    perPage: 100,
    tradeType: 'buy',
    for: 'yesterday',
  })
  await store.fetchBotTrades(3)
  expect(service.requests.length).toBe(1)
  expect(store.trades.length).toBe(1)
  expect(store.tradesPageMeta).toEqual(meta)
  expect(store.itemsLoading).toBe(false)

  delete service.answers.botTrades
  const late = store.fetchBotTrades()
  await flushPromises()
  store.selectBot({ id: 9 })
  service.request(1).answer(page(1, 2, 3))
  await late
  expect(store.trades).toHaveLength(1)
})

test('an opened bot is selected and renewed in the list, never added to it', async () => {
  const store = useBotListStore()
  store.items = [{ id: 1, name: 'old' }]
  service.answers.botShow = { data: { id: 1, name: 'new' } }
  expect(await store.fetchBot(1, false, 'overall')).toEqual({ id: 1, name: 'new' })
  expect(service.request(0).body).toEqual({ method: 'botShow', data: { botId: 1, for: 'overall' } })
  service.answers.botShow = { id: 2 }
  await store.fetchBot(2)
  expect(store.items).toEqual([{ id: 1, name: 'new' }])
  expect(store.selectedBot).toEqual({ id: 2 })

  service.answers.botShow = { data: null }
  await expect(store.fetchBot(3)).rejects.toThrow('Bot data not found in response')
  expect(store.selectedBot.id).toBe(2)
  expect(store.itemsLoading).toBe(false)
})

test('an answer that was asked for before a change does not bring the former settings back', async () => {
  const store = useBotListStore()
  service.answers.saveBot = { success: true }
  store.items = [{ id: 1, isLive: false }]
  const refresh = store.fetchBot(1, true)
  await flushPromises()
  await store.updateBots({ id: 1, isLive: false })
  service.request(0).answer({ data: { id: 1, isLive: true } })
  await refresh
  expect(store.items[0]?.isLive).toBe(false)
  expect(store.selectedBot.id).toBe(0)
})

test.each([
  ['duplicateBot', () => useBotListStore().duplicateBot(4, 'Copy'), 'duplicateBot', { botId: 4, name: 'Copy' }],
  ['deleteBot', () => useBotListStore().deleteBot(4, 'Old'), 'deleteBot', { id: 4, confirm: 'Old' }],
])('%s answers once the list is up to date, and fails when the service refuses', async (_, edit, method, data) => {
  service.answers[method] = { data: { id: 7 } }
  service.answers.botList = page(4, 7)
  expect(await edit()).toEqual({ data: { id: 7 } })
  expect(service.request(0).body).toEqual({ method, data })
  expect(ids()).toEqual([4, 7])
  expect(useBotListStore().editLoading).toBe(false)

  const refusal = { success: false, code: 'BOT_LIMIT_REACHED', message: 'Too many' }
  service.answers[method] = refusal
  await expect(edit()).rejects.toMatchObject({ body: refusal })
  expect(methods()).toEqual([method, 'botList', method])
  expect(useBotListStore().editLoading).toBe(false)
})

test('a save answers at once, and what was named before is named anew', async () => {
  const store = useBotListStore()
  store.names = [{ id: 7, name: 'Old' }]
  service.answers.saveBot = { data: { id: 7 } }
  expect(await store.updateBots({ id: 7, name: 'New' })).toEqual({ data: { id: 7 } })
  expect(methods()).toEqual(['saveBot', 'botList'])
  expect(store.editLoading).toBe(false)
})

test.each([
  ['status', () => useBotListStore().toggleBotStatus(1, true)],
  ['isLive', () => useBotListStore().toggleBotLive(1, true)],
] as const)('switching %s shows on the selected bot once it is saved', async (flag, toggle) => {
  const store = useBotListStore()
  await expect(toggle()).rejects.toThrow('Bot not found')
  expect(service.requests).toHaveLength(0)

  store.items = [{ id: 1, status: true, isLive: true }]
  store.selectBot(store.items[0] ?? { id: 0 })
  const seen = vi.fn()
  watch(() => store.selectedBot[flag], seen, { flush: 'sync' })

  service.answers.saveBot = { success: false, message: 'Market closed' }
  await expect(toggle()).rejects.toThrow('Market closed')
  expect(store.selectedBot[flag]).toBe(true)

  service.answers.saveBot = { success: true }
  service.answers.botList = page(1)
  await toggle()
  expect(service.request(1).body).toEqual({ method: 'saveBot', data: { id: 1, [flag]: false } })
  expect(seen).toHaveBeenCalledExactlyOnceWith(false, true, expect.anything())
})

test('a quick action and the suggested scripts answer with what the service says', async () => {
  const store = useBotListStore()
  service.answers.botQuickAction = { message: 'Done', result: { now_in_safe_mode: true } }
  service.answers.botSuggestedScripts = { data: ['A'] }
  expect(await store.performBotQuickAction(4, 'toggle_safe_mode')).toEqual(service.answers.botQuickAction)
  expect(await store.fetchBotSuggestedScripts(4)).toEqual({ data: ['A'] })
  expect(service.requests.map(({ body }) => body.data)).toEqual([
    { botId: 4, action: 'toggle_safe_mode' },
    { botId: 4 },
  ])
})
