import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { notify } from '@/shared/notify'
import { endSession } from '@/shared/sessionGuard'
import { fakeMethods, Refusal } from '@/testing/fakeService'
import type { SuggestedScript } from '@/types/liveTrading'
import { useLiveTradingStore } from './liveTradingStore'
import { useDesk, type Desk } from './useDesk'
import { useOrders, type Orders } from './useOrders'

vi.mock('@/shared/notify', () => ({ notify: vi.fn() }))

const script: SuggestedScript = {
  id: 1,
  name: 'NIFTY 24600 CE',
  script: 'X1',
  strikePrice: 24_600,
  cost: 500,
  pnl: 0,
  pnlInPercentage: 0,
  type: 'CE',
  lotSize: 75,
}

let desk: Desk
let orders: Orders
let service: ReturnType<typeof fakeMethods>
let screen: ReturnType<typeof mount>

const configuration = (bot_id: number) => ({
  data: { bot_id, total_budget: 1000 * bot_id, script_budget: 900, enabled_markets: ['sensex'] },
})
const requestsOf = (method: string) => service.requests.filter(({ body }) => body.method === method)

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(notify).mockClear()
  setActivePinia(createPinia())
  service = fakeMethods({
    getConfiguration: configuration(1),
    getOpenTrades: { data: [] },
    getSuggestedScripts: { data: {} },
    saveConfiguration: { data: { bot_id: 1 } },
  })
  useLiveTradingStore().manualTradeBots = [
    { id: 1, name: 'One' },
    { id: 2, name: 'Two' },
  ]
  screen = mount(
    defineComponent(() => {
      desk = useDesk(() => Promise.resolve())
      orders = useOrders(desk)
      return () => h('div')
    }),
  )
})
afterEach(() => {
  screen.unmount()
  vi.useRealTimers()
})

it('saves edits together once they rest', async () => {
  await desk.selectBot(1)
  desk.setBudget('total_budget', 5)
  vi.advanceTimersByTime(500)
  desk.setBudget('script_budget', 4)
  vi.advanceTimersByTime(999)
  expect(requestsOf('saveConfiguration')).toHaveLength(0)
  vi.advanceTimersByTime(1)
  await flushPromises()
  expect(requestsOf('saveConfiguration').map(({ body }) => body.data)).toEqual([
    { bot_id: 1, total_budget: 5, script_budget: 4, enabled_markets: ['sensex'] },
  ])
})

it('sends an edit for the bot that it was typed for, and nothing of it for the next', async () => {
  await desk.selectBot(1)
  desk.setBudget('total_budget', 5)
  service.answers.getConfiguration = new Promise(() => {})
  void desk.selectBot(2)
  await flushPromises()
  expect(requestsOf('saveConfiguration').map(({ body }) => body.data)).toMatchObject([{ bot_id: 1, total_budget: 5 }])

  // Two's own values have not come.
  desk.setMarketEnabled('sensex', false)
  vi.advanceTimersByTime(5000)
  expect(requestsOf('saveConfiguration')).toHaveLength(1)
})

it('saves what was typed just before the screen was left, but not after the session', async () => {
  await desk.selectBot(1)
  desk.setBudget('total_budget', 5)
  endSession()
  screen.unmount()
  vi.advanceTimersByTime(5000)
  expect(requestsOf('saveConfiguration')).toHaveLength(0)
})

it('takes an order only once the bot’s limits and trades are known', async () => {
  service.answers.getOpenTrades = Promise.resolve({ success: false })
  await desk.selectBot(1)
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  expect([orders.canOpen.value, requestsOf('openTrade').length]).toEqual([false, 0])

  service.answers.getOpenTrades = { data: [{ id: 3, totalInvest: '600' }] }
  await desk.loadOpenTrades()
  expect([orders.canOpen.value, orders.breach.value?.warning]).toEqual([false, 'Insufficient remaining budget'])
})

it('loads the trades after an order without an answer before it sends another', async () => {
  await desk.selectBot(1)
  service.answers.openTrade = new Refusal(504)
  service.answers.getOpenTrades = Promise.resolve({ success: false })
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  expect(orders.opening.failure.value?.text).toContain('may have been done all the same')
  expect([orders.isOpening.value, orders.canOpen.value]).toEqual([true, false])

  service.answers.getOpenTrades = { data: [{ id: 3, derivativeName: script.name, totalInvest: 500 }] }
  await desk.loadOpenTrades()
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade')).toHaveLength(1)
  service.answers.openTrade = { data: { id: 4 } }
  await orders.confirmOpenTrade()
  expect([requestsOf('openTrade').length, orders.isOpening.value]).toEqual([2, false])
})

it('stops the next order when an unanswered one has come through late', async () => {
  await desk.selectBot(1)
  service.answers.openTrade = new Refusal(504)
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  service.answers.openTrade = { data: { id: 4 } }
  service.answers.getOpenTrades = { data: [{ id: 3, derivativeName: script.name, totalInvest: 100 }] }

  // Another dialog makes no difference.
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade')).toHaveLength(1)
  expect(notify).toHaveBeenLastCalledWith('warning', expect.stringContaining('holds a new trade'))
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade')).toHaveLength(2)
})
