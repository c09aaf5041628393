import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { remakeScreen } from '@/shared/forms/keptChoice'
import { forgetDrafts } from '@/shared/forms/keptDrafts'
import { endSession } from '@/shared/loads/sessionGuard'
import { confirmAction } from '@/shared/steps/confirmAction'
import { tellStepUndone } from '@/shared/steps/endedSession'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeMethods, Refusal } from '@/testing/fakeService'
import type { SuggestedScript } from '@/types/liveTrading'
import { useLiveTradingStore } from './liveTradingStore'
import { useDesk, type Desk } from './useDesk'
import { useOrders, type Orders } from './useOrders'

vi.mock('@/shared/steps/endedSession', () => ({ tellStepUndone: vi.fn() }))
vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))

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

const page = defineComponent(() => {
  desk = useDesk(() => Promise.resolve())
  orders = useOrders(desk)
  return () => h('div')
})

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
  screen = mount(page)
})
afterEach(() => {
  screen.unmount()
  endSession()
  forgetDrafts()
  vi.useRealTimers()
})

it('saves edits together once nothing has been typed for a second, and asks who closes the page before', async () => {
  const mayClose = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  await desk.selectBot(1)
  desk.setBudget('total_budget', 5)
  vi.advanceTimersByTime(500)
  desk.setBudget('script_budget', 4)
  vi.advanceTimersByTime(999)
  expect(requestsOf('saveConfiguration')).toHaveLength(0)
  expect(mayClose()).toBe(false)
  vi.advanceTimersByTime(1)
  expect(mayClose()).toBe(false)
  await flushPromises()
  expect(mayClose()).toBe(true)
  expect(requestsOf('saveConfiguration').map(({ body }) => body.data)).toEqual([
    { bot_id: 1, total_budget: 5, script_budget: 4, enabled_markets: ['sensex'] },
  ])
})

it('saves only what was edited here, and shows what was saved elsewhere meanwhile', async () => {
  await desk.selectBot(1)
  const phone = { bot_id: 1, total_budget: 400, script_budget: 300, enabled_markets: ['nifty_50'] }
  service.answers.getConfiguration = { data: phone }
  service.answers.saveConfiguration = { data: phone }
  desk.setBudget('script_budget', 7)
  desk.setMarketEnabled('bank_nifty', true)
  await flushPromises()
  // The budget isn't saved yet: it is still being typed.
  const enabled_markets = ['nifty_50', 'bank_nifty']
  expect(requestsOf('saveConfiguration').map(({ body }) => body.data)).toEqual([{ ...phone, enabled_markets }])
  expect(desk.form.value).toMatchObject({ total_budget: 400, script_budget: 7, enabled_markets })

  desk.setBudget('total_budget', null)
  service.answers.saveConfiguration = { data: { ...phone, script_budget: 70 } }
  desk.setBudget('script_budget', 70)
  await vi.advanceTimersByTimeAsync(1000)
  expect(requestsOf('saveConfiguration')[1]?.body.data).toMatchObject({ total_budget: 400, script_budget: 70 })
  expect(desk.form.value).toMatchObject({ total_budget: null, script_budget: 70 })
})

it('saves the changes of a failed save together with the next change', async () => {
  await desk.selectBot(1)
  service.answers.saveConfiguration = new Refusal(503)
  desk.setMarketEnabled('sensex', false)
  await flushPromises()
  expect(desk.saveFailed.value).toBe(true)
  expect(desk.form.value.enabled_markets).toEqual([])
  service.answers.saveConfiguration = { data: { bot_id: 1, total_budget: 1000 } }
  desk.setMarketEnabled('nifty_50', true)
  await flushPromises()
  expect(desk.saveFailed.value).toBe(false)
  expect(desk.form.value.enabled_markets).toEqual(['nifty_50'])
})

it('keeps the chosen bot and market when the screen begins anew on a new day', async () => {
  service.answers.getManualTradeBots = { data: useLiveTradingStore().manualTradeBots }
  service.answers.getConfiguration = {
    data: { bot_id: 2, total_budget: 5, script_budget: 5, enabled_markets: ['nifty_50', 'sensex'] },
  }
  await desk.selectBot(2)
  desk.tab.value = 'sensex'
  remakeScreen(() => screen.unmount())
  screen = mount(page)
  await desk.loadBots()
  await flushPromises()
  expect(desk.botId.value).toBe(2)
  expect(desk.tab.value).toBe('sensex')
  expect(desk.isConfigured.value).toBe(true)
  await desk.selectBot(1)
  expect(desk.tab.value).toBe('nifty_50')
  expect(desk.form.value.total_budget).toBe(5)
})

it('saves an edit for the bot that it was typed for, and not for the next one', async () => {
  service.answers.getOpenTrades = { data: [{ id: 3 }] }
  await desk.selectBot(1)
  desk.setBudget('total_budget', 5)
  delete service.answers.getConfiguration
  service.answers.getOpenTrades = new Refusal(503)
  void desk.selectBot(2)
  await flushPromises()
  expect(desk.openTrades.value).toBeUndefined()
  const answerFor = (id: number) =>
    requestsOf('getConfiguration')
      .findLast(({ body }) => JSON.stringify(body).includes(`"bot_id":${id}`))
      ?.answer(configuration(id))
  answerFor(1)
  await flushPromises()
  expect(requestsOf('saveConfiguration').map(({ body }) => body.data)).toMatchObject([{ bot_id: 1, total_budget: 5 }])

  // The second bot's own configuration has not come.
  desk.setMarketEnabled('sensex', false)
  vi.advanceTimersByTime(5000)
  expect(requestsOf('saveConfiguration')).toHaveLength(1)
  answerFor(2)
  await flushPromises()
  expect(desk.form.value.total_budget).toBe(2000)
})

it('saves nothing that was typed once the session has ended', async () => {
  await desk.selectBot(1)
  desk.setBudget('total_budget', 5)
  endSession()
  screen.unmount()
  vi.advanceTimersByTime(5000)
  expect(requestsOf('saveConfiguration')).toHaveLength(0)
})

it('tells of a budget that the end of the session kept from being saved', async () => {
  await desk.selectBot(1)
  desk.setBudget('total_budget', 5)
  vi.advanceTimersByTime(5000)
  endSession()
  // Somebody else may have signed in in another tab: a question would keep the former person's page.
  expect(window.dispatchEvent(new Event('beforeunload', { cancelable: true }))).toBe(true)
  await flushPromises()
  expect(requestsOf('saveConfiguration')).toHaveLength(0)
  expect(tellStepUndone).toHaveBeenCalledOnce()
})

it('keeps a bot that was chosen while the list loaded, and sends its order for no other bot', async () => {
  const list = deferred<object>()
  service.answers.getManualTradeBots = list.promise
  service.answers.openTrade = { data: { id: 4 } }
  const loading = desk.loadBots()
  service.answers.getConfiguration = configuration(2)
  await desk.selectBot(2)
  orders.openTradeDialog(script)
  list.resolve({ data: [...useLiveTradingStore().manualTradeBots] })
  await loading
  orders.order.value.tradeType = 'sell'
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade').map(({ body }) => body.data)).toMatchObject([{ bot_id: 2, trade_type: 'sell' }])

  orders.openTradeDialog(script)
  expect(orders.order.value).toEqual({ quantity: 1, isLive: false, tradeType: 'buy' })
  service.answers.getManualTradeBots = { data: [{ id: 1, name: 'One' }] }
  service.answers.getConfiguration = configuration(1)
  await desk.loadBots()
  expect(desk.botId.value).toBe(1)
  expect(orders.isOpening.value).toBe(false)
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade')).toHaveLength(1)
})

it('does not change the bot of the next visit when the list comes after the screen was left', async () => {
  const list = deferred<object>()
  service.answers.getManualTradeBots = list.promise
  const loading = desk.loadBots()
  screen.unmount()
  screen = mount(page)
  service.answers.getConfiguration = configuration(2)
  await desk.selectBot(2)
  list.resolve({ data: [{ id: 1, name: 'One' }] })
  await loading
  expect(requestsOf('getConfiguration').map(({ body }) => body.data)).toEqual([{ bot_id: 2 }])
})

it('takes an order only once the bot’s limits and trades are known', async () => {
  service.answers.getOpenTrades = Promise.resolve({ success: false })
  await desk.selectBot(1)
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  expect(orders.canOpen.value).toBe(false)
  expect(requestsOf('openTrade').length).toBe(0)

  // A service that filters a list may keep its keys: the trades come as an object, and must not read as none.
  service.answers.getOpenTrades = { data: { 1: { id: 3, totalInvest: '600' } } }
  await desk.loadOpenTrades()
  expect(orders.canOpen.value).toBe(false)
  expect(orders.breach.value?.warning).toBe('Insufficient remaining budget')
})

it.each([null, NaN])('takes no order while a budget is %s, and saves none', async (missing) => {
  await desk.selectBot(1)
  orders.openTradeDialog(script)
  desk.setBudget('script_budget', missing)
  await vi.advanceTimersByTimeAsync(1000)
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade')).toEqual([])
  for (const { body } of requestsOf('saveConfiguration')) expect(body.data).toMatchObject({ script_budget: 900 })

  desk.setBudget('script_budget', 800)
  await vi.advanceTimersByTimeAsync(1000)
  expect(requestsOf('saveConfiguration').at(-1)?.body.data).toMatchObject({ script_budget: 800 })
  expect(desk.areBudgetsEntered.value).toBe(true)
})

it('after an order without an answer, sends another only once the trades are known and the person has agreed', async () => {
  await desk.selectBot(1)
  service.answers.openTrade = new Refusal(504)
  service.answers.getOpenTrades = Promise.resolve({ success: false })
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  expect(orders.opening.failure.value?.text).toContain('may have been done all the same')
  await orders.confirmOpenTrade()
  expect(orders.isOpening.value).toBe(true)
  expect(orders.canOpen.value).toBe(false)
  expect(requestsOf('openTrade').length).toBe(1)

  // A new visit to the screen makes no difference.
  screen.unmount()
  screen = mount(page)
  service.answers.getOpenTrades = { data: [{ id: 3, derivativeName: script.name, totalInvest: 100 }] }
  service.answers.openTrade = { data: { id: 4 } }
  await desk.selectBot(1)
  orders.openTradeDialog(script)
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade')).toHaveLength(1)
  vi.mocked(confirmAction).mockResolvedValueOnce(true)
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade').length).toBe(2)
  expect(orders.isOpening.value).toBe(false)
})

const suggested = (...scripts: object[]) => ({ data: { nifty_50: { ce: { count: scripts.length, scripts } } } })

it.each<[string, unknown, string]>([
  ['has left the suggestions', suggested(), 'is not known'],
  ['could not be loaded again', new Refusal(503), 'is not known'],
  ['is beyond the budget by now', suggested({ ...script, cost: 950 }), 'exceeds script budget'],
])('sends no order for a contract whose price is from yesterday and that %s', async (_, answer, refusal) => {
  service.answers.getSuggestedScripts = suggested(script)
  await desk.selectBot(1)
  orders.openTradeDialog(script)
  await flushPromises()
  vi.setSystemTime(Date.now() + 12 * 3_600_000)
  service.answers.getSuggestedScripts = answer
  await orders.confirmOpenTrade()
  expect(requestsOf('openTrade').length).toBe(0)
  expect(orders.isOpening.value).toBe(true)
  expect(notify).toHaveBeenCalledWith('negative', expect.stringContaining(refusal))
})

it('asks before it sends an order for a contract that has left the suggestions while somebody looked at them', async () => {
  service.answers.getSuggestedScripts = suggested(script)
  service.answers.openTrade = { data: { id: 4 } }
  await desk.selectBot(1)
  service.answers.getSuggestedScripts = suggested()
  vi.setSystemTime(Date.now() + 120_000)
  orders.openTradeDialog(script)
  await flushPromises()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
  await orders.confirmOpenTrade()
  expect(confirmAction).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ message: expect.stringContaining('is no longer suggested. It cost') as unknown }),
  )
  expect(requestsOf('openTrade').length).toBe(1)
})

it('asks one question where an order follows a lost one and the price has changed, and sends none at an old price', async () => {
  service.answers.getSuggestedScripts = suggested(script)
  await desk.selectBot(1)
  service.answers.openTrade = new Refusal(504)
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  await flushPromises()

  const later = () => vi.setSystemTime(Date.now() + 3_600_000)
  later()
  service.answers.getSuggestedScripts = suggested({ ...script, cost: 123 })
  vi.mocked(confirmAction)
    .mockReset()
    .mockImplementation(() => {
      later()
      return Promise.resolve(true)
    })
  await orders.confirmOpenTrade()
  expect(vi.mocked(confirmAction).mock.calls).toEqual([
    [expect.objectContaining({ message: expect.stringMatching(/costs ₹123.00 by now.*The last order/) as unknown })],
  ])
  expect(requestsOf('openTrade')).toHaveLength(1)

  // The price may change again while the trades are being loaded.
  vi.mocked(confirmAction).mockReset().mockResolvedValue(false)
  await desk.loadScripts()
  const trades = deferred<object>()
  service.answers.getOpenTrades = trades.promise
  const confirming = orders.confirmOpenTrade()
  service.answers.getSuggestedScripts = suggested({ ...script, cost: 124 })
  await desk.loadScripts({ silent: true })
  trades.resolve({ data: [] })
  await confirming
  expect(confirmAction).toHaveBeenCalledWith(
    expect.objectContaining({ message: expect.stringContaining('costs ₹124.00 by now, not ₹123.00') as unknown }),
  )
})

it('sends a confirmed order even if the trades take long to load', async () => {
  await desk.selectBot(1)
  service.answers.openTrade = new Refusal(504)
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  await flushPromises()

  const trades = deferred<object>()
  service.answers.getOpenTrades = trades.promise
  service.answers.openTrade = { data: { id: 4 } }
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
  const confirming = orders.confirmOpenTrade()
  await vi.advanceTimersByTimeAsync(12_000)
  trades.resolve({ data: [] })
  await confirming
  expect(vi.mocked(confirmAction).mock.calls.length).toBe(1)
  expect(requestsOf('openTrade').length).toBe(2)
})

it('keeps asking before orders for a bot whose last order got no answer, but not for other bots', async () => {
  await desk.selectBot(1)
  service.answers.openTrade = new Refusal(500)
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  await flushPromises()
  expect(orders.canOpen.value).toBe(true)
  expect(orders.opening.isUnsure()).toBe(true)

  service.answers.openTrade = { data: { id: 4 } }
  vi.mocked(confirmAction).mockReset().mockResolvedValue(false)
  const order = async () => {
    orders.isOpening.value = false
    orders.openTradeDialog(script)
    await orders.confirmOpenTrade()
    await flushPromises()
    return { orders: requestsOf('openTrade').length, questions: vi.mocked(confirmAction).mock.calls.length }
  }
  expect(await order()).toEqual({ orders: 1, questions: 1 })
  await desk.refreshAll()
  expect(await order()).toEqual({ orders: 1, questions: 2 })
  service.answers.getConfiguration = configuration(2)
  await desk.selectBot(2)
  expect(await order()).toEqual({ orders: 2, questions: 2 })
  service.answers.getConfiguration = configuration(1)
  await desk.selectBot(1)
  expect(await order()).toEqual({ orders: 2, questions: 3 })
})

it.each<[string, unknown, boolean]>([
  ['closed', { data: { id: 3 } }, false],
  ['closed before by somebody else', { error: 'This trade is already closed.' }, true],
  ['closed without an answer', new Refusal(504), true],
])('shows the remaining trades after one was %s', async (_, answer, isOpen) => {
  service.answers.getOpenTrades = { data: [{ id: 3, totalInvest: 100 }] }
  await desk.selectBot(1)
  orders.openCloseDialog({ id: 3, isLive: true })
  service.answers.closeTrade = answer
  service.answers.getOpenTrades = { data: [] }
  await orders.confirmCloseTrade()
  await flushPromises()
  expect(requestsOf('closeTrade').map(({ body }) => body.data)).toEqual([{ trade_id: 3, is_live_trade: true }])
  expect(desk.openTrades.value).toEqual([])
  expect(orders.isClosing.value).toEqual(isOpen)
})

it('takes the next order only once the last one counts against the stored budget', async () => {
  await desk.selectBot(1)
  service.answers.saveConfiguration = new Refusal(422, { message: 'Too much.' })
  desk.setBudget('total_budget', 9000)
  await vi.advanceTimersByTimeAsync(1000)
  expect(desk.saveFailed.value).toBe(true)
  expect(useLiveTradingStore().saveRefusal).toBe('Too much.')
  expect(orders.budget.value.total).toBe(1000)

  service.answers.openTrade = { data: { id: 4 } }
  const trades = deferred<object>()
  orders.openTradeDialog({ ...script, cost: 800 })
  service.answers.getOpenTrades = trades.promise
  await orders.confirmOpenTrade()
  orders.openTradeDialog(script)
  await orders.confirmOpenTrade()
  expect(orders.canOpen.value).toBe(false)
  expect(requestsOf('openTrade').length).toBe(1)
  trades.resolve({ data: [{ id: 4, totalInvest: 800 }] })
  await flushPromises()
  expect(orders.breach.value?.warning).toBe('Insufficient remaining budget')
  expect(orders.opening.busy.value).toBe(false)
})

it('sends a save only once the one before it has its answer', async () => {
  await desk.selectBot(1)
  delete service.answers.saveConfiguration
  desk.setMarketEnabled('nifty_50', true)
  desk.setMarketEnabled('bank_nifty', true)
  await flushPromises()
  expect(requestsOf('saveConfiguration')).toHaveLength(1)
  requestsOf('saveConfiguration')[0]?.answer({ data: { bot_id: 1 } })
  await flushPromises()
  expect(requestsOf('saveConfiguration').map(({ body }) => body.data)).toMatchObject([
    { enabled_markets: ['sensex', 'nifty_50'] },
    { enabled_markets: ['sensex', 'nifty_50', 'bank_nifty'] },
  ])
  requestsOf('saveConfiguration')[1]?.answer({ data: { bot_id: 1 } })

  // Whoever goes on typing during a save keeps what they have typed.
  desk.setBudget('script_budget', 7)
  await vi.advanceTimersByTimeAsync(1000)
  desk.setBudget('script_budget', 70)
  requestsOf('saveConfiguration')[2]?.answer({ data: { bot_id: 1, script_budget: 7 } })
  await flushPromises()
  expect(desk.form.value.script_budget).toBe(70)
})
