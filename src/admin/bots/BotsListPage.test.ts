import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { isRecord } from '@/shared/answers/rows'
import type { List } from '@/shared/loads/useList'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { AdminBotFilters, AdminBotRow } from '@/types/remote/admin/bots'
import type { RowAction } from '@/ui/RowActions.vue'
import BotsListPage from './BotsListPage.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
})

const stubs = {
  QIcon: true,
  QBtn: true,
  StatGrid: true,
  ListScreen: {
    props: ['list'],
    template: '<div><slot v-for="row in list.rows" name="actions" :row="row" /></div>',
  },
  RowActions: { name: 'RowActions', props: ['actions'], template: '<i />' },
}

const bot = (id: number, fields: Partial<AdminBotRow> = {}): AdminBotRow => ({ id, name: 'Swing', ...fields })

async function open(rows: AdminBotRow[], address = '/admin/bots') {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:any(.*)', component: { template: '' } }],
  })
  await router.push(address)
  const state: { rows: AdminBotRow[]; refused?: string } = { rows }
  const sent = fakeService(({ body }) => {
    const method = isRecord(body) ? String(body.method) : ''
    if (method === state.refused) return new Refusal(422, { message: 'No broker session' })
    if (method === 'adminBotsList') return { data: state.rows, meta: { total: state.rows.length } }
    return method === 'adminBotsSummary' ? { total: 1 } : { data: null }
  })
  const page = mount(BotsListPage, {
    global: { plugins: [createPinia(), router], stubs, mocks: { $q: { screen: {} } } },
  })
  await flushPromises()
  const list: List<AdminBotRow, AdminBotFilters> = page.getComponent(stubs.ListScreen).props('list')
  const actions = (place = 0): RowAction[] =>
    page.findAllComponents({ name: 'RowActions' })[place]?.props('actions') ?? []
  const press = async (name: string, place = 0) => {
    actions(place)
      .find((action) => action.name === name)
      ?.run?.()
    await flushPromises()
  }
  /** The bodies that were sent with this method since the last call. */
  const asked = (method: string) => {
    const bodies = sent.map(({ body }) => body).filter((body) => isRecord(body) && body.method === method)
    sent.splice(0)
    return bodies
  }
  return { list, state, asked, actions, press, router }
}

const told = () => vi.mocked(notify).mock.calls.map(([, text]) => text)

it('loads the bots that its address names, and the summary of the same bots', async () => {
  const plain = await open([])
  const usual = { method: 'adminBotsList', page: 1, per_page: 10, sortBy: 'id', sortOrder: 'desc' }
  expect(plain.asked('adminBotsList')).toEqual([usual])

  const address =
    '/admin/bots?status=false&userId=abc&sortBy=winRate&sortOrder=asc&perPage=25&page=3&for=today&includeLocked=true'
  const { list, asked, router } = await open([bot(1)], address)
  expect(asked('adminBotsList')).toEqual([
    { method: 'adminBotsList', page: 3, per_page: 25, sortBy: 'winRate', sortOrder: 'asc', statusFilter: 'false' },
  ])
  expect(router.currentRoute.value.query).toMatchObject({ status: 'false', page: '3' })
  expect(router.currentRoute.value.query).not.toHaveProperty('for')
  list.filter({ for: 'today', statusFilter: undefined })
  await flushPromises()
  expect(asked('adminBotsSummary')).toEqual([{ method: 'adminBotsSummary', for: 'today' }])
})

it.each<[string, Partial<AdminBotRow>, Partial<AdminBotRow>, string]>([
  ['Stop bot', { status: true }, { status: false }, 'Bot deactivated'],
  ['Start bot', {}, { status: true }, 'Bot activated'],
  ['Go live', {}, { isLive: true }, 'Switched to live mode'],
  ['Switch to paper', { isLive: true }, { isLive: false }, 'Switched to paper mode'],
  ['Enable safe mode', { status: true }, { hasPauseNewLotAdd: false }, 'Safe mode enabled'],
  ['Disable safe mode', { status: true, hasPauseNewLotAdd: false }, { hasPauseNewLotAdd: true }, 'Safe mode disabled'],
])('%s changes one setting of the bot and tells of it', async (name, fields, botData, notice) => {
  const { press, asked } = await open([bot(7, fields)])
  asked('')
  await press(name)
  expect(told()).toEqual([notice])
  expect(asked('updateUserBot')).toEqual([{ method: 'updateUserBot', data: { botId: 7, botData } }])
})

it('switches the bot that the question named, even if the list has changed since', async () => {
  let agree: (yes: boolean) => void = () => undefined
  vi.mocked(confirmAction).mockReturnValue(new Promise((resolve) => (agree = resolve)))
  const { list, state, press, asked } = await open([bot(7, { userName: 'Meera' })])
  await press('Go live')
  const message = 'Switch "Swing" to LIVE trading? (Bot #7 of Meera)'
  expect(confirmAction).toHaveBeenCalledWith(expect.objectContaining({ message }))
  state.rows = [bot(8), bot(7)]
  await list.load()
  state.refused = 'updateUserBot'
  agree(true)
  await flushPromises()
  expect(asked('updateUserBot')).toMatchObject([{ data: { botId: 7, botData: { isLive: true } } }])
  expect(told()).toEqual(['No broker session'])
})

it('offers the owner only where there is one, and impersonates nobody after an incomplete answer', async () => {
  const { actions, press } = await open([bot(1, { userId: null }), bot(2, { userId: 42 })])
  expect(actions(0).map(({ name }) => name)).toEqual(['Start bot', 'Go live', 'Open bot'])
  await press('Impersonate owner', 1)
  expect(confirmAction).toHaveBeenCalledWith({
    title: 'Impersonate User',
    escapable: false,
    message: 'Login as User #42?',
  })
  expect(told()).toEqual(['Failed to impersonate user'])
})

it('drops the rows of the former filters when the bots or the summary of the new ones could not be loaded', async () => {
  const { list, state } = await open([bot(1)])
  state.refused = 'adminBotsSummary'
  list.filter({ statusFilter: 'true' })
  expect(list.rows.length).toBe(1)
  expect(list.isFormer).toBe(true)
  await flushPromises()
  expect(list.rows.length).toBe(0)
  expect(list.failed).toBe('No broker session')
})
