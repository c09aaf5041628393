import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { fakeService, Refusal } from '@/testing/fakeService'
import { botsOfUsers, dateRangeOf, deleteTradesAndBotData, fetchBots } from './dataDeletion'
import MaintenanceDialog from './MaintenanceDialog.vue'
import MaintenancePicker from './MaintenancePicker.vue'

it.each([[{ data: [{ id: 5, name: '', email: null }] }], [{ data: { data: [{ id: 5 }], meta: {} } }], [[{ id: 5 }]]])(
  'finds the bots in %j',
  async (answer) => {
    fakeService(() => answer)
    expect(await fetchBots()).toEqual([{ value: 5, label: 'Bot #5', caption: 'User #0', userId: 0 }])
  },
)

it.each([[{ success: false, data: [] }], [{ data: { message: 'Busy' } }], ['<html>'], [new Refusal(500)]])(
  'never reads %j as "there are no bots"',
  async (answer) => {
    fakeService(() => answer)
    await expect(fetchBots()).rejects.toThrow()
  },
)

it('finds the bots of the picked users, however their owner is named', async () => {
  fakeService(() => ({
    data: [
      { id: 1, name: 'One', userId: '7', userName: 'Asha' },
      { id: 2, user_id: 7 },
      { id: 3, name: 'Three', user: { id: 7, name: 'Asha' } },
      { id: 4, name: 'Other', userId: 8 },
      { id: 5, name: 'Nobody’s' },
    ],
  }))
  const bots = await fetchBots()
  expect(botsOfUsers(bots, [7]).map(({ label, caption }) => `${label}, ${caption}`)).toEqual([
    'One, Asha',
    'Bot #2, User #7',
    'Three, Asha',
  ])
})

it.each([
  ['single', '2026-01-05', '', '', { singleDate: '2026-01-05' }],
  ['single', '', '2026-01-05', '2026-01-06', null],
  ['range', '', '2026-01-05', '2026-01-05', { startDate: '2026-01-05', endDate: '2026-01-05' }],
  ['range', '2026-01-05', '2026-01-05', '', null],
  ['range', '', '2026-01-06', '2026-01-05', null],
  ['single', '0026-01-05', '', '', null],
  ['range', '', '0026-01-05', '2026-01-05', null],
] as const)('reads the days of a %s: %s %s %s', (mode, singleDate, startDate, endDate, expected) => {
  expect(dateRangeOf({ mode, singleDate, startDate, endDate })).toEqual(expected)
})

it('drops the bots of a user who was taken off again, and wants a new yes before none picked means all', async () => {
  fakeService(() => ({
    data: [
      { id: 11, userId: 1 },
      { id: 21, userId: 2 },
    ],
  }))
  const control = { props: ['modelValue'], template: '<i />' }
  const QCheckbox = { ...control }
  const dialog = mount(MaintenanceDialog, {
    props: { modelValue: true },
    global: {
      components: { QCheckbox, QBtn: control, QRadio: control, QSeparator: control },
      stubs: {
        FormDialog: { template: '<div><slot /></div>' },
        MaintenancePicker: true,
        DayField: true,
        NoticeBar: true,
      },
    },
  })
  const [users, bots] = dialog.findAllComponents(MaintenancePicker)
  const pick = async (picker: typeof users, ids: number[]) => {
    picker?.vm.$emit('update:modelValue', ids)
    await flushPromises()
  }
  await pick(users, [1, 2])
  await pick(bots, [11, 21])
  await pick(users, [1])
  expect(bots?.props('modelValue')).toEqual([11])

  const confirmation = dialog.getComponent(QCheckbox)
  await confirmation.setValue(true)
  await pick(bots, [])
  expect(confirmation.props('modelValue')).toBe(false)
})

it('takes a result with an error for a failure', async () => {
  const request = { dateRange: { singleDate: '2026-01-05' }, userIds: [1], botIds: 'all' } as const
  const sent = fakeService(() => ({ data: { error: 'Locked by a backup' } }))
  await expect(deleteTradesAndBotData({ ...request, userIds: [1] })).rejects.toThrow('Locked by a backup')
  expect(sent[0]?.body).toEqual({ method: 'deleteTradesAndBotData', ...request, confirmation: true })

  fakeService(() => ({ message: 'Gone' }))
  expect(await deleteTradesAndBotData({ ...request, userIds: [1] })).toEqual({ message: 'Gone' })
})
