import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { isRecord } from '@/shared/answers/rows'
import { useTradeListStore } from '@/stores/tradeListStore'
import { deferred } from '@/testing/deferred'
import { fakeService } from '@/testing/fakeService'
import type { DateScope } from '@/types/api'
import type { Bot } from '@/types/bot'
import type { Trade, TradeFilters } from '@/types/trade'
import { useTradeList } from './useTradeList'

interface World {
  query?: string
  isMarketOpen?: boolean
  /** Keeps the account's summary waiting. */
  snapshot?: Promise<void>
  /** Keeps the names of the bots waiting. */
  names?: Promise<void>
  bots?: Bot[]
  filters?: Partial<TradeFilters>
  /** What the service answers to a list request, by its arguments. */
  trades?: (args: Record<string, unknown>) => Partial<Trade>[] | Promise<Partial<Trade>[]>
  lastPage?: number
}

const LIVE_BOT: Bot = { id: 7, isLive: true }
const PAPER_BOT: Bot = { id: 8, isLive: false }
const trade = (id: number, isLive = false): Trade => ({ id, isLive, derivativeName: `NIFTY ${id} CE ` })

enableAutoUnmount(afterEach)
beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'log').mockReturnValue()
})

async function open(world: World = {}) {
  const { query = '', isMarketOpen = true, bots = [], filters = {}, trades, lastPage = 1 } = world
  const lists: Record<string, unknown>[] = []
  fakeService(async ({ body, params }) => {
    if (!isRecord(body)) return {}
    const { method, ...args } = body
    if (method === 'getDashboard') await world.snapshot
    if (method === 'getDashboard') return { data: { accountId: 1, isMarketOpen } }
    if (method === 'botList') await world.names
    if (method === 'botList') return { data: bots }
    const page = isRecord(params) ? (params.page ?? 1) : 1
    delete args.perPage
    lists.push({ ...args, ...(page !== 1 && { page }) })
    const data = (await trades?.(args)) ?? [trade(1)]
    return { data, meta: { current_page: page, last_page: lastPage, total: data.length, from: 1, to: data.length } }
  })
  useTradeListStore().setFilters(filters)
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:any(.*)', component: { template: '' } }],
  })
  await router.push(`/trades${query}`)
  let list!: ReturnType<typeof useTradeList>['list']
  let switches!: Omit<ReturnType<typeof useTradeList>, 'list'>
  const screen = mount(
    {
      setup() {
        ;({ list, ...switches } = useTradeList(ref([])))
        return () => null
      },
    },
    { global: { plugins: [router] } },
  )
  await flushPromises()
  return { list, switches, lists, router, screen }
}

it.each<[string, World, object[], { scope: string; mode: string; showsMode: boolean }]>([
  ['today while the market is open', {}, [{ for: 'today' }], { scope: 'today', mode: 'paper', showsMode: false }],
  ['all days after hours', { isMarketOpen: false }, [{}], { scope: 'overall', mode: 'paper', showsMode: false }],
  [
    'all days when today has no trades',
    { trades: () => [] },
    [{ for: 'today' }, {}],
    { scope: 'overall', mode: 'paper', showsMode: false },
  ],
  [
    'live trades for somebody who has a live bot',
    { bots: [LIVE_BOT, PAPER_BOT] },
    [{ for: 'today', isLive: true }],
    { scope: 'today', mode: 'live', showsMode: true },
  ],
  [
    'live trades when no bot is live but a trade is',
    { trades: () => [trade(1, true), trade(2)] },
    [{ for: 'today' }, { for: 'today', isLive: true }],
    { scope: 'today', mode: 'live', showsMode: true },
  ],
  [
    'the filters that another screen has set',
    { filters: { tradeStatus: 'open', dateFor: 'yesterday' } },
    [{ tradeStatus: 'open', for: 'yesterday' }],
    { scope: 'overall', mode: 'paper', showsMode: false },
  ],
  [
    'the bot in the address, in that bot’s mode and without former filters',
    { query: '?botId=8', bots: [LIVE_BOT, PAPER_BOT], filters: { tradeStatus: 'open' } },
    [{ botId: 8, isLive: false }],
    { scope: 'overall', mode: 'paper', showsMode: true },
  ],
  [
    'the trade in the address, whatever its mode',
    { query: '?tradeId=12', trades: () => [trade(12, true)] },
    [{ tradeId: 12 }],
    { scope: 'overall', mode: 'live', showsMode: true },
  ],
  [
    'the filters in the address, without those that can’t be read',
    { query: '?isLive=no&dateFor=yesterday&holdingTimeFilter=lt_5&derivativeId=x', bots: [LIVE_BOT] },
    [{ isLive: false, for: 'yesterday', holdingTimeFilter: 'lt_5' }],
    { scope: 'overall', mode: 'paper', showsMode: true },
  ],
])('opens with %s', async (_, world, asked, state) => {
  const { switches, lists } = await open(world)
  expect(lists).toEqual(asked)
  const { scope, mode, showsMode } = switches
  expect({ scope: scope.value, mode: mode.value, showsMode: showsMode.value }).toEqual(state)
})

it('takes "today" from the scope switch alone, and "yesterday" as a filter under either scope', async () => {
  const { list, switches, lists } = await open({ isMarketOpen: false })
  const choose = async (dateFor: DateScope | null) => {
    list.filter({ dateFor })
    await flushPromises()
    return lists.at(-1)
  }
  expect(await choose('today')).toEqual({})
  expect(await choose('yesterday')).toEqual({ for: 'yesterday' })
  switches.scope.value = 'today'
  await flushPromises()
  expect(lists.at(-1)).toEqual({ for: 'today' })
  list.clear()
  await flushPromises()
  expect(lists.at(-1)).toEqual({ for: 'today' })
})

it('shows the last page when the wanted one has vanished', async () => {
  const { list, lists } = await open({ isMarketOpen: false, lastPage: 3 })
  void list.show({ page: 9 })
  await flushPromises()
  expect(lists.at(-1)).toEqual({ page: 3 })
  expect(list.page).toBe(3)
})

it('shows the trades of the filters chosen last, in whatever order the answers come', async () => {
  const slow = deferred<Partial<Trade>[]>()
  const { list } = await open({
    isMarketOpen: false,
    trades: ({ tradeType }) => (tradeType === 'sell' ? slow.promise : [trade(2), { id: 3, derivativeName: ' ' }]),
  })
  list.filter({ tradeType: 'sell' })
  expect(list.loading).toBe(true)
  list.filter({ tradeType: 'buy' })
  await flushPromises()
  slow.resolve([trade(99)])
  await flushPromises()
  // A trade without a contract's name is not shown, though the service counts it.
  expect(list.rows.map(({ id }) => id)).toEqual([2])
  expect(list.total).toBe(2)
})

it('follows a link to another contract, but loads nothing when the person leaves the list', async () => {
  const { lists, router } = await open({ query: '?derivativeId=5' })
  await router.push('/trades?derivativeId=6')
  await flushPromises()
  await router.push('/bots')
  await flushPromises()
  expect(lists).toEqual([{ derivativeId: 5 }, { derivativeId: 6 }])
  expect(useTradeListStore().filters.derivativeId).toBe(6)
})

it('shows all trades, in the mode chosen last, when a link leads from one bot’s trades to the plain list', async () => {
  const { lists, switches, router } = await open({
    query: '?botId=8',
    bots: [LIVE_BOT, PAPER_BOT],
    filters: { isLive: true },
  })
  await router.push('/trades')
  await flushPromises()
  expect(lists).toEqual([
    { botId: 8, isLive: false },
    { for: 'today', isLive: true },
  ])
  expect(switches.scope.value).toBe('today')
  expect(switches.mode.value).toBe('live')

  await router.push('/trades?botId=8')
  switches.mode.value = 'paper'
  await router.push('/trades')
  await flushPromises()
  expect(lists.at(-1)).toEqual({ for: 'today', isLive: false })
})

it('goes by the date that was chosen last: a range, a day or a scope', async () => {
  const { list, switches, lists } = await open()
  const asked = async (choose: () => unknown) => {
    lists.length = 0
    choose()
    await vi.advanceTimersByTimeAsync(400)
    return [...lists]
  }
  vi.useFakeTimers()
  await asked(() => list.filter({ dateFor: 'yesterday' }))
  expect(await asked(() => list.filter({ dateFrom: '2026-03-02' }))).toEqual([{ from: '2026-03-02' }])
  expect(switches.scope.value).toBe('overall')
  expect(await asked(() => list.filter({ dateFor: 'yesterday' }))).toEqual([{ for: 'yesterday' }])
  expect(await asked(() => (switches.scope.value = 'overall'))).toEqual([{}])
  expect(await asked(() => (switches.scope.value = 'today'))).toEqual([{ for: 'today' }])
  await asked(() => list.filter({ dateFor: 'yesterday' }))
  expect(await asked(() => (switches.scope.value = 'today'))).toEqual([{ for: 'today' }])
  expect(await asked(() => (switches.scope.value = 'today'))).toEqual([{ for: 'today' }])
  vi.useRealTimers()
})

it('loads once for an id that is being typed, and without delay when the field is emptied', async () => {
  const { list, lists } = await open({ isMarketOpen: false })
  vi.useFakeTimers()
  for (const tradeId of [1, 12, 123, 1234]) list.filter({ tradeId })
  await vi.runAllTimersAsync()
  list.filter({ tradeId: null })
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  expect(lists).toEqual([{}, { tradeId: 1234 }, {}])
})

it('says so when the list fails to load', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { list } = await open({ isMarketOpen: false, trades: () => Promise.reject(new Error('Network Error')) })
  expect(list.loading).toBe(false)
  expect(list.failed).toBe('The trades could not be loaded')
})

it('empties the list when trades of another mode or scope fail to load', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  let fails = false
  const trades = () => (fails ? Promise.reject(new Error('Network Error')) : [trade(1)])
  const { list, switches, lists } = await open({ bots: [LIVE_BOT], filters: { isLive: false }, trades })
  fails = true
  switches.mode.value = 'paper'
  await flushPromises()
  expect(lists.length).toBe(2)
  expect(list.rows.length).toBe(1)
  switches.mode.value = 'live'
  await flushPromises()
  expect(lists.at(-1)).toEqual({ for: 'today', isLive: true })
  expect(list.rows).toEqual([])
  fails = false
  await list.load()
  fails = true
  switches.scope.value = 'overall'
  await flushPromises()
  expect(lists.at(-1)).toEqual({ isLive: true })
  expect(list.rows).toEqual([])
})

it.each<[string, (opened: Awaited<ReturnType<typeof open>>) => unknown, object, { scope: string; mode: string }]>([
  ['nothing', () => undefined, { for: 'today', isLive: true }, { scope: 'today', mode: 'live' }],
  [
    'a filter',
    ({ list }) => list.filter({ tradeStatus: 'open' }),
    { tradeStatus: 'open', isLive: true },
    { scope: 'overall', mode: 'live' },
  ],
  [
    'all days',
    ({ switches }) => (switches.scope.value = 'overall'),
    { isLive: true },
    { scope: 'overall', mode: 'live' },
  ],
  ['a mode', ({ list }) => list.filter({ isLive: false }), { isLive: false }, { scope: 'overall', mode: 'paper' }],
])(
  'opens before a slow account has loaded, and adapts to it later when somebody has chosen %s',
  async (_, choose, asked, shown) => {
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    const account = deferred<void>()
    const opened = await open({ bots: [LIVE_BOT, PAPER_BOT], snapshot: account.promise, names: account.promise })
    const { lists, switches } = opened
    expect(lists).toEqual([])
    await vi.advanceTimersByTimeAsync(3000)
    expect(lists).toEqual([{}])
    choose(opened)
    await flushPromises()
    account.resolve()
    await flushPromises()
    vi.useRealTimers()
    expect(lists.at(-1)).toEqual(asked)
    expect({ scope: switches.scope.value, mode: switches.mode.value }).toEqual(shown)
  },
)

it('asks again when another screen has replaced the trades in the store', async () => {
  const slow = deferred<Partial<Trade>[]>()
  const { list } = await open({
    isMarketOpen: false,
    trades: ({ tradeType }) => (tradeType === 'sell' ? slow.promise : [trade(2)]),
  })
  list.filter({ tradeType: 'sell' })
  await useTradeListStore().fetchOpenTrades()
  slow.resolve([trade(5)])
  await flushPromises()
  expect(list.rows.map(({ id }) => id)).toEqual([5])
})

it.each([
  ['on a first visit', null],
  ['after a reload', {}],
])('keeps what somebody chooses %s while the list still waits to open', async (_, historyState) => {
  const bots = [LIVE_BOT, PAPER_BOT]
  history.replaceState(historyState, '')
  const before = await open({ bots })
  before.screen.unmount()
  setActivePinia(createPinia())
  const snapshot = deferred<void>()
  const { lists, switches } = await open({ snapshot: snapshot.promise, bots })
  switches.scope.value = 'overall'
  switches.mode.value = 'paper'
  await flushPromises()
  snapshot.resolve()
  await flushPromises()
  expect(lists.at(-1)).toEqual({ isLive: false })
  expect([switches.scope.value, switches.mode.value]).toEqual(['overall', 'paper'])
  history.replaceState(null, '')
})

it('loads nothing for a screen that was left while it opened', async () => {
  const snapshot = deferred<void>()
  const { lists, screen } = await open({ snapshot: snapshot.promise })
  screen.unmount()
  snapshot.resolve()
  await flushPromises()
  expect(lists).toEqual([])
})

it.each<[what: string, query: string, choose: (opened: Awaited<ReturnType<typeof open>>) => unknown, left: object]>([
  ['neither the bot in the address nor its mode', '?botId=8', () => undefined, { botId: null, isLive: true }],
  [
    'not the contract that a link led to',
    '?derivativeId=5',
    ({ router }) => router.push('/trades?derivativeId=6'),
    { derivativeId: null },
  ],
  [
    'the filters that somebody chose',
    '?botId=8',
    ({ list, switches }) => {
      list.filter({ botId: 7, tradeStatus: 'open' })
      switches.mode.value = 'paper'
    },
    { botId: 7, tradeStatus: 'open', isLive: false },
  ],
])('leaves in the store, for other screens, %s', async (_, query, choose, left) => {
  const opened = await open({ query, bots: [LIVE_BOT, PAPER_BOT], filters: { isLive: true } })
  await choose(opened)
  await flushPromises()
  await opened.router.push('/dashboard')
  opened.screen.unmount()
  expect(useTradeListStore().filters).toMatchObject(left)
})
