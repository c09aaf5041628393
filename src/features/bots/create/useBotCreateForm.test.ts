import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { notify } from '@/shared/steps/notify'
import { useBotListStore } from '@/stores/botListStore'
import { usePlanStore } from '@/stores/planStore'
import { forgetUserData } from '@/stores/userData'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { botNameValid } from '../widgets/settings/botName'
import { useDashboardStore } from './dashboardStore'
import { marketCardInfo } from './markets'
import { useBotCreateForm, type BotVariant } from './useBotCreateForm'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const MARKETS = [
  { key: 'nifty_50', name: 'Nifty 50', status: true },
  { key: 'sensex', name: 'Sensex', status: false },
  { key: 'bank_nifty', name: 'Bank Nifty', status: 1 },
]

let answers: Record<string, unknown>

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockReturnValue()
  answers = {
    botMarketTypes: { data: MARKETS },
    accountList: { data: [{ id: 4, name: 'Main', demate_provider_name: 'Upstox' }] },
    getPlan: { data: { maxBotLimit: 3, limit: { maxBudgetForBotAction: 25_000 } } },
    getDashboard: { data: { accountId: 1, botsCount: 1 } },
  }
  fakeService(({ body }) => answers[(body as { method: string }).method])
})

function createForm(variant?: BotVariant) {
  const form = effectScope(true).run(() => useBotCreateForm({ variant }))
  if (!form) throw new Error('The scope did not run')
  return form
}

test('a new bot begins with the markets on offer and the only account', async () => {
  const bot = createForm()
  await bot.initialize()
  bot.form.value.name = 'Nifty Morning 1'
  expect(bot.selectedMarkets.value.map(({ badge }) => badge)).toEqual(['N50', 'BN'])
  expect(bot.selectedDemateAccount.value?.label).toBe('Main (Upstox)')
  expect(bot.isFormValid.value).toBe(true)
  expect(bot.profitPerTrade.value).toBe(3600)
  expect(bot.lossPerTrade.value).toBe(1600)

  bot.toggleMarket('nifty_50', false)
  bot.toggleMarket('nifty_50', true)
  const payload = bot.buildPayload()
  expect(payload).toMatchObject({
    name: 'Nifty Morning 1',
    demate_accounts_model_id: 4,
    botTypeKey: 'bank_nifty',
    enableMarkets: 'bank_nifty,nifty_50',
    maxBudgetForBotAction: 30_000,
    riskLevel: null,
    hasPauseNewLotAdd: true,
    isLive: false,
    status: false,
  })
  expect(Object.keys(payload)).toHaveLength(35)
  expect(payload).not.toHaveProperty('id')
})

test('keeps what was chosen while the lists loaded, and chooses no account where there are several', async () => {
  const markets = deferred<unknown>()
  answers.botMarketTypes = markets.promise
  answers.accountList = {
    data: [
      { id: 4, name: 'Main' },
      { id: 5, name: 'Other' },
    ],
  }
  const bot = createForm()
  const loaded = bot.initialize()
  bot.toggleMarket('sensex', true)
  markets.resolve({ data: MARKETS })
  await loaded
  expect(bot.form.value.enableMarkets).toEqual(['sensex'])
  expect(bot.form.value.demateAccountId).toBeNull()
})

test('says which list could not be loaded', async () => {
  answers.botMarketTypes = new Refusal(500, { message: 'Inner words' })
  answers.accountList = { success: false }
  await createForm().initialize()
  expect(notify).toHaveBeenCalledWith('negative', 'Failed to load market types')
  expect(notify).toHaveBeenCalledWith('negative', 'Failed to load demate accounts')
})

test.each<[string, unknown, BotVariant, number]>([
  ['the listed bots', { data: { accountId: 1, bots: [{}, {}, {}], botsCount: 9 } }, 'standard', 3],
  ['the count', { data: { data: { botsCount: 2 } } }, 'enterprise', 2],
  ['the bot list, without a summary', new Refusal(500), 'standard', 2],
  ['nothing, for enterprise bots without a summary', { data: {} }, 'enterprise', 0],
])('counts bots by %s', async (_, answer, variant, current) => {
  answers.getDashboard = answer
  vi.spyOn(console, 'warn').mockReturnValue()
  useBotListStore().items = [{ id: 1 }, { id: 2 }]
  const bot = createForm(variant)
  await bot.loadLimits()
  expect(bot.botLimitStatus.value).toMatchObject({ current, canAdd: current < 3 })
})

test('judges the bot limit only once plan and count are known, and counts anew for each bot', async () => {
  const plan = deferred<unknown>()
  answers.getPlan = plan.promise
  answers.getDashboard = { data: { accountId: 1, botsCount: 3 } }
  const bot = createForm()
  const loaded = bot.loadLimits()
  expect(bot.isLimitKnown.value).toBe(false)
  plan.resolve({ data: { maxBotLimit: 3 } })
  await loaded
  expect(bot.isLimitKnown.value).toBe(true)
  expect(bot.botLimitStatus.value.canAdd).toBe(false)

  answers.getDashboard = { data: { accountId: 1, botsCount: 2 } }
  const next = createForm()
  await next.loadLimits()
  expect(next.botLimitStatus.value.canAdd).toBe(true)
})

test('a bot stays a paper bot when the plan turns out to forbid live trading', async () => {
  const plan = deferred<unknown>()
  answers.getPlan = plan.promise
  usePlanStore().setFromDashboard({ isLiveAllowed: true })
  const bot = createForm()
  const loaded = bot.initialize()
  bot.form.value.isLive = true
  plan.resolve({ data: { isLiveAllowed: false } })
  await loaded
  expect(bot.buildPayload().isLive).toBe(false)

  // A draft of another day may hold the choice, too.
  bot.form.value.isLive = true
  await bot.loadLimits()
  expect(bot.buildPayload().isLive).toBe(false)
})

test('a live bot stays live while the plan can not be loaded', async () => {
  answers.getPlan = new Refusal(503)
  const bot = createForm()
  bot.form.value.isLive = true
  await bot.initialize()
  expect(bot.buildPayload().isLive).toBe(true)

  usePlanStore().setFromDashboard({ isLiveAllowed: false })
  await nextTick()
  expect(bot.buildPayload().isLive).toBe(false)
})

test('a summary that arrives after sign-out is dropped', async () => {
  const summary = deferred<unknown>()
  answers.getDashboard = summary.promise
  const store = useDashboardStore()
  const loaded = store.fetchDashboard()
  forgetUserData('signed-out')
  summary.resolve({ data: { accountId: 1, botsCount: 3 } })
  await loaded
  expect(store).toMatchObject({ snapshot: null, loaded: false, loading: false })
})

test.each([
  ['Nifty (Morning) #1', true],
  ['Nifty-Morning', false],
  ['a'.repeat(51), false],
  ['', false],
])('the name "%s" is valid: %s', (name, isValid) => expect(botNameValid(name)).toBe(isValid))

test('a market that the client does not know is named by its key', () => {
  expect(marketCardInfo('ab')).toEqual({ key: 'ab', name: 'ab', badge: '0ab', description: '' })
})
