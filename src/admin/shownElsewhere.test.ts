import { enableAutoUnmount, flushPromises, shallowMount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, type Component } from 'vue'
import { useList } from '@/shared/loads/useList'
import { useLoad } from '@/shared/loads/useLoad'
import { confirmAction } from '@/shared/steps/confirmAction'
import { showAnew } from '@/shared/steps/shownRecords'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { TradeAnalysis } from '@/types/analyses'
import type { UserRecord } from '@/types/user'
import { useAnalysisRun } from './analyses/useAnalysisRun'
import StaffPlansListPage from './investments/list/StaffPlansListPage.vue'
import { usePlanSteps } from './investments/planSteps'
import NotificationsAdminPage from './notifications/NotificationsAdminPage.vue'
import PlanUpgradeRequestsPage from './plans/requests/PlanUpgradeRequestsPage.vue'
import { useOrderManagerActions } from './servers/orders/useOrderManagerActions'
import { useDeploy } from './servers/traders/useDeploy'
import { useServerActions } from './servers/traders/useServerActions'
import { useUserActions } from './users/list/useUserActions'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
vi.mock('vue-router', () => ({ useRouter: vi.fn() }))
enableAutoUnmount(afterEach)

const screen = (setup: () => void) =>
  defineComponent(() => {
    setup()
    return () => null
  })
const slot = { template: '<div><slot /></div>' }
const open = (page: Component) =>
  shallowMount(page, {
    global: {
      plugins: [createPinia()],
      stubs: { QPage: slot, QSelect: true, QIcon: true, QBtn: true, RouterLink: true },
    },
  })

const fetchRows = () => fetch('/rows').then(() => [])
const plans = screen(() => usePlanSteps(useLoad(fetchRows, { initial: [] }).load))
const managers = screen(() => useOrderManagerActions(useLoad(fetchRows, { initial: [] }), vi.fn(), vi.fn()))
const traders = screen(() => {
  const { load } = useLoad(fetchRows, { initial: [] })
  useServerActions(load, vi.fn())
  useDeploy(load, vi.fn())
})
const users = screen(() => {
  useUserActions(useList<UserRecord, object, { data: UserRecord[] }>(async () => ({ data: await fetchRows() })))
})

it.each<[string, Component]>([
  ['investment plan', plans],
  ['order manager', managers],
  ['trader manager', traders],
  ['new trader manager', traders],
  ['user', users],
  ['plan request', PlanUpgradeRequestsPage],
  ['notification', NotificationsAdminPage],
])('loads once what a step on another screen has changed of a(n) %s', async (record, page) => {
  const sent = fakeService(() => ({ data: [] }))
  const asked = vi.spyOn(globalThis, 'fetch').mockImplementation(() => Promise.resolve(new Response()))
  open(page)
  await flushPromises()
  const before = sent.length + asked.mock.calls.length
  expect(before).toBeGreaterThan(0)
  showAnew([`${record} 7`])
  await flushPromises()
  expect(sent.length + asked.mock.calls.length - before).toBe(1)
  asked.mockRestore()
})

it('shows the plans anew that were made or copied on a screen that has been left', async () => {
  const sent = fakeService(() => ({ data: {} }))
  open(StaffPlansListPage)
  await flushPromises()
  const loads = () => sent.filter(({ path }) => path.endsWith('/admin/investment-plans')).length
  expect(loads()).toBe(1)
  showAnew(['new investment plan'])
  await flushPromises()
  showAnew(['copy of investment plan 7'])
  await flushPromises()
  expect(loads()).toBe(3)
})

it('leaves who reads an older page of analyses there, and still asks before a second one is paid for', async () => {
  const KIND = 'trade-ai-analysis'
  let status = 'completed'
  let isListDown = false
  const sent = fakeService(({ verb }) =>
    isListDown && verb === 'get' ? new Refusal(503) : { data: [{ id: 9, status }] },
  )
  const pages: number[] = []
  let order: () => Promise<boolean> = () => Promise.reject(new Error('The screen did not open'))
  let read: (page: number) => Promise<boolean> = () => Promise.resolve(false)
  open(
    screen(() => {
      const list = useList<TradeAnalysis, object, { data: TradeAnalysis[]; meta: object }>(({ page }) => {
        pages.push(page)
        const data = [{ id: page, status: page === 1 ? status : 'completed' }]
        return Promise.resolve({ data, meta: { current_page: page, last_page: 3, total: 30 } })
      })
      const showNewest = () => list.show({ page: 1 })
      useAnalysisRun(KIND, list, showNewest)
      const { run } = useAnalysisRun(KIND, list, showNewest)
      order = () => run({})
      read = (page) => list.show({ page })
    }),
  )
  await read(3)
  status = 'processing'
  showAnew([`${KIND}`])
  await flushPromises()
  expect(pages).toEqual([1, 3, 3])

  vi.mocked(confirmAction).mockResolvedValue(false)
  await order()
  expect(confirmAction).toHaveBeenCalledWith(expect.objectContaining({ title: 'Run another one?' }))
  const orders = () => sent.filter(({ verb }) => verb === 'post')
  expect(orders()).toEqual([])

  isListDown = true
  await order()
  expect(orders()).toHaveLength(1)
})
