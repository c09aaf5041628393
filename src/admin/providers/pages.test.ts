import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import type { Field } from '@/shared/forms/fields'
import { confirmAction } from '@/shared/steps/confirmAction'
import { fakeService } from '@/testing/fakeService'
import ProviderTagadapayConfigPage from './ProviderTagadapayConfigPage.vue'
import ProviderUpiConfigPage from './ProviderUpiConfigPage.vue'
import ProviderZelvoConfigPage from './ProviderZelvoConfigPage.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(confirmAction).mockResolvedValue(true)
})

const slot = { template: '<div><slot name="actions" /><slot /></div>' }
const stubs = {
  QPage: slot,
  Panel: slot,
  LoadState: true,
  ZelvoReadiness: true,
  WebhookPanel: slot,
  CopyField: true,
  QInput: true,
  QToggle: true,
  FieldSet: { name: 'FieldSet', props: ['modelValue', 'fields'], template: '<i />' },
  PageHeader: { name: 'PageHeader', emits: ['refresh'], template: '<i />' },
  FormDialog: { name: 'FormDialog', emits: ['submit'], template: '<div><slot /></div>' },
  QBtn: { props: ['label'], template: '<button>{{ label }}</button>' },
}

/** Opens a page on a service that holds `stored`, which a test may change as a colleague would. */
async function open(page: object, stored: Record<string, unknown>) {
  const updates: unknown[] = []
  fakeService(({ body }) => {
    if (!isRecord(body) || !String(body.method).endsWith('Update')) return { data: { ...stored } }
    updates.push(body.data)
    return { success: true }
  })
  const wrapper = mount(page, { global: { stubs } })
  await flushPromises()
  const fields = (name: string) => {
    const found = wrapper
      .findAllComponents(stubs.FieldSet)
      .find((set) => set.props('fields').some((field: Field) => field.name === name))
    if (!found) throw new Error(`There is no field ${name}`)
    return found
  }
  const shown = (name: string) => fields(name).props('modelValue')[name]
  const type = async (name: string, text: string) => {
    fields(name).vm.$emit('update:modelValue', { ...fields(name).props('modelValue'), [name]: text })
    await flushPromises()
  }
  const press = async (label: string) => {
    await wrapper
      .findAll('button')
      .find((button) => button.text() === label)
      ?.trigger('click')
    await flushPromises()
  }
  return { wrapper, updates, shown, type, press }
}

const payee = { enabled: true, upi_id: 'old@bank', payee_name: 'Orvix Bot', note: '' }
const zelvo = { ZELVO_RECEIVE_VPA: 'old@bank', ZELVO_RECEIVE_IDENTITY_ID: 'id-1', ZELVO_TTL_SECONDS: 900 }

it('keeps the payee that a colleague has set when only the note is changed', async () => {
  const service = { ...payee }
  const { wrapper, press, updates } = await open(ProviderUpiConfigPage, service)
  service.upi_id = 'new@bank'
  wrapper
    .findAllComponents({ name: 'QInput' })
    .find((one) => one.attributes('label')?.includes('note'))
    ?.vm.$emit('update:modelValue', 'Plan')
  await press('Save settings')
  expect(updates).toEqual([{ ...payee, upi_id: 'new@bank', note: 'Plan' }])
})

it('sets the first payee where the service holds none yet', async () => {
  const { wrapper, press, updates } = await open(ProviderUpiConfigPage, { enabled: false })
  wrapper.findComponent({ name: 'QInput' }).vm.$emit('update:modelValue', 'new@bank')
  await press('Save settings')
  expect(updates).toEqual([{ enabled: false, upi_id: 'new@bank', payee_name: '', note: '' }])
})

it('empties no payee because an answer holds nothing', async () => {
  const service: Record<string, unknown> = { ...payee }
  const { press, updates } = await open(ProviderUpiConfigPage, service)
  for (const name of Object.keys(service)) Reflect.deleteProperty(service, name)
  await press('Save settings')
  expect(updates).toEqual([])
  // Somebody else has cleared the payee.
  service.enabled = false
  await press('Save settings')
  expect(updates).toHaveLength(1)
})

it('keeps what is typed while the payee is being saved, and shows the other fields as the service holds them', async () => {
  const service = { ...payee }
  const { wrapper, press, updates } = await open(ProviderUpiConfigPage, service)
  const field = (label: string) =>
    wrapper.findAllComponents({ name: 'QInput' }).find((one) => one.attributes('label')?.includes(label))
  const saving = press('Save settings')
  field('note')?.vm.$emit('update:modelValue', 'Plan')
  service.payee_name = 'Orvix'
  await saving
  expect(updates).toEqual([{ ...payee, payee_name: 'Orvix' }])
  expect(field('note')?.attributes('modelvalue')).toBe('Plan')
  expect(field('name')?.attributes('modelvalue')).toBe('Orvix')
})

it('clears a secret only after a yes', async () => {
  const { wrapper, updates } = await open(ProviderZelvoConfigPage, { ...zelvo })
  const save = async () => {
    wrapper.getComponent(stubs.FormDialog).vm.$emit('submit')
    await flushPromises()
    return updates.length
  }
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  expect(await save()).toBe(0)
  expect(await save()).toBe(1)
  expect(updates).toEqual([{ api_key: '' }])
})

it('keeps the receiving account that a colleague has set when only the time window is changed', async () => {
  const service = { ...zelvo }
  const { type, press, updates } = await open(ProviderZelvoConfigPage, service)
  service.ZELVO_RECEIVE_VPA = 'new@bank'
  await type('ZELVO_TTL_SECONDS', '60')
  await press('Save receiving account')
  expect(updates).toEqual([{ receive_vpa: 'new@bank', receive_identity_id: 'id-1', ttl_seconds: 60 }])
})

it.each([
  ['ZELVO_RECEIVE_VPA', ProviderZelvoConfigPage, 'Save receiving account', 'receive_vpa'],
  ['TAGADAPAY_STORE_ID', ProviderTagadapayConfigPage, 'Save store id', 'store_id'],
])('keeps %s as typed when a secret is saved, until a refresh', async (key, page, button, sentAs) => {
  const service: Record<string, unknown> = { ...zelvo, TAGADAPAY_STORE_ID: 'old', [key]: 'old' }
  const { wrapper, shown, type, press, updates } = await open(page, service)
  await type(key, 'typed')
  wrapper.getComponent(stubs.FormDialog).vm.$emit('submit')
  await flushPromises()
  expect(updates.length).toBe(1)
  expect(shown(key)).toBe('typed')

  await press(button)
  expect(updates.at(-1)).toMatchObject({ [sentAs]: 'typed' })
  // The field now shows what the service holds, which here doesn't take over any change.
  expect(shown(key)).toBe('old')

  await type(key, 'typed')
  wrapper.getComponent(stubs.PageHeader).vm.$emit('refresh')
  await flushPromises()
  expect(shown(key)).toBe('old')
})
