import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import type { Unsaved } from '@/shared/forms/mayDiscard'
import { confirmAction } from '@/shared/steps/confirmAction'
import { fakeMethods } from '@/testing/fakeService'
import EnvManagerPage from './EnvManagerPage.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)

const slot = { template: '<div><slot /></div>' }
const stubs = {
  QPage: slot,
  PageHeader: true,
  Panel: true,
  QInput: true,
  QIcon: true,
  QSpinner: true,
  QSkeleton: true,
  QBtn: { props: ['label'], template: '<button>{{ label }}</button>' },
  IconButton: { props: ['name'], template: '<button>{{ name }}</button>' },
  FormDialog: {
    name: 'FormDialog',
    props: ['modelValue', 'title', 'canSave', 'draft'],
    emits: ['submit'],
    template: '<div><slot /></div>',
  },
  SecretField: { name: 'SecretField', props: ['modelValue'], template: '<i />' },
}

async function open() {
  const items = ['FIRST', 'SECOND'].map((key) => ({ type: 'variable', key, masked: '••••' }))
  const service = fakeMethods({ adminEnvList: { data: { items } } })
  const page = mount(EnvManagerPage, { global: { stubs } })
  await flushPromises()
  const press = async (name: string, place = 0) => {
    await page
      .findAll('button')
      .filter((button) => button.text() === name)
      [place]?.trigger('click')
    await flushPromises()
  }
  const dialog = () => page.findAllComponents(stubs.FormDialog).find((one) => one.props('modelValue'))
  return { page, press, dialog, ...service }
}

it('saves no setting before its value has loaded, and never shows the value of another setting', async () => {
  const { press, dialog, request } = await open()
  await press('Edit', 0)
  await press('Edit', 1)
  request(1).answer({ data: { value: 'of the first' } })
  await flushPromises()
  expect(dialog()?.props('canSave')).toBe(false)
  request(2).answer({ data: { value: 'of the second' } })
  await flushPromises()
  expect(dialog()?.props('canSave')).toBe(true)
  expect(dialog()?.getComponent(stubs.SecretField).props('modelValue')).toBe('of the second')
})

it('treats a typed value as unsaved, but not a loaded one', async () => {
  const { press, dialog, request } = await open()
  const isUnsaved = () => (dialog()?.props('draft') as Unsaved).isWritten.value
  await press('Edit')
  request(1).answer({ data: { value: 'secret' } })
  await flushPromises()
  expect(isUnsaved()).toBe(false)
  dialog()?.getComponent(stubs.SecretField).vm.$emit('update:modelValue', 'typed')
  expect(isUnsaved()).toBe(true)
})

it('loads no value when a setting is added', async () => {
  const { press, dialog, requests, request } = await open()
  await press('Edit')
  request(1).answer({ data: { value: 'secret' } })
  await flushPromises()
  dialog()?.vm.$emit('update:modelValue', false)
  await press('Add variable')
  expect(dialog()?.props('title')).toBe('Add Variable')
  expect(requests.map(({ body }) => body.method)).toEqual(['adminEnvList', 'adminEnvShow'])
})

it('loads a revealed value anew, and asks before it replaces what somebody else has saved since', async () => {
  const { page, press, dialog, answers, requests } = await open()
  const value = () => dialog()?.getComponent(stubs.SecretField)
  const sent = () => requests.flatMap(({ body }) => (body.method === 'adminEnvUpdate' ? [body.data] : []))
  const save = async () => {
    dialog()?.vm.$emit('submit')
    await flushPromises()
  }
  answers.adminEnvUpdate = { success: true }
  answers.adminEnvShow = { data: { value: 'old' } }
  await press('Reveal')
  answers.adminEnvShow = { data: { value: 'new' } }
  await press('Edit')
  expect(page.text().includes('old')).toBe(true)
  expect(value()?.props('modelValue')).toBe('new')

  value()?.vm.$emit('update:modelValue', 'mine')
  answers.adminEnvShow = { data: { value: 'theirs' } }
  vi.mocked(confirmAction).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await save()
  expect(sent()).toEqual([])
  expect(value()?.props('modelValue')).toBe('mine')
  await save()
  expect(sent()).toEqual([{ key: 'FIRST', value: 'mine' }])
  expect(dialog()).toBeUndefined()
  expect(page.text().includes('old')).toBe(false)
  expect(confirmAction).toHaveBeenCalledTimes(2)

  await press('Edit')
  value()?.vm.$emit('update:modelValue', 'last')
  await save()
  expect(sent().length).toBe(2)
  expect(vi.mocked(confirmAction).mock.calls.length).toBe(2)
})
