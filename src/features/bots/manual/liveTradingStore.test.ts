import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { endSession } from '@/shared/loads/sessionGuard'
import { forgetUserData } from '@/stores/userData'
import { fakeMethods, fakeService, Refusal } from '@/testing/fakeService'
import { useLiveTradingStore } from './liveTradingStore'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

const ALL = ['nifty_50', 'bank_nifty', 'sensex']

it.each([
  [{ bot_id: 5 }, { total_budget: 0, script_budget: 0, enabled_markets: ALL }],
  [
    { bot_id: 5, total_budget: '9,000', enabled_markets: [] },
    { total_budget: 9000, script_budget: 0, enabled_markets: [] },
  ],
])('reads the configuration %o', async (data, expected) => {
  fakeService(() => ({ data }))
  const store = useLiveTradingStore()
  await store.loadConfiguration(5)
  expect(store.configuration).toEqual({ bot_id: 5, ...expected })
})

it('lays a change over the configuration that the service holds by then, and saves none without a bot', async () => {
  const held = { bot_id: 5, total_budget: 800, script_budget: 300, enabled_markets: ['nifty_50', 'bank_nifty'] }
  const { requests } = fakeMethods({
    getConfiguration: { data: held },
    saveConfiguration: { data: { bot_id: 5, total_budget: 900, script_budget: 300 } },
  })
  const store = useLiveTradingStore()
  expect(await store.saveConfiguration({ total_budget: 1 })).toBe(false)
  expect(requests).toHaveLength(0)
  store.updateConfigurationLocally({ bot_id: 5, total_budget: 20_000, enabled_markets: ['bank_nifty'] })
  const isSaved = await store.saveConfiguration(
    { total_budget: null, enabled_markets: ['sensex'] },
    { enabled_markets: ['bank_nifty'] },
  )
  expect(isSaved).toBe(true)
  const data = { ...held, enabled_markets: ['nifty_50', 'sensex'] }
  expect(requests.at(-1)?.body).toEqual({ method: 'saveConfiguration', data })
  expect(store.configuration).toEqual({ ...data, total_budget: 900 })
})

it.each([
  ['was stored', { data: { bot_id: 5, total_budget: 900 } }, true, 900, ''],
  ['was not stored', { data: { bot_id: 5, total_budget: 800 } }, false, 800, ''],
  ['can not be found', new Refusal(504), false, 800, 'This is not certain, as the service did not answer.'],
])('after a save without an answer, tells whether it %s', async (_, later, isSaved, total, refusal) => {
  const answers: unknown[] = [{ data: { bot_id: 5, total_budget: 800 } }, new Refusal(504), later]
  const sent = fakeService(() => answers.shift())
  const store = useLiveTradingStore()
  store.updateConfigurationLocally({ bot_id: 5 })
  expect(await store.saveConfiguration({ total_budget: 900 })).toBe(isSaved)
  expect(store.configuration.total_budget).toBe(total)
  expect(store.saveRefusal).toBe(refusal)
  expect(sent).toHaveLength(3)
})

it('drops answers that come after another bot was chosen or the session has ended', async () => {
  const service = fakeMethods()
  const store = useLiveTradingStore()
  const answer = { data: { bot_id: 1, total_budget: 111, script_budget: 111 } }
  store.updateConfigurationLocally({ bot_id: 1, total_budget: 50 })
  const loading = store.loadConfiguration(1)
  const saving = store.saveConfiguration({ total_budget: 70 })
  store.updateConfigurationLocally({ bot_id: 2 })
  await flushPromises()
  service.requests.forEach((request) => request.answer(answer))
  await flushPromises()
  service.request(2).answer(answer)
  expect(await Promise.all([loading, saving])).toEqual([false, true])
  expect(store.configuration).toMatchObject({ bot_id: 2, total_budget: 0, script_budget: 0 })

  const late = store.loadConfiguration()
  const unsent = store.saveConfiguration({ total_budget: 70 })
  await flushPromises()
  endSession()
  forgetUserData('signed-out')
  service.requests.forEach((request) => request.answer(answer))
  expect(await late).toBe(false)
  expect(await unsent).toBe(false)
  expect(service.requests.length).toBe(5)
  expect(store.configuration.bot_id).toBeNull()
})

it('keeps the scripts when an answer leaves them out, and drops them after a failure', async () => {
  const answers: unknown[] = [{ data: { sensex: {} } }, {}, new Refusal(500)]
  fakeService(() => answers.shift())
  const store = useLiveTradingStore()
  const expected = [
    { markets: ['sensex'], hasFailed: false },
    { markets: ['sensex'], hasFailed: false },
    { markets: [], hasFailed: true },
  ]
  for (const { markets, hasFailed } of expected) {
    await store.fetchSuggestedScripts()
    expect(Object.keys(store.scriptsByMarket)).toEqual(markets)
    expect(store.scriptsFailed).toBe(hasFailed)
  }
})

it.each([
  ['done', { data: { id: 8 } }, { success: true, message: 'Trade opened successfully', trade: { id: 8 } }],
  ['refused', { error: 'Market closed' }, { success: false, message: 'Market closed' }],
  ['refused without a word', {}, { success: false, message: 'Failed to open trade' }],
  ['failed', new Refusal(422, { error: 'Too much' }), { success: false, message: 'Too much' }],
  ['lost on the way', new Refusal(504), expect.objectContaining({ success: false, unanswered: expect.any(Error) })],
])('reports an order that was %s', async (_, answer, result) => {
  const sent = fakeService(() => answer)
  expect(await useLiveTradingStore().openTrade(5, 'X1')).toEqual(result)
  const data = { bot_id: 5, script: 'X1', unit: 1, is_live_trade: false, trade_type: 'buy' }
  expect(sent[0]?.body).toEqual({ method: 'openTrade', data })
})
