import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { fakeService } from '@/testing/fakeService'
import DematAccountSelect from './DematAccountSelect.vue'

it.each([
  ['the usual account where nobody has chosen yet', undefined, [2]],
  ['the account that was chosen before', 3, []],
  ['no account where the choice was cleared', null, []],
  ['no account where the chosen one has gone', 9, [null]],
])('starts with %s', async (_, modelValue, told) => {
  const accounts = [1, 2, 3].map((id) => ({ id, name: 'Own', provider_uid: `${id}`, user_id: id, is_admin: id === 2 }))
  fakeService(() => ({ accounts }))
  const props = { modelValue, apiBase: '/admin/upstox-playground' } as const
  const select = mount(DematAccountSelect, { props, global: { stubs: { QSelect: true, QIcon: true } } })
  await flushPromises()
  expect(select.emitted('update:modelValue')?.flat() ?? []).toEqual(told)
})
