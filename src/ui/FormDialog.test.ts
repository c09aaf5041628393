/*
 * Checks two states of `FormDialog` in which input must be held back: content that fails to draw,
 * and a request under way. Quasar's parts are stubbed with plain elements, so the tests can submit
 * the form and read the buttons directly.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import FormDialog from './FormDialog.vue'

/**
 * The dialog stub draws its slot even while `modelValue` is false, so the fields can be found
 * before opening.
 */
const stubs = {
  QDialog: { template: '<div><slot /></div>' },
  QForm: { template: '<form @submit.prevent="$emit(\'submit\')"><slot /></form>', emits: ['submit'] },
  QBtn: { props: ['label', 'disable'], template: '<button :disabled="disable">{{ label }}</button>' },
  QIcon: true,
}

it('can be closed when its content cannot be shown, and sends nothing then', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const dialog = mount(FormDialog, {
    props: { modelValue: true, title: 'Clean data', okLabel: 'Clean' },
    slots: {
      default: () => {
        throw new TypeError('Cannot convert null to object')
      },
    },
    global: { stubs },
  })
  await nextTick()
  expect(dialog.text()).toContain('This could not be shown')
  // Submitting the form directly goes round the disabled button, so this proves that the dialog
  // itself drops the event.
  await dialog.get('form').trigger('submit')
  expect(dialog.emitted('submit')).toBeUndefined()
  // An empty string is how a set `disabled` attribute reads. Without it the value would be
  // undefined.
  expect(dialog.findAll('button').map((button) => [button.text(), button.attributes('disabled')])).toContainEqual([
    'Clean',
    '',
  ])
  await dialog.get('[aria-label="Close"]').trigger('click')
  expect(dialog.emitted('update:modelValue')).toEqual([[false]])
})

it('takes no more text while it is being sent, but does while the list still loads after the last request', async () => {
  const dialog = mount(FormDialog, { props: { modelValue: false, title: 'New code' }, global: { stubs } })
  const isClosed = () => dialog.get<HTMLElement>('.fields > div').element.inert
  await dialog.setProps({ busy: true })
  await dialog.setProps({ modelValue: true })
  // `busy` was already on when the dialog opened, so it doesn't block the fields. Only turning on
  // again while open does.
  expect(isClosed()).toBe(false)
  await dialog.setProps({ busy: false })
  await dialog.setProps({ busy: true })
  expect(isClosed()).toBe(true)
})
