import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, ref } from 'vue'
import { onAppResume } from '@/app/appResumer'
import { forgetDrafts, keepDraftsOf } from '@/shared/forms/keptDrafts'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { Bot } from '@/types/bot'
import { useBotReports } from './charts/useBotReports'
import { SETTING_COLUMNS } from './configuration/settingRows'
import { useInlineEdit } from './configuration/useInlineEdit'
import { useBotEditor } from './editor/useBotEditor'
import { useBotSwitches } from './header/useBotSwitches'
import { BOT_MODES } from './modes'
import QuickActionsDialog from './quick-actions/QuickActionsDialog.vue'
import { useSafeMode } from './quick-actions/useSafeMode'
import { provideBotView, type BotView } from './useBotView'

vi.mock('vue-router', () => ({ useRoute: () => ({ path: '/bots/7' }) }))
vi.mock('@/app/appResumer', () => ({ onAppResume: vi.fn(), offAppResume: vi.fn() }))
vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))

interface Sent {
  method: string
  data?: Record<string, unknown>
}

/** The bot as the service holds it. A test may change it without the page knowing. */
let bot: Bot
let answers: Record<string, unknown>
let sent: Sent[]

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(notify).mockClear()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'log').mockReturnValue()
  bot = { id: 7, name: 'Scalper', status: true, isLive: true, isInSafeMode: false, hasPauseNewLotAdd: true }
  bot.enableMarkets = 'sensex,nifty_50'
  bot.demate_accounts_model_id = 3
  bot.allowedLot = 1
  bot.maxBudgetForBotAction = 30_000
  answers = {
    accountList: {
      data: [
        { id: 2, name: 'Other' },
        { id: 3, name: 'Own' },
      ],
    },
  }
  sent = []
  fakeService(({ body }) => {
    const call = body as Sent
    sent.push(call)
    if (call.method in answers) return answers[call.method]
    return call.method === 'botShow' ? { data: { ...bot } } : { data: [] }
  })
})
enableAutoUnmount(afterEach)

async function openBot(mode = BOT_MODES.own) {
  const made = {} as ReturnType<typeof setup>
  function setup() {
    const view = provideBotView(mode, 7)
    return {
      view,
      editor: useBotEditor(view),
      inline: useInlineEdit(view),
      ...useBotSwitches(view),
      ...useSafeMode(view),
    }
  }
  const page = mount({
    setup() {
      Object.assign(made, setup())
      return () => null
    },
  })
  await made.view.loadBotView()
  await flushPromises()
  return { ...made, leave: () => page.unmount() }
}

const changes = (method: string) => sent.filter((call) => call.method === method).map(({ data }) => data)
const notices = () => vi.mocked(notify).mock.calls.map(([, text]) => text)

it('does not resume a bot that has paused itself meanwhile when its user presses pause', async () => {
  const { setSafeMode, view } = await openBot()
  bot = { ...bot, isInSafeMode: true }
  await setSafeMode.run(true)
  await flushPromises()
  expect(changes('botQuickAction')).toEqual([])
  expect(notices()).toEqual(['Trading paused'])
  expect(view.bot.value.isInSafeMode).toBe(true)

  answers.botQuickAction = { message: 'Done', result: { now_in_safe_mode: true } }
  await setSafeMode.run(false)
  expect(changes('botQuickAction')).toEqual([{ botId: 7, action: 'toggle_safe_mode' }])
  expect(notices().at(-1)).toBe('Trading paused')
})

it('reports a failure, not an unknown outcome, when the bot could not be read before a step', async () => {
  const { editor, setSafeMode } = await openBot()
  await editor.start()
  editor.form.value.allowedLot = 2
  answers.botShow = new Refusal(504)
  await setSafeMode.run(true)
  editor.submit()
  await flushPromises()
  expect(notices()).toEqual(['Failed to update trading state', 'Failed to update bot'])
  delete answers.botShow
  editor.submit()
  await flushPromises()
  expect(changes('saveBot')).toMatchObject([{ allowedLot: 2 }])
})

it('does not load a bot again by itself after its first load has failed', async () => {
  answers.botShow = new Refusal(504)
  const { view } = await openBot()
  const resume = vi.mocked(onAppResume).mock.lastCall?.[0]
  useAuthStore().accessToken = 'T'
  sent = []
  resume?.()
  await flushPromises()
  expect(sent).toEqual([])
  expect(notices()).toEqual(['Failed to load bot'])
  delete answers.botShow
  expect(await view.loadBotView()).toBe(true)
  sent = []
  resume?.()
  await flushPromises()
  expect(changes('botShow')).toHaveLength(2)
})

it('shows the mode that the service has set for a bot whose record does not tell it', async () => {
  bot = { ...bot, isInSafeMode: undefined, hasPauseNewLotAdd: false }
  const { setSafeMode } = await openBot()
  answers.botQuickAction = { result: { now_in_safe_mode: false } }
  await setSafeMode.run(true)
  expect(changes('botQuickAction')).toEqual([{ botId: 7, action: 'toggle_safe_mode' }])
  expect(notices()).toEqual(['Trading resumed'])
})

it('does not show a stopped bot as running when an earlier refresh answers late', async () => {
  const { changeBotStatus, view } = await openBot()
  const early = deferred<unknown>()
  answers.botShow = early.promise
  const refreshed = view.refreshBot()
  await flushPromises()
  delete answers.botShow
  const running = { ...bot }
  bot = { ...bot, status: false }
  await changeBotStatus.run(false)
  await flushPromises()
  early.resolve({ data: running })
  expect(await refreshed).toBe(false)
  expect(view.bot.value.status).toBe(false)
})

it('loads the bot after a switch without an answer, and shows what became of it', async () => {
  const { changeLiveMode, view } = await openBot()
  answers.saveBot = new Refusal(504)
  bot = { ...bot, isLive: false }
  await changeLiveMode.run(false)
  expect(notices().at(-1)).toContain('may have been done all the same')
  expect(view.bot.value.isLive).toBe(false)
})

it('saves only what was edited, over the bot as it is by then', async () => {
  const { editor, view } = await openBot()
  await editor.start()
  expect(editor.canSave.value).toBe(false)
  editor.form.value.enableMarkets = ['nifty_50', 'sensex']
  expect(editor.canSave.value).toBe(false)

  editor.form.value.allowedLot = 2
  bot = { ...bot, hasPauseNewLotAdd: false, isInSafeMode: true, enableMarkets: 'sensex' }
  answers.saveBot = new Refusal(422, { message: 'Too many' })
  editor.submit()
  await flushPromises()
  expect(changes('saveBot')).toMatchObject([
    { id: 7, allowedLot: 2, enableMarkets: 'sensex', demate_accounts_model_id: 3 },
  ])
  // The bot may change these itself between the load before a save and the save.
  for (const key of ['status', 'isLive', 'hasPauseNewLotAdd', 'isInSafeMode']) {
    expect(changes('saveBot')[0]).not.toHaveProperty(key)
  }
  expect(confirmAction).not.toHaveBeenCalled()
  expect(notices()).toEqual(['Too many'])
  expect(editor.open.value).toBe(true)
  expect(view.bot.value.allowedLot).toBe(1)
})

it('no longer counts an edit as a change once the reloaded bot holds it', async () => {
  const { editor } = await openBot()
  await editor.start()
  editor.form.value.allowedLot = 2
  answers.saveBot = new Refusal(504)
  answers.botShow = { data: { ...bot, allowedLot: '2.00' } }
  editor.submit()
  await flushPromises()
  expect(editor.open.value).toBe(true)
  expect(editor.form.value.allowedLot).toBe(2)
  expect(editor.draft.isWritten.value).toBe(false)
})

it("keeps the editor's draft until it is saved, and lays it over the bot as it is by then", async () => {
  keepDraftsOf('15')
  const first = await openBot()
  await first.editor.start()
  first.editor.form.value = { ...first.editor.form.value, allowedLot: 2, enableMarkets: ['sensex'] }
  await flushPromises()
  first.leave()

  bot = { ...bot, maxBudgetForBotAction: 9000, enableMarkets: 'nifty_50,bank_nifty,sensex' }
  const { editor, leave } = await openBot()
  await editor.start()
  const written = { allowedLot: 2, maxBudgetForBotAction: 9000, enableMarkets: ['bank_nifty', 'sensex'] }
  expect(editor.form.value).toMatchObject(written)
  expect(editor.draft.isBack.value).toBe(true)

  // Before the save, somebody changes the bot on a phone.
  bot = { ...bot, maxBudgetForBotAction: 8000, enableMarkets: 'nifty_50,bank_nifty' }
  editor.submit()
  await flushPromises()
  expect(changes('saveBot')).toMatchObject([
    { allowedLot: 2, maxBudgetForBotAction: 8000, enableMarkets: 'bank_nifty' },
  ])
  leave()
  expect((await openBot()).editor.draft.isWritten.value).toBe(false)
  forgetDrafts()
})

it('saves a single setting only if it was changed', async () => {
  const { inline } = await openBot()
  const row = SETTING_COLUMNS.flatMap(({ rows }) => rows).find(({ key }) => key === 'maxBudgetForBotAction')
  if (!row) throw new Error('The budget has no row')
  inline.start(row)
  inline.confirm()
  expect(inline.edited.value).toBe(null)
  expect(changes('saveBot')).toEqual([])
  inline.start(row)
  inline.value.value = 9000
  answers.saveBot = new Refusal(504)
  inline.confirm()
  await flushPromises()
  // The save without an answer may have arrived, so the former value has to be sent.
  inline.value.value = 30_000
  inline.confirm()
  await flushPromises()
  expect(changes('saveBot').map((change) => change?.maxBudgetForBotAction)).toEqual([9000, 30_000])
})

const PAUSES = 'All open trades will be closed.'
const TO_PAPER = 'Any open live orders will be closed.'

it.each<[change: Partial<Bot>, asked: string[]]>([
  [{ hasPauseNewLotAdd: false }, [PAUSES]],
  [{ isLive: false }, [TO_PAPER]],
  [{ isLive: false, hasPauseNewLotAdd: false }, [TO_PAPER, PAUSES]],
])("before it saves %o, the editor asks what the setting's own switch asks", async (change, asked) => {
  const { editor } = await openBot()
  await editor.start()
  Object.assign(editor.form.value, change)
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  editor.submit()
  await flushPromises()
  expect(changes('saveBot')).toEqual([])
  expect(editor.open.value).toBe(true)
  const question = vi.mocked(confirmAction).mock.lastCall?.[0].message
  for (const text of [PAUSES, TO_PAPER]) expect(question?.includes(text)).toBe(asked.includes(text))

  editor.submit()
  await flushPromises()
  expect(changes('saveBot')).toMatchObject([change])
})

it('offers to close trades that the bot has opened since its page was loaded', async () => {
  const shown = ref(false)
  let view: BotView | undefined
  const page = mount(
    {
      setup() {
        view = provideBotView(BOT_MODES.own, 7)
        return () => h(QuickActionsDialog, { modelValue: shown.value })
      },
    },
    { global: { stubs: { QIcon: true, FormDialog: { template: '<form><slot /></form>' } } } },
  )
  await view?.loadBotView()
  const closeAll = () => page.findAll('button').find((button) => button.text().startsWith('Close All Open Trades'))
  await flushPromises()
  expect(closeAll()?.attributes()).toHaveProperty('disabled')
  bot = { ...bot, openTradeCount: 2 }
  shown.value = true
  await flushPromises()
  expect(closeAll()?.attributes()).not.toHaveProperty('disabled')
})

it('offers to resume an enterprise bot that may add no lots, and resumes it', async () => {
  bot = { ...bot, isInSafeMode: undefined, hasPauseNewLotAdd: false }
  let view: BotView | undefined
  const page = mount(
    {
      setup() {
        view = provideBotView(BOT_MODES.enterprise, 7)
        return () => h(QuickActionsDialog, { modelValue: true })
      },
    },
    {
      global: {
        stubs: {
          QIcon: true,
          QBtn: { props: ['label'], template: '<button>{{ label }}</button>' },
          FormDialog: { template: '<form @submit.prevent="$emit(`submit`)"><slot /></form>' },
        },
      },
    },
  )
  await view?.loadBotView()
  await flushPromises()
  const entry = page.get('[role=radio]')
  await entry.trigger('click')
  for (const hasPauseNewLotAdd of [true, false]) {
    // The chosen entry would mean the opposite by now.
    bot = { ...bot, hasPauseNewLotAdd }
    await view?.refreshBot()
    expect(entry.attributes('aria-checked')).toBe('false')
  }
  expect(entry.text()).toContain('Resume adding new lots')
  await entry.trigger('click')
  const [, a, b] = /(\d+) \+ (\d+)/.exec(page.get('.challenge').text()) ?? []
  const sum = String(Number(a) + Number(b))
  const right = page.findAll('.answers button').find((answer) => answer.text() === sum)
  await right?.trigger('click')
  await page.get('form').trigger('submit')
  await flushPromises()
  expect(changes('saveBot')).toEqual([{ id: 7, hasPauseNewLotAdd: true }])
  expect(notices()).toEqual(['Trading resumed'])
})

it.each<[field: keyof Bot, held: number | undefined, entered: number | null, missing?: string]>([
  ['safeModeTargetLoss', 4000, null, 'Safe Mode Loss Target'],
  ['safeModeTargetLoss', 4000, NaN, 'Safe Mode Loss Target'],
  ['safeModeTargetLoss', 4000, 0],
  ['maxHoldingTime', undefined, null, 'Max Holding Time (min)'],
  ['softTargetHoldMinutes', 30, null, 'Soft Target Hold (min)'],
  ['softTargetHoldMinutes', undefined, null],
  ['softTargetHoldMinutes', undefined, NaN, 'Soft Target Hold (min)'],
  ['safeModeSlotCount', 4, 12],
])('when %s was %s, entering %s leaves missing: %s', async (field, held, entered, missing) => {
  bot = { ...bot, [field]: held }
  const { editor } = await openBot()
  await editor.start()
  editor.form.value.allowedLot = 2
  editor.form.value[field] = entered
  expect(editor.missing.value).toBe(missing)
  editor.submit()
  await flushPromises()
  expect(changes('saveBot')).toMatchObject(missing ? [] : [{ allowedLot: 2 }])
  if (!missing && entered !== null) expect(changes('saveBot')).toMatchObject([{ [field]: entered }])
})

it.each<[held: number | null, chosen: number | null, what: string]>([
  [null, 2, 'offers the first account to a bot without one'],
  [3, 3, "keeps the bot's own account"],
  [9, null, 'moves no bot whose account is not on the list'],
])('for a bot on account %s, the editor chooses %s: it %s', async (held, chosen) => {
  bot = { ...bot, demate_accounts_model_id: held }
  const { editor } = await openBot()
  await editor.start()
  editor.form.value.allowedLot = 2
  expect(editor.form.value.demate_accounts_model_id).toBe(chosen)
  editor.submit()
  await flushPromises()
  expect(changes('saveBot')).toMatchObject(chosen === null ? [] : [{ demate_accounts_model_id: chosen }])
})

it('saves no account that has been disconnected since it was chosen', async () => {
  const { editor } = await openBot()
  await editor.start()
  editor.form.value.demate_accounts_model_id = 2
  expect(editor.canSave.value).toBe(true)
  answers.accountList = { data: [{ id: 3, name: 'Own' }] }
  await editor.start()
  expect(editor.form.value.demate_accounts_model_id).toBe(2)
  expect(editor.canSave.value).toBe(false)
})

it("sends changes that staff make through the administration's own request", async () => {
  const { changeBotStatus } = await openBot(BOT_MODES.admin)
  await changeBotStatus.run(false)
  expect(changes('updateUserBot')).toEqual([{ botId: 7, botData: { status: false } }])
  expect(changes('saveBot')).toEqual([])
})

it('draws its charts from an answer that holds them without `data` around them, too', async () => {
  const rows = [{ id: 1 }]
  for (const method of ['botDailyReports', 'botTimeLogs', 'botDayOfWeekProfitability', 'botMonthDayProfitability'])
    answers[method] = rows
  answers.botMarketWiseDayAnalysis = { dayOfWeek: rows }
  const { load, daily, timeLogs, weekdays, monthDays, markets } = useBotReports(7)
  load()
  await flushPromises()
  for (const { data } of [daily, timeLogs, weekdays, monthDays]) expect(data.value).toEqual(rows)
  expect(markets.data.value).toEqual({ dayOfWeek: rows, monthDay: [] })
})
