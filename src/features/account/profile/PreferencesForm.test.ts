import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { fakeService, Refusal } from '@/testing/fakeService'
import PreferencesForm from './PreferencesForm.vue'

vi.mock('@/shared/steps/notify')

const stubs = {
  Panel: { template: '<div><slot /></div>' },
  LoadState: { template: '<div><slot /></div>' },
  QForm: { emits: ['submit'], template: '<form @submit.prevent="$emit(\'submit\')"><slot /></form>' },
  QBtn: true,
  FieldControl: { name: 'FieldControl', props: ['field', 'modelValue'], template: '<i />' },
}

it('saves what was changed here over what another device has changed since', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  let stored: Record<string, unknown> = {
    global: { language: 'en', twoFactorAuth: false, notification: { telegram: true, mail: true }, newer: 1 },
    view: { dashboard: { NIFTY: true, SENSEX: false } },
  }
  let isRefused = false
  fakeService(({ body }) => {
    if (!isRecord(body) || body.method !== 'updateSettings') return { data: { settings: structuredClone(stored) } }
    if (isRefused) return new Refusal(500)
    stored = { ...stored, [String(body.type)]: body.settings }
    return { success: true }
  })
  const page = mount(PreferencesForm, { global: { stubs } })
  await flushPromises()
  const field = (name: string) => {
    const found = page.findAllComponents(stubs.FieldControl).find((one) => one.props('field').name === name)
    if (!found) throw new Error(`There is no field ${name}`)
    return found
  }
  const save = async () => {
    await page.get('form').trigger('submit')
    await flushPromises()
  }

  field('telegram').vm.$emit('update:modelValue', false)
  field('SENSEX').vm.$emit('update:modelValue', true)
  stored = {
    global: { language: 'hi', twoFactorAuth: true, notification: { telegram: true, mail: false }, newer: 2 },
    view: { dashboard: { NIFTY: false, SENSEX: false } },
  }
  isRefused = true
  await save()
  isRefused = false
  await save()
  expect(stored).toMatchObject({
    global: { language: 'hi', twoFactorAuth: true, notification: { telegram: false, mail: false }, newer: 2 },
    view: { dashboard: { NIFTY: false, SENSEX: true } },
  })
  expect(field('twoFactorAuth').props('modelValue')).toBe(true)

  // What was saved counts as changed no longer.
  stored = { ...stored, global: { twoFactorAuth: false, notification: { telegram: true } } }
  await save()
  expect(stored.global).toMatchObject({ twoFactorAuth: false, notification: { telegram: true } })
})
