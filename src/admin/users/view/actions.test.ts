import { enableAutoUnmount, flushPromises, mount, type ComponentMountingOptions } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import QuickAssignDialog from '@/admin/plans/management/QuickAssignDialog.vue'
import { useServerChoice } from '@/admin/servers/widgets/useServerChoice'
import { endSession } from '@/shared/loads/sessionGuard'
import { tellStepUndone } from '@/shared/steps/endedSession'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import UserPlanDialog from '../list/UserPlanDialog.vue'
import CreditDialog from './CreditDialog.vue'
import DeleteByDateDialog from './DeleteByDateDialog.vue'
import DeployDialog from './DeployDialog.vue'
import FundsPanel from './FundsPanel.vue'
import PasswordDialog from './PasswordDialog.vue'
import ResetTodayDialog from './ResetTodayDialog.vue'
import UserBots from './UserBots.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/endedSession')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})

const none = { template: '<i />' }
const field = {
  props: ['modelValue', 'prefix', 'options'],
  template: '<input @change="$emit(`update:modelValue`, $event.target.value)" />',
}
const components = {
  QInput: field,
  QSelect: field,
  QBtn: { template: '<button />' },
  QIcon: none,
  QSpinner: none,
  QSkeleton: none,
  QSeparator: none,
}
/** Dialogs are drawn without their overlay. */
const stubs = {
  FormDialog: {
    name: 'FormDialog',
    props: ['canSave'],
    emits: ['submit'],
    template: '<form @submit.prevent="$emit(`submit`)"><slot /></form>',
  },
  BotCardCompact: { name: 'BotCard', props: ['onToggleStatus', 'onToggleLive', 'onToggleSafeMode'], template: '<i />' },
  RouterLink: none,
}

const user = { id: 11, name: 'Meera', email: 'meera@orvixbot.example', demateAccounts: [{ id: 5, name: '' }] }
const view = { user, bots: [{ id: 1, name: 'One' }, { id: 2 }, { id: 3 }] }

/** Opens a part of the screen. Each request gets the next of the answers; the last one is given again and again. */
function open(part: Component, props: object, ...answers: unknown[]) {
  const reload = vi.fn().mockResolvedValue(true)
  const sent = fakeService(() => (answers.length > 1 ? answers.shift() : answers[0]))
  const options: ComponentMountingOptions<Component> = {
    props: { modelValue: true, user, view, reload, ...props },
    global: { plugins: [createPinia()], components, stubs },
  }
  const wrapper = mount(part, options)
  const submit = async () => {
    await wrapper.get('form').trigger('submit')
    await flushPromises()
  }
  const isOpen = () => !wrapper.emitted('update:modelValue')
  return { wrapper, reload, submit, isOpen, bodies: () => sent.map(({ body }) => body) }
}
const deleted = (deletedCount: number) => ({ data: { deletedCount } })

it('resets today’s trades bot after bot, and tells how far it came', async () => {
  const all = open(ResetTodayDialog, {}, deleted(2), { data: {} }, deleted(5))
  await all.submit()
  expect(notify).toHaveBeenCalledWith('positive', "Reset today's trades for 3 bot(s). 7 trades deleted.")
  expect(all.bodies()).toEqual(
    [1, 2, 3].map((botId) => ({ method: 'resetUserBotTrades', data: { botId, resetType: 'today' } })),
  )
  expect(all.isOpen()).toBe(false)
  expect(all.reload.mock.calls.length).toBe(1)

  const broken = open(ResetTodayDialog, {}, deleted(2), deleted(1), new Refusal(503))
  await broken.submit()
  expect(notify).toHaveBeenLastCalledWith('negative', 'Failed to reset trades after 2 of 3 bots. 3 trades deleted.')
  expect(broken.isOpen()).toBe(true)
  expect(broken.reload.mock.calls.length).toBe(1)

  const lost = open(ResetTodayDialog, {}, deleted(2), new Refusal(504))
  await lost.submit()
  const text = 'No answer after 1 of 3 bots. 2 trades deleted. The next bot may have been reset all the same.'
  expect(notify).toHaveBeenLastCalledWith('warning', text)
  expect(lost.bodies().length).toBe(2)
  expect(lost.reload.mock.calls.length).toBe(1)

  const none = open(ResetTodayDialog, {}, new Refusal(503))
  await none.submit()
  expect(none.bodies()).toHaveLength(1)
  expect(notify).toHaveBeenLastCalledWith('negative', 'Failed to reset trades')
})

it('resets no further bot once the session has ended, and says so', async () => {
  const answer = deferred<unknown>()
  const { submit, bodies } = open(ResetTodayDialog, {}, answer.promise)
  await submit()
  endSession()
  answer.resolve(deleted(2))
  await flushPromises()
  expect(bodies()).toHaveLength(1)
  expect(tellStepUndone).toHaveBeenCalledExactlyOnceWith(true)
})

it.each([
  ['', '', false],
  ['2026-03-10', '', true],
  ['2026-03-10', '2026-03-12', true],
  ['2026-03-10', '2026-03-09', false],
  ['0026-03-10', '', false],
  ['0026-03-10', '2026-03-12', false],
])('may delete from "%s" to "%s": %s', async (start, end, expected) => {
  const { wrapper } = open(DeleteByDateDialog, {})
  const [from, to] = wrapper.findAll('input')
  await from?.setValue(start)
  await to?.setValue(end)
  expect(wrapper.getComponent({ name: 'FormDialog' }).props('canSave')).toBe(expected)
})

it.each([
  ['bots to delete trades of', DeleteByDateDialog, {}],
  ['accounts to deploy for', DeployDialog, { server: useServerChoice(vi.fn(), { lastRegion: 'bom' }), held: [] }],
])('tells %s apart that have the same name', (_, dialog, props) => {
  const named = [5, 6, 7].map((id) => ({ id, name: id === 7 ? 'Other' : 'Same' }))
  const one = { ...user, demateAccounts: named }
  const { wrapper } = open(dialog, { user: one, view: { user: one, bots: named }, ...props })
  const labels = wrapper
    .findAllComponents(field)
    .flatMap((select): { label: string }[] => select.props('options') ?? [])
    .map(({ label }) => label)
  expect(labels).toEqual(['Same (#5)', 'Same (#6)', 'Other'])
})

it('deletes the trades of all bots on one day unless told more', async () => {
  const { wrapper, submit, bodies } = open(DeleteByDateDialog, {}, { data: { message: '4 trades deleted' } })
  await wrapper.get('input').setValue('2026-03-10')
  await submit()
  expect(bodies()).toEqual([
    { method: 'deleteUserBotTradesByDate', data: { userId: 11, botIds: null, startDate: '2026-03-10' } },
  ])
  expect(notify).toHaveBeenCalledWith('positive', '4 trades deleted')

  const some = open(DeleteByDateDialog, {}, { success: true })
  await some.wrapper.get('input').setValue('2026-03-10')
  some.wrapper.findAllComponents(field).at(-1)?.vm.$emit('update:modelValue', [2])
  await some.submit()
  expect(some.bodies()).toMatchObject([{ data: { botIds: [2] } }])
})

it.each([
  ['', false],
  ['0', false],
  ['-5', false],
  ['0.001', true],
])('credits a wallet with %j: %s', async (amount, isSent) => {
  const { wrapper, submit, bodies } = open(CreditDialog, {}, { success: true })
  await wrapper.get('input').setValue(amount)
  await submit()
  const request = { method: 'addUserMainWalletBalance', data: { userId: 11, amount: Number(amount) } }
  expect(bodies()).toEqual(isSent ? [request] : [])
  if (!isSent) expect(notify).toHaveBeenCalledExactlyOnceWith('warning', 'Enter a valid amount')
})

it('does not credit twice what may have been credited already', async () => {
  const { wrapper, submit, bodies, reload } = open(CreditDialog, {}, new Refusal(504))
  reload.mockResolvedValue(false)
  await wrapper.get('input').setValue('100')
  await submit()
  await submit()
  expect(bodies()).toHaveLength(1)
  expect(reload).toHaveBeenCalledTimes(2)
})

const other = { user: { ...user, id: 12 } }
const offered = { ...other, plans: [{ id: 3, name: 'Pro', cost: 2_499 }], loading: false, failed: null }
it.each([
  ['credit', CreditDialog, other],
  ['plan from the list', UserPlanDialog, offered],
  ['plan by number', QuickAssignDialog, offered],
])(
  'loads what there is by now after each try to give a %s, and leaves the form open only for a refused one',
  async (_, dialog, props) => {
    const { wrapper, submit, isOpen, reload } = open(
      dialog,
      props,
      new Refusal(422, { message: 'No.' }),
      new Refusal(504),
    )
    for (const input of wrapper.findAll('input')) await input.setValue('3')
    await submit()
    expect(isOpen()).toBe(true)
    expect(reload.mock.calls.length).toBe(1)
    await submit()
    expect(isOpen()).toBe(false)
    expect(reload.mock.calls.length).toBe(2)
  },
)

it.each([
  [0, { success: true }],
  [2, { data: { revoked_sessions: 2 } }],
  [3, { data: { data: { revoked_sessions: 3 } } }],
])('makes a password that can be read and typed, and says that it ended %d sessions', async (count, answer) => {
  const { wrapper, submit, bodies } = open(PasswordDialog, {}, answer)
  await wrapper.get('.generator button').trigger('click')
  await submit()
  const [{ data }] = bodies() as [{ data: Record<string, string> }]
  expect(data.password).toMatch(/^[A-HJ-NP-Za-km-z2-9!@#$%]{16}$/)
  expect(data.password_confirmation).toBe(data.password)
  expect(notify).toHaveBeenCalledWith('positive', `Password reset. ${count} session(s) signed out.`)
})

it('keeps the funds that it has found when the next look-up fails', async () => {
  const found = { data: { funds: { available: 1234.5 } } }
  const { wrapper } = open(
    FundsPanel,
    { userId: 11 },
    found,
    { data: { error: true } },
    { data: { error: true, message: 'No token' } },
    new Refusal(500, { message: 'Boom' }),
  )
  await flushPromises()
  for (const text of ['Failed to fetch funds', 'No token', 'Failed to fetch funds']) {
    await wrapper.get('button').trigger('click')
    await flushPromises()
    expect(notify).toHaveBeenLastCalledWith('negative', text)
    expect(wrapper.text()).toContain('₹1,234.5')
  }
})

it.each([
  ['onToggleStatus', true, { status: false }, 'Bot deactivated successfully'],
  ['onToggleLive', false, { isLive: true }, 'Bot switched to live successfully'],
  ['onToggleSafeMode', true, { hasPauseNewLotAdd: true }, 'Safe mode disabled successfully'],
  ['onToggleSafeMode', false, { hasPauseNewLotAdd: false }, 'Safe mode enabled successfully'],
] as const)('turns a bot’s switch round: %s from %s', async (event, current, botData, notice) => {
  const { wrapper, bodies, reload } = open(UserBots, { bots: view.bots }, { success: true })
  const toggle = wrapper.getComponent({ name: 'BotCard' }).props(event) as (id: number, current: boolean) => void
  toggle(1, current)
  await flushPromises()
  expect(bodies()).toEqual([{ method: 'updateUserBot', data: { botId: 1, botData } }])
  expect(notify).toHaveBeenCalledExactlyOnceWith('positive', notice)
  expect(reload).toHaveBeenCalledOnce()
})

it('orders a server for the first account, and says nothing of an answer that says nothing', async () => {
  const choice = { provider: 'vultr', region: 'bom', size: 'small' }
  const server = useServerChoice(vi.fn(), { lastRegion: 'bom' })
  server.choice.value = choice
  const { wrapper, submit, isOpen, bodies } = open(
    DeployDialog,
    { server, held: [] },
    {},
    { data: { success: true, instance: { id: 9 } } },
  )
  await submit()
  expect(isOpen()).toBe(true)
  expect(vi.mocked(notify).mock.calls).toEqual([])
  await submit()
  expect(bodies().at(-1)).toEqual({
    method: 'cloudDeploy',
    name: 'om-user-11',
    ...choice,
    user_id: 11,
    demate_accounts_model_id: 5,
  })
  expect(wrapper.emitted('deployed')).toEqual([
    [{ ...choice, cloudInstanceId: 9, name: 'om-user-11', status: 'provisioning' }],
  ])
  expect(isOpen()).toBe(false)
})
