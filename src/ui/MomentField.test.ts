import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import MomentField from './MomentField.vue'

it('shows a time as the device has it, and tells the same moment back', () => {
  const field = mount(MomentField, {
    props: { label: 'At', modelValue: '2026-01-05T10:00:00.000Z' },
    global: {
      stubs: { QInput: { name: 'QInput', props: ['modelValue'], emits: ['update:modelValue'], template: '<i />' } },
    },
  })
  const input = field.getComponent({ name: 'QInput' })
  const shown = input.props('modelValue') as string
  expect(new Date(shown).toISOString()).toBe('2026-01-05T10:00:00.000Z')
  expect(field.emitted('update:modelValue')).toBeUndefined()
  input.vm.$emit('update:modelValue', shown.replace('2026', '2027'))
  input.vm.$emit('update:modelValue', '')
  expect(field.emitted('update:modelValue')).toEqual([['2027-01-05T10:00:00.000Z'], ['']])
})
