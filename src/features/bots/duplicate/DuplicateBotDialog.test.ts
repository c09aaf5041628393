import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { forgetDrafts } from '@/shared/forms/keptDrafts'
import { endSession } from '@/shared/loads/sessionGuard'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { useBotListStore } from '@/stores/botListStore'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import DuplicateBotDialog from './DuplicateBotDialog.vue'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))

const FormDialog = {
  props: ['canSave'],
  emits: ['submit'],
  template: '<form @submit.prevent="$emit(\'submit\')"><slot /><button :disabled="!canSave" /></form>',
}
const stubs = { FormDialog, QInput: true, RouterLink: { template: '<a><slot /></a>' } }

/** Opens the dialog for bot 7 of two, on a plan for `maxBotLimit` bots. */
async function open(maxBotLimit: number, duplicate: unknown = {}) {
  const answers: Record<string, unknown> = {
    getPlan: { data: { planName: 'Pro', maxBotLimit } },
    duplicateBot: duplicate,
    botList: {
      data: [
        { id: 7, name: 'Scalper' },
        { id: 8, name: 'scalper (copy)' },
      ],
    },
  }
  const sent = fakeService(({ body }) => answers[(body as { method: string }).method] ?? { data: [] })
  // The list on the screen may be filtered down to one of the two bots.
  useBotListStore().items = [{ id: 7, name: 'Scalper' }]
  const props = { modelValue: true, botId: 7, botName: 'Scalper', currentBotCount: 2 }
  const dialog = mount(DuplicateBotDialog, { props, global: { stubs } })
  const isOpenToSave = () => !('disabled' in dialog.get('button').attributes())
  const duplicates = () => sent.filter(({ body }: SentRequest) => JSON.stringify(body).includes('duplicateBot'))
  return { dialog, isOpenToSave, duplicates }
}

beforeEach(() => {
  endSession()
  forgetDrafts()
  setActivePinia(createPinia())
  vi.mocked(notify).mockClear()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(console, 'log').mockReturnValue()
})

it('copies a bot under a free name once the plan is known to have room', async () => {
  const { dialog, isOpenToSave, duplicates } = await open(5, { data: { id: 9 } })
  await dialog.get('form').trigger('submit')
  expect(isOpenToSave()).toBe(false)
  expect(duplicates()).toEqual([])
  await flushPromises()
  expect(isOpenToSave()).toBe(true)
  expect(dialog.text()).toContain('Pro · up to 5 bots')

  await dialog.get('form').trigger('submit')
  await dialog.get('form').trigger('submit')
  await flushPromises()
  expect(duplicates().map(({ body }) => body)).toEqual([
    { method: 'duplicateBot', data: { botId: 7, name: 'Scalper (Copy 2)' } },
  ])
  expect(dialog.emitted()).toMatchObject({ 'update:modelValue': [[false]], duplicated: [[9]] })
})

it('offers an upgrade instead of a copy when the plan is full', async () => {
  const { dialog, isOpenToSave, duplicates } = await open(2)
  await flushPromises()
  expect(dialog.text()).toContain('Bot limit reached (2/2). Upgrade your plan to add more bots.')
  await dialog.get('form').trigger('submit')
  expect(isOpenToSave()).toBe(false)
  expect(duplicates()).toEqual([])
})

it.each([
  [403, { code: 'BOT_LIMIT_REACHED' }, 'Bot limit reached. Upgrade your plan to add more bots. View plans'],
  [
    422,
    { errors: { plan_limit: ['2 lots at most.', '5 orders at most.'] } },
    "This bot's configuration exceeds your plan limits: 2 lots at most.5 orders at most.",
  ],
  [422, { message: 'No.', errors: { name: ['Too short.'], id: ['Unknown.'] } }, 'Too short. Unknown.'],
  [422, {}, 'Failed to duplicate bot.'],
  [500, { success: false, message: 'Out of order' }, null],
])('shows why the service refused with %i %j', async (status, body, text) => {
  const { dialog } = await open(5, new Refusal(status, body))
  await flushPromises()
  await dialog.get('form').trigger('submit')
  await flushPromises()
  const alert = dialog.find('[role=alert]')
  expect(alert.exists() ? alert.text().replace(/\s+/g, ' ') : null).toBe(text)
  expect(vi.mocked(notify).mock.calls).toEqual(text ? [] : [['negative', 'Out of order']])
  expect(dialog.emitted('duplicated')).toBeUndefined()
})

it.each([
  ['no answer', new Refusal(504)],
  ['a fault', new Refusal(500)],
])('after %s, asks before a second copy, also when the dialog was closed and opened again', async (_, answer) => {
  vi.mocked(confirmAction).mockReset().mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  const { dialog, duplicates } = await open(5, answer)
  const submit = async () => {
    await flushPromises()
    await dialog.get('form').trigger('submit')
    await flushPromises()
    return duplicates().length
  }
  expect(await submit()).toBe(1)
  expect(dialog.get('[role=alert]').text()).toContain('may have been done all the same')
  await dialog.setProps({ modelValue: false })
  await dialog.setProps({ modelValue: true })
  expect(await submit()).toBe(1)
  expect(await submit()).toBe(2)
  expect(vi.mocked(confirmAction).mock.lastCall?.[0].title).toBe('Make another copy?')
})
