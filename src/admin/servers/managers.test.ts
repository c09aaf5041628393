import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import type { Unsaved } from '@/shared/forms/mayDiscard'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { RowAction } from '@/ui/RowActions.vue'
import OrderManagersPage from './orders/OrderManagersPage.vue'
import TraderManagersPage from './traders/TraderManagersPage.vue'
import type { OrderingProps } from './widgets/serverOrder'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
})
afterEach(() => void vi.useRealTimers())

const slot = { template: '<div><slot /></div>' }
const list = {
  props: ['servers'],
  template: '<div><slot v-for="server in servers" :server="server" /></div>',
}
const stubs = {
  QPage: slot,
  QBtn: { template: '<button />' },
  PageHeader: slot,
  ServerList: list,
  ServerCard: { name: 'ServerCard', props: ['server', 'actions'], template: '<div><slot name="after" /></div>' },
  DeployDialog: {
    name: 'DeployDialog',
    props: ['modelValue', 'failure', 'server'],
    emits: ['deploy'],
    template: '<i />',
  },
  FormDialog: { name: 'FormDialog', props: ['draft'], emits: ['submit'], template: '<div><slot /></div>' },
  QIcon: true,
  FactList: true,
  IconButton: true,
  LoadState: slot,
  QInput: { name: 'QInput', template: '<i />' },
  FieldSet: { name: 'FieldSet', props: ['modelValue'], emits: ['update:modelValue'], template: '<i />' },
  SearchSelect: { name: 'SearchSelect', emits: ['update:modelValue'], template: '<i />' },
}

const running = { id: 70, name: 'vps', status: 'running' }

/**
 * Opens a page. `given` holds the service's answers by method; without one for `list`, there is always the same
 * machine.
 */
async function open(page: Component, given: Record<string, unknown> = {}) {
  const answers: Record<string, unknown> = {
    list: { data: [{ id: 7, name: 'one', cloud_instance: running }] },
    ...given,
  }
  const sent = fakeService(({ body }) => {
    const method = isRecord(body) ? String(body.method) : ''
    return answers[method] ?? {}
  })
  const wrapper = mount(page, { global: { plugins: [createPinia()], stubs } })
  await flushPromises()
  const press = async (name: string, place = 0) => {
    const actions: RowAction[] = wrapper.findAllComponents({ name: 'ServerCard' })[place]?.props('actions') ?? []
    const action = actions.find((one) => one.name.startsWith(name))
    if (!action) throw new Error(`${name} is not among ${actions.map((one) => one.name).join(', ')}`)
    action.run?.()
    await flushPromises()
  }
  const asked = (method: string) =>
    sent.map(({ body }) => body).filter((body) => isRecord(body) && body.method === method)
  return { wrapper, answers, press, asked }
}
const told = () => vi.mocked(notify).mock.calls.map(([, text]) => text)

it.each([
  ['order managers', OrderManagersPage, { brokerId: 1, accountId: 0 }],
  ['trader managers', TraderManagersPage, { priority: 0, chosen: { bot: [], user: [], plan: [], demate_account: [] } }],
])('buys no second server for %s while it is unknown whether the first was ordered', async (_, page, more) => {
  const { wrapper, answers, asked } = await open(page, { cloudDeploy: new Refusal(504) })
  await wrapper.get('button').trigger('click')
  const dialog = wrapper.getComponent(stubs.DeployDialog)
  const deploy = async () => {
    dialog.vm.$emit('deploy', { name: 'new', provider: 'vultr', region: 'bom', size: 'small', ...more })
    await flushPromises()
  }
  answers.list = new Refusal(500)
  await deploy()
  expect(dialog.props('failure')).toMatchObject({ text: expect.stringContaining('may have been done') })
  await deploy()
  expect(asked('cloudDeploy')).toHaveLength(1)
  answers.list = { data: [] }
  await deploy()
  expect(asked('cloudDeploy')).toHaveLength(1)
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  await deploy()
  expect(asked('cloudDeploy')).toHaveLength(1)
  await deploy()
  expect(vi.mocked(confirmAction).mock.lastCall?.[0].title).toBe('Make another one?')
  expect(asked('cloudDeploy')).toHaveLength(2)
  expect(asked('cloudDeploy')[0]).not.toHaveProperty('allocations')
})

it('keeps the server that was chosen while the list was still loading', async () => {
  const list = deferred<unknown>()
  const offers = { regions: { bom: 'Mumbai' }, sizes: { small: 'Small' } }
  const providers = ['vultr', 'other'].map((id) => ({ id, name: id, ...offers }))
  const { wrapper } = await open(TraderManagersPage, { list: list.promise, cloudProviders: { providers } })
  await wrapper.get('button').trigger('click')
  await flushPromises()
  const { choice }: OrderingProps['server'] = wrapper.getComponent(stubs.DeployDialog).props('server')
  choice.value = { provider: 'other', region: 'bom', size: 'small' }
  list.resolve({ data: [] })
  await flushPromises()
  expect(choice.value.provider).toBe('other')
})

it('gives an edited order manager neither its former account nor its former token back', async () => {
  const manager = { id: 7, name: 'one', static_ip: '203.0.113.9', deployment_type: 'vps', demate_accounts_model_id: 4 }
  const list = (account: number, auth_token: string) => ({
    data: [{ ...manager, demate_accounts_model_id: account, config: { port: 9000, auth_token } }],
  })
  const { wrapper, press, asked, answers } = await open(OrderManagersPage, { list: list(4, 'old') })
  await press('Edit')
  answers.list = list(5, 'new')
  wrapper.getComponent({ name: 'FieldSet' }).vm.$emit('update:modelValue', { name: 'two' })
  wrapper.getComponent(stubs.FormDialog).vm.$emit('submit')
  await flushPromises()
  expect(asked('update')).toMatchObject([
    { id: 7, name: 'two', demate_accounts_model_id: 5, config: { port: 9000, auth_token: 'new' } },
  ])
})

it('names both accounts before it replaces one that somebody else has linked meanwhile', async () => {
  const manager = { id: 7, name: 'one', static_ip: '203.0.113.9', deployment_type: 'vps' }
  const linked = { demate_accounts_model_id: 5, demate_account: { name: 'Upstox', user: { name: 'Meera' } } }
  const accounts = { data: { data: [{ id: 6, name: 'Zerodha', user_name: 'Ravi' }] } }
  const { wrapper, press, asked, answers } = await open(OrderManagersPage, {
    list: { data: [manager] },
    demateAccountList: accounts,
  })
  const submit = async () => {
    wrapper.getComponent(stubs.FormDialog).vm.$emit('submit')
    await flushPromises()
  }
  await press('Assign')
  wrapper.getComponent(stubs.SearchSelect).vm.$emit('update:modelValue', 6)
  answers.list = { data: [{ ...manager, ...linked }] }
  vi.mocked(confirmAction).mockResolvedValue(false)
  await submit()
  expect(vi.mocked(confirmAction).mock.lastCall?.[0].message).toMatch(
    /"one" was linked to Upstox \(Meera\).*Zerodha \(Ravi\)/,
  )
  expect(asked('update')).toEqual([])
  vi.mocked(confirmAction).mockResolvedValue(true)
  await submit()
  expect(asked('update')).toEqual([{ method: 'update', id: 7, demate_accounts_model_id: 6 }])

  // The form for all of a machine's settings asks as well, but only where the account was changed in it.
  answers.list = { data: [manager] }
  const edited = await open(OrderManagersPage, { list: { data: [manager] } })
  await edited.press('Edit')
  edited.answers.list = { data: [{ ...manager, ...linked }] }
  const enter = async (fields: object) => {
    edited.wrapper.getComponent(stubs.FieldSet).vm.$emit('update:modelValue', fields)
    vi.mocked(confirmAction).mockClear().mockResolvedValue(false)
    edited.wrapper.getComponent(stubs.FormDialog).vm.$emit('submit')
    await flushPromises()
    return vi.mocked(confirmAction).mock.calls.length
  }
  expect(await enter({ accountId: 6 })).toBe(1)
  expect(edited.asked('update')).toEqual([])
  expect(await enter({ accountId: null, name: 'two' })).toBe(0)
  expect(edited.asked('update')).toMatchObject([{ name: 'two', demate_accounts_model_id: 5 }])
})

it.each([
  [{ success: false, message: 'No quota' }, 'No quota'],
  [{ instance: null }, 'Deployment failed'],
])('says when an order manager was not deployed: %j', async (data, text) => {
  const { wrapper } = await open(OrderManagersPage, { cloudDeploy: { data } })
  await wrapper.get('button').trigger('click')
  wrapper.getComponent(stubs.DeployDialog).vm.$emit('deploy', { name: 'new' })
  await flushPromises()
  expect(told()).toEqual([text])
  expect(wrapper.getComponent(stubs.DeployDialog).props('modelValue')).toBe(true)
})

it('watches a new order manager, loads the list and says where it runs', async () => {
  const { wrapper, answers, asked } = await open(OrderManagersPage, {
    cloudDeploy: { data: { success: true, instance: { id: 71, status: 'provisioning' } } },
    cloudStatus: { data: { cloud_instance: { id: 71, status: 'provisioning' } } },
  })
  await wrapper.get('button').trigger('click')
  const order = { name: 'new', provider: 'vultr', region: 'bom', size: 'small', brokerId: 1, accountId: null }
  wrapper.getComponent(stubs.DeployDialog).vm.$emit('deploy', order)
  await flushPromises()
  const lists = asked('list').length
  await vi.advanceTimersByTimeAsync(5_000)
  answers.cloudStatus = {
    data: { cloud_instance: { id: 71, name: 'new', status: 'running', ip_address: '203.0.113.9' } },
  }
  await vi.advanceTimersByTimeAsync(5_000)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(asked('cloudStatus')).toEqual(Array(2).fill({ method: 'cloudStatus', cloud_instance_id: 71 }))
  expect(asked('list')).toHaveLength(lists + 1)
  expect(told().at(-1)).toBe('Instance "new" is now running at 203.0.113.9')
})

it.each([
  [{ data: { success: true, latency_ms: 12, status_code: 200 } }, 'Healthy — 12ms (200)'],
  [{ data: { success: false, error: '' } }, 'Unreachable'],
  [{ success: false, error: 'Connection refused' }, 'Connection refused'],
  [new Refusal(500), 'Request failed'],
])('shows what a health check has found: %j', async (healthCheck, text) => {
  const { wrapper, press } = await open(OrderManagersPage, { healthCheck })
  await press('Health Check')
  expect(wrapper.getComponent({ name: 'ServerCard' }).text()).toBe(text)
})

it('terminates the server that the question named, and says when that failed', async () => {
  const { press, asked, answers } = await open(OrderManagersPage, { cloudDestroy: new Refusal(503) })
  vi.mocked(confirmAction).mockImplementationOnce(async ({ message }) => {
    answers.list = { data: [{ id: 8, name: 'two', cloud_instance: running }] }
    return message.includes('"vps"')
  })
  await press('Terminate')
  expect(asked('cloudDestroy')).toEqual([{ method: 'cloudDestroy', order_manager_id: 7 }])
  expect(told()).toEqual(['Terminating cloud instance...', 'Failed to terminate cloud instance'])
})

it.each([
  ['order manager', OrderManagersPage],
  ['trader manager', TraderManagersPage],
])('shows that somebody else has terminated a(n) %s already', async (_, page) => {
  const { wrapper, press, answers } = await open(page, { cloudDestroy: new Refusal(404, { message: 'Not found' }) })
  answers.list = { data: [] }
  await press('Terminate')
  expect(wrapper.findAllComponents({ name: 'ServerCard' })).toEqual([])
})

it('saves an environment file to the machine that it was read from', async () => {
  const list = { data: [7, 8].map((id) => ({ id, name: `tm-${id}` })) }
  const { wrapper, press, asked, answers } = await open(TraderManagersPage, { list, viewEnv: { content: 'OF=7' } })
  await press('View/Edit .env')
  answers.viewEnv = { content: 'OF=8' }
  await press('View/Edit .env', 1)
  wrapper.getComponent({ name: 'FormDialog' }).vm.$emit('submit')
  await flushPromises()
  expect(asked('updateEnv')).toEqual([{ method: 'updateEnv', id: 8, content: 'OF=8' }])
})

it.each<[string, unknown, boolean, string[]]>([
  ['is still the one that was opened', { content: 'A=1' }, true, ['A=2']],
  ['holds the same text by now', { content: 'A=2' }, true, ['A=2']],
  ['was changed by somebody else, who is to win', { content: 'B=1' }, false, []],
  ['was changed by somebody else, whose text is to go', { content: 'B=1' }, true, ['A=2']],
  ['can not be read', new Refusal(503, { message: 'No answer from the server' }), true, []],
])('replaces no environment file unseen: it %s', async (_, present, agrees, saved) => {
  const { wrapper, press, asked, answers } = await open(TraderManagersPage, { viewEnv: { content: 'A=1' } })
  await press('View/Edit .env')
  const dialog = wrapper.getComponent(stubs.FormDialog)
  dialog.getComponent(stubs.QInput).vm.$emit('update:modelValue', 'A=2')
  answers.viewEnv = present
  vi.mocked(confirmAction).mockResolvedValue(agrees)
  dialog.vm.$emit('submit')
  await flushPromises()
  const isOthers = JSON.stringify(present).includes('B=1')
  expect(vi.mocked(confirmAction).mock.calls.map(([{ title }]) => title)).toEqual(
    isOthers ? ['Replace the newer file?'] : [],
  )
  expect(asked('updateEnv')).toEqual(saved.map((content) => ({ method: 'updateEnv', id: 7, content })))
  expect(dialog.getComponent(stubs.QInput).attributes('modelvalue')).toBe('A=2')
})

it('treats an edited environment file as unsaved, and forgets the checked token once it is saved', async () => {
  const synced = { synced: true, expected_token: 'abcd1234wxyz', env_token: 'abcd1234wxyz' }
  const { wrapper, press } = await open(TraderManagersPage, { checkAuthTokenSync: synced, viewEnv: { content: 'A=1' } })
  await press('Check auth token sync')
  await press('View/Edit .env')
  const dialog = wrapper.getComponent(stubs.FormDialog)
  const { isWritten }: Unsaved = dialog.props('draft')
  expect(isWritten.value).toBe(false)
  dialog.getComponent(stubs.QInput).vm.$emit('update:modelValue', 'A=2')
  expect(isWritten.value).toBe(true)
  dialog.vm.$emit('submit')
  await flushPromises()
  expect(isWritten.value).toBe(false)
  await press('Check auth token sync')
})

it("offers what a trader manager's server can do, and reloads once the list can show the effect", async () => {
  const { wrapper, press, asked, answers } = await open(TraderManagersPage, { cloudRestart: new Refusal(503) })
  await press('Reboot')
  expect(told()).toEqual(['Reboot failed.'])

  answers.list = { data: [{ id: 7, name: 'one', cloud_instance: { ...running, status: 'stopped' } }] }
  await press('Stop')
  const lists = asked('list').length
  await vi.advanceTimersByTimeAsync(5_000)
  expect(asked('list').length).toBeGreaterThan(lists)
  await press('Start')
  const before = asked('list').length
  wrapper.unmount()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(asked('list')).toHaveLength(before)
})

it('checks a token first and mends it at the second press', async () => {
  const differing = { success: true, synced: false, expected_token: 'abcd1234wxyz', env_token: 'short' }
  const { wrapper, press, asked, answers } = await open(TraderManagersPage, {
    checkAuthTokenSync: differing,
    syncAuthToken: new Refusal(422),
  })
  const card = () => wrapper.getComponent({ name: 'ServerCard' }).text()
  await press('Check auth token sync')
  expect(card()).toBe('Auth token mismatchHub:abcd****wxyzEnv:*****')
  await press('Auth token mismatch')
  expect(card()).toContain('Auth token mismatch')

  delete answers.syncAuthToken
  await press('Auth token mismatch')
  expect([asked('syncAuthToken'), asked('checkAuthTokenSync')].map(({ length }) => length)).toEqual([2, 1])
  expect(card()).toContain('Auth token synced')

  answers.checkAuthTokenSync = { success: false, synced: true, message: 'No answer from the server' }
  await press('Auth token synced')
  expect(card()).toBe('')
  expect(told().at(-1)).toBe('No answer from the server')
})
