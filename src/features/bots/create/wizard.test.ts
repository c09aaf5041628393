import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { ServiceFailure } from '@/shared/answers/failures'
import { forgetDrafts } from '@/shared/forms/keptDrafts'
import { endSession } from '@/shared/loads/sessionGuard'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService } from '@/testing/fakeService'
import type { SettingValues } from '../widgets/settings/catalogue'
import type { Step } from './steps'
import type { NewBot } from './useBotCreateForm'
import { provideWizard, type SubmitHandler } from './wizard'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))

const save = vi.fn<SubmitHandler>()
const created = vi.fn()
let answers: Record<string, unknown>

beforeEach(() => {
  endSession()
  forgetDrafts()
  vi.mocked(confirmAction).mockReset()
  setActivePinia(createPinia())
  vi.mocked(notify).mockClear()
  created.mockReset()
  save.mockReset()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(window, 'scrollTo').mockReturnValue()
  answers = {
    botMarketTypes: { data: [{ key: 'nifty_50', name: 'Nifty 50', status: true }] },
    accountList: { data: [{ id: 4, name: 'Main' }] },
    getPlan: { data: { maxBotLimit: 3, limit: { allowedLot: 2, upperRangeLimit: 700 } } },
    getDashboard: { data: { accountId: 1, botsCount: 1 } },
  }
  fakeService(({ body }) => answers[(body as { method: string }).method])
})

async function openWizard(filled: Partial<NewBot> = { name: 'Morning' }) {
  let wizard: ReturnType<typeof provideWizard> | undefined
  mount(
    defineComponent({
      setup() {
        wizard = provideWizard('standard', save, created)
        return () => null
      },
    }),
  )
  if (!wizard) throw new Error('The wizard was not set up')
  await wizard.initialize()
  Object.assign(wizard.form.value, filled)
  return wizard
}

test.each<[Step, Partial<SettingValues>, string, boolean, boolean]>([
  [2, {}, '', false, true],
  [2, { maxHedge: null }, 'Stop loss must be between 1% and 100%.', false, false],
  [2, { allowedLot: 3 }, 'A value exceeds your plan limits. Check the highlighted fields.', true, false],
  [3, { upperRangeLimit: 701 }, 'A value exceeds your plan limits. Check the highlighted fields.', true, false],
  [3, { softTargetProfitPercentage: 100 }, 'Soft target % must be between 0 and 99.', true, false],
  [3, { maxHedge: 0 }, 'Some values are invalid. Go back and review steps 1 and 2.', true, false],
  [3, { safeModeSlotCount: 12 }, '', false, true],
])('step %s with %o says "%s"', async (step, values, text, isError, mayGoOn) => {
  const wizard = await openWizard()
  wizard.goTo(step)
  Object.assign(wizard.form.value, values)
  expect(wizard.message.value).toMatchObject({ text, isError })
  expect(step === 3 ? wizard.canCreate.value : wizard.canContinue.value).toBe(mayGoOn)
})

test('a step opens once the steps before it are valid, and going back keeps all values', async () => {
  const wizard = await openWizard({})
  wizard.goTo(2)
  expect(wizard.step.value).toBe(1)
  expect(wizard.message.value.text).toBe('Enter a bot name to continue.')
  wizard.form.value.name = 'Morning'
  wizard.form.value.allowedLot = 3
  wizard.goTo(3)
  expect(wizard.step.value).toBe(1)
  wizard.form.value.allowedLot = 2
  wizard.goTo(3)
  wizard.goTo(1)
  expect(wizard.step.value).toBe(1)
  expect(wizard.form.value.allowedLot).toBe(2)
})

test('asks to connect an account if there is none, and to select one if there are several', async () => {
  answers.accountList = { data: [] }
  expect((await openWizard()).message.value.text).toBe('Connect a trading account to continue.')
  answers.accountList = { data: [{ id: 1 }, { id: 2 }] }
  expect((await openWizard()).message.value.text).toBe('Select a trading account to continue.')
})

test('nobody can continue or create a bot when the plan is full', async () => {
  answers.getDashboard = { data: { accountId: 1, botsCount: 3 } }
  const wizard = await openWizard()
  expect(wizard.message.value.text).toBe('Bot limit reached (3/3). Upgrade your plan to add more bots.')
  expect(wizard.isLimitReached.value).toBe(true)
  expect(wizard.canContinue.value).toBe(false)
  expect(wizard.canCreate.value).toBe(false)
})

test('saves the bot once, and only opens it again after another press', async () => {
  const answer = deferred<{ id: number | null }>()
  save.mockReturnValue(answer.promise)
  const wizard = await openWizard()
  const first = wizard.submit()
  void wizard.submit()
  answer.resolve({ id: 42 })
  await first
  expect(save).toHaveBeenCalledOnce()
  expect(created).toHaveBeenCalledExactlyOnceWith(42)
  expect(notify).toHaveBeenCalledWith('positive', 'Bot created successfully')

  await wizard.submit()
  expect(save.mock.calls.length).toBe(1)
  expect(created.mock.calls.length).toBe(2)
})

test('a bot that was saved for somebody who has signed out meanwhile is not opened', async () => {
  const answer = deferred<{ id: number | null }>()
  save.mockReturnValue(answer.promise)
  const wizard = await openWizard()
  const saved = wizard.submit()
  await flushPromises()
  expect(save).toHaveBeenCalledOnce()
  endSession()
  answer.resolve({ id: 42 })
  await saved
  expect(created).not.toHaveBeenCalled()
  expect(notify).not.toHaveBeenCalled()
})

test.each([
  [
    { status: 422, body: { errors: { name: ['Name taken.'], isLive: ['No live trading.'] } } },
    'Name taken. No live trading.',
  ],
  [{ status: 500, body: { message: 'Out of order' } }, 'Out of order'],
  [{ status: 403, body: { code: 'BOT_LIMIT_REACHED' } }, 'Bot limit reached. Upgrade your plan to add more bots.'],
  [{ status: 503 }, 'Failed to create bot'],
])('after the refusal %o, the notice says "%s" and the form stays as it was', async (answer, text) => {
  save.mockRejectedValue(new ServiceFailure('refused', answer))
  const wizard = await openWizard()
  wizard.goTo(3)
  await wizard.submit()
  await flushPromises()
  expect(vi.mocked(notify).mock.lastCall?.slice(0, 2)).toEqual(['negative', text])
  expect(wizard.step.value).toBe(3)
  expect(wizard.form.value.name).toBe('Morning')
  expect(wizard.saving.value).toBe(false)
  expect(created).not.toHaveBeenCalled()
})

test('after a save without an answer, the wizard says that the bot may exist and asks before it saves another', async () => {
  save.mockRejectedValue(new ServiceFailure('No answer', { timedOut: true }))
  const wizard = await openWizard()
  await wizard.submit()
  vi.mocked(confirmAction).mockResolvedValue(false)
  await wizard.submit()
  expect(wizard.message.value).toMatchObject({ isUnsure: true, isError: true })
  // Another visit finds the draft of the first one, and saves no second bot unasked either.
  await (await openWizard()).submit()
  expect(save.mock.calls.length).toBe(1)
  expect(vi.mocked(confirmAction).mock.calls.length).toBe(2)
})

test('after a refusal the limits are loaded again', async () => {
  save.mockRejectedValue(new ServiceFailure('refused', { status: 403, body: { code: 'BOT_LIMIT_REACHED' } }))
  const wizard = await openWizard()
  answers.getDashboard = { data: { accountId: 1, botsCount: 3 } }
  await wizard.submit()
  await flushPromises()
  expect(wizard.isLimitReached.value).toBe(true)
  expect(wizard.canCreate.value).toBe(false)
})
