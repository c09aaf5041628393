import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { notify } from '@/shared/steps/notify'
import { fakeMethods } from '@/testing/fakeService'
import FeatureFlagList from './FeatureFlagList.vue'

vi.mock('@/shared/steps/notify')

const slotted = (name: string) => ({ name, emits: ['submit'], template: '<div><slot /></div>' })
const stubs = {
  LoadState: slotted('LoadState'),
  FormDialog: slotted('FormDialog'),
  QInput: true,
  QCheckbox: true,
  QToggle: { name: 'QToggle', props: ['modelValue'], emits: ['update:modelValue'], template: '<i />' },
}

it.each([
  ['is on still', true, ['positive', "'Allow Trading' disabled"]],
  ['is off by now', false, ['info', expect.stringContaining('nothing was sent')]],
])('switches a flag off that %s, and tells people of it only once', async (_, value, notice) => {
  const flags = (value: boolean) => ({ data: { flags: [{ key: 'allow_trading', value, beta_value: false }] } })
  const { answers, requests } = fakeMethods({ getFeatureFlags: flags(true), toggleFeatureFlag: { data: {} } })
  const list = mount(FeatureFlagList, { global: { stubs } })
  await flushPromises()
  answers.getFeatureFlags = flags(value)
  list.getComponent(stubs.QToggle).vm.$emit('update:modelValue', false)
  await flushPromises()
  list.getComponent(stubs.FormDialog).vm.$emit('submit')
  await flushPromises()
  expect(requests.filter(({ body }) => body.method === 'toggleFeatureFlag')).toHaveLength(Number(value))
  expect(notify).toHaveBeenLastCalledWith(...notice)
  expect(list.getComponent(stubs.QToggle).props('modelValue')).toBe(value)
})
