import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { fakeMethods, fakeService, Refusal } from '@/testing/fakeService'
import PreferencesForm from './PreferencesForm.vue'

vi.mock('@/shared/steps/notify')

const stubs = {
  Panel: { template: '<div><slot /></div>' },
  LoadState: { template: '<div><slot /></div>' },
  QForm: { emits: ['submit'], template: '<form @submit.prevent="$emit(\'submit\')"><slot /></form>' },
  QBtn: true,
  FieldControl: { name: 'FieldControl', props: ['field', 'modelValue'], template: '<i />' },
}

async function open() {
  const page = mount(PreferencesForm, { global: { stubs } })
  await flushPromises()
  const field = (name: string) => {
    const found = page.findAllComponents(stubs.FieldControl).find((one) => one.props('field').name === name)
    if (!found) throw new Error(`There is no field ${name}`)
    return found
  }
  return {
    page,
    valueOf: (name: string) => field(name).props('modelValue') as unknown,
    change: (name: string, value: unknown) => field(name).vm.$emit('update:modelValue', value),
    async save() {
      await page.get('form').trigger('submit')
      await flushPromises()
    },
  }
}

it('keeps what is changed after the press of a refresh, and drops what was changed before it', async () => {
  const global = { language: 'hi', notification: { telegram: true, mail: true }, trade: { safeTargetLimit: 10 } }
  const settings = { global, view: { dashboard: { NIFTY: true, SENSEX: false } } }
  const service = fakeMethods({ getSettings: { data: { settings } } })
  const { page, valueOf, change } = await open()
  change('safeTargetLimit', 20)
  change('currency', 'Rs')
  change('NIFTY', false)
  delete service.answers.getSettings
  const loaded = page.vm.load()
  change('language', 'en')
  change('telegram', false)
  change('SENSEX', true)
  await flushPromises()
  service.requests.at(-1)?.answer({ data: { settings: structuredClone(settings) } })
  expect(await loaded).toBe(true)
  await flushPromises()
  const names = ['safeTargetLimit', 'NIFTY', 'language', 'telegram', 'SENSEX']
  expect(names.map(valueOf)).toEqual([10, true, 'en', false, true])
  // The service holds no currency, so nothing replaces the one that was typed.
  expect(valueOf('currency')).toBe('Rs')
})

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
  const { valueOf, change, save } = await open()
  change('telegram', false)
  change('SENSEX', true)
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
  expect(valueOf('twoFactorAuth')).toBe(true)

  // A change that was saved no longer counts as one.
  stored = { ...stored, global: { twoFactorAuth: false, notification: { telegram: true } } }
  await save()
  expect(stored.global).toMatchObject({ twoFactorAuth: false, notification: { telegram: true } })
})
