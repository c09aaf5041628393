import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import DataViewToggle from './DataViewToggle.vue'

it('emits every press, and marks only the period that it is given', async () => {
  const toggle = mount(DataViewToggle, {
    props: { modelValue: 'today', tooltipToday: '' },
    global: { stubs: { QIcon: true } },
  })
  const buttons = toggle.findAll('button')
  const pressed = () => buttons.map((button) => button.attributes('aria-pressed'))
  expect(buttons.map((button) => [button.text(), button.attributes('title')])).toEqual([
    ['TODAY', undefined],
    ['ALL', 'Showing all data'],
  ])
  await buttons[0]?.trigger('click')
  await buttons[1]?.trigger('click')
  expect(toggle.emitted('update:modelValue')).toEqual([['today'], ['overall']])
  expect(pressed()).toEqual(['true', 'false'])
  await toggle.setProps({ modelValue: undefined })
  expect(pressed()).toEqual(['false', 'false'])
})
