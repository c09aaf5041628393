import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { keepDraftsOf } from '@/shared/forms/keptDrafts'
import { fakeService, Refusal } from '@/testing/fakeService'
import CreateDiscountDialog from './CreateDiscountDialog.vue'

vi.mock('@/shared/steps/notify')

const FormDialog = { name: 'FormDialog', emits: ['submit'], template: '<div><slot /></div>' }
const FieldSet = { name: 'FieldSet', props: ['modelValue', 'fields'], template: '<i />' }

/** Opens the dialog on a new screen. */
function open(answer: unknown) {
  const created: unknown[] = []
  fakeService(({ body }) => {
    if (!isRecord(body) || body.method !== 'adminDiscountCodeCreate') return { data: [] }
    created.push(body.data)
    return answer
  })
  const reload = vi.fn().mockResolvedValue(true)
  const dialog = mount(CreateDiscountDialog, {
    props: { modelValue: true, provider: 'creem', reload },
    global: { stubs: { FormDialog, FieldSet } },
  })
  const form = () => dialog.getComponent(FieldSet).props('modelValue')
  const write = async (change: object) => {
    dialog.getComponent(FieldSet).vm.$emit('update:modelValue', { ...form(), ...change })
    await flushPromises()
  }
  const create = async () => {
    dialog.getComponent(FormDialog).vm.$emit('submit')
    await flushPromises()
  }
  return { dialog, created, reload, form, write, create }
}

it('keeps the entered values after the end of a session and after a code was created', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  keepDraftsOf('15')
  const first = open({ success: true })
  await first.write({ name: 'Diwali', percentage: 25 })
  first.dialog.unmount()

  const second = open({ success: true })
  expect(second.form()).toMatchObject({ name: 'Diwali', percentage: 25, duration: 'once' })
  await second.create()
  expect([second.created, second.reload.mock.calls.length]).toMatchObject([[{ name: 'Diwali', percentage: 25 }], 1])
  expect(second.form()).toMatchObject({ name: 'Diwali' })
  second.dialog.unmount()

  const refused = open(new Refusal(422, { message: 'There is such a code already.' }))
  await refused.create()
  expect(refused.dialog.emitted('update:modelValue')).toBeUndefined()
  expect(refused.reload.mock.calls.length).toBe(1)
  const lost = open(new Refusal(504))
  await lost.create()
  expect(lost.dialog.emitted('update:modelValue')).toEqual([[false]])
})
