import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { notify } from '@/shared/steps/notify'
import { fakeService } from '@/testing/fakeService'
import AddAllocation from './AddAllocation.vue'
import { findBots } from './findBots'
import { groupsOf } from './groups'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)

it('groups by kind in the order of the list, unknown kinds too', () => {
  const one = (id: number, allocatable_type: string) => ({ id, allocatable_type, allocatable_id: id })
  const groups = groupsOf([one(1, 'plan'), one(2, 'constructor'), one(3, 'bot'), one(4, 'plan')])
  expect(groups.map(({ label, icon, members }) => [label, icon, members.map(({ id }) => id)])).toEqual([
    ['Plans', 'verified', [1, 4]],
    ['constructor', 'link', [2]],
    ['Bots', 'smart_toy', [3]],
  ])
})

it('finds bots by digits of their id or by name, twenty at most, and asks for nothing without a text', async () => {
  const bots = Array.from({ length: 60 }, (_, id) => ({ id, name: id % 2 ? 'Swing 7' : 'Trend' }))
  const sent = fakeService(() => ({ data: bots }))
  expect(await findBots('')).toEqual([])
  expect(sent).toHaveLength(0)
  expect((await findBots('7')).slice(0, 2)).toEqual([
    { value: 1, label: '#1 — Swing 7' },
    { value: 3, label: '#3 — Swing 7' },
  ])
  expect(await findBots('trend')).toHaveLength(20)
})

it('assigns what is chosen in the open tab alone, all with one priority', async () => {
  const sent = fakeService(() => ({ data: [] }))
  const slot = { template: '<div><slot /></div>' }
  const reload = vi.fn().mockResolvedValue(true)
  const page = mount(AddAllocation, {
    props: { managerId: 4, reload },
    global: {
      stubs: {
        Panel: slot,
        TabPanel: slot,
        QInput: true,
        QBtn: { template: '<button />' },
        SegmentTabs: { name: 'Tabs', emits: ['update:modelValue'], template: '<i />' },
        SearchSelect: { name: 'Choice', props: ['modelValue'], emits: ['update:modelValue'], template: '<i />' },
        NumberField: { name: 'Priority', emits: ['update:modelValue'], template: '<i />' },
      },
    },
  })
  const set = async (name: string, value: unknown) => {
    page.getComponent({ name }).vm.$emit('update:modelValue', value)
    await flushPromises()
  }
  const add = async () => {
    await page.get('button').trigger('click')
    await flushPromises()
  }
  const entries = () =>
    sent.flatMap(({ body }) => (isRecord(body) && body.method === 'allocateEntities' ? [body.allocations] : []))

  await set('Tabs', 'user')
  await set('Choice', [1, 2])
  await set('Priority', 3)
  await set('Tabs', 'plan')
  await add()
  expect(entries()).toEqual([])
  expect(vi.mocked(notify).mock.lastCall).toEqual(['warning', 'Select at least one entity first.'])
  await set('Tabs', 'user')
  await set('Priority', NaN)
  await add()
  expect(entries()).toEqual([])
  expect(vi.mocked(notify).mock.lastCall).toEqual(['warning', 'Enter a number as the priority.'])
  await set('Priority', 3)
  await add()
  expect(entries()).toEqual([[1, 2].map((id) => ({ type: 'user', id, priority: 3 }))])
  expect(vi.mocked(notify).mock.lastCall).toEqual(['positive', 'user allocated.'])
  expect(page.getComponent({ name: 'Choice' }).props('modelValue')).toEqual([])
  expect(reload.mock.calls.length).toBe(1)
})
