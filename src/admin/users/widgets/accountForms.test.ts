import { enableAutoUnmount, flushPromises, mount, type ComponentMountingOptions } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import EditStaffDialog from '@/admin/staff/EditStaffDialog.vue'
import SupportEditUserDialog from '@/admin/support/SupportEditUserDialog.vue'
import { isRecord } from '@/shared/answers/rows'
import { fakeService, Refusal } from '@/testing/fakeService'
import EditUserDialog from '../list/EditUserDialog.vue'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)
beforeEach(() => vi.spyOn(console, 'error').mockReturnValue())

const ILA = { id: 9, name: 'Ila', email: 'ila@orvixbot.example', role: 1, is_beta: true, telegram_id: '77' }

const stubs = {
  FormDialog: { name: 'FormDialog', emits: ['submit'], template: '<div><slot /></div>' },
  FieldSet: { name: 'FieldSet', props: ['modelValue', 'fields'], template: '<i />' },
  UserBrokerAccounts: true,
}

/** Opens a dialog on the administrator Ila. The service holds her account as `stored`. */
async function open(dialog: Component, answer: unknown = { success: true }) {
  const stored = { ...ILA }
  const saved: unknown[] = []
  fakeService(({ body }) => {
    if (isRecord(body) && body.method === 'getUser') return { data: stored }
    saved.push(isRecord(body) && body.data)
    return answer
  })
  const reload = vi.fn().mockResolvedValue(true)
  const options: ComponentMountingOptions<Component> = {
    props: { modelValue: false, user: ILA, staff: ILA, isSelf: false, reload },
    global: { stubs },
  }
  const wrapper = mount(dialog, options)
  await wrapper.setProps({ modelValue: true })
  const fields = wrapper.getComponent(stubs.FieldSet)
  const save = async (changes: object) => {
    fields.vm.$emit('update:modelValue', changes)
    wrapper.getComponent(stubs.FormDialog).vm.$emit('submit')
    await flushPromises()
  }
  return { wrapper, stored, saved, reload, save, shown: () => fields.props('modelValue') }
}

it.each([
  ['the list of users', EditUserDialog],
  ['the support desk', SupportEditUserDialog],
])('gives nobody a role back who has lost it while the name is mended from %s', async (_, dialog) => {
  const { stored, saved, save } = await open(dialog)
  stored.role = 2
  stored.email = 'new@orvixbot.example'
  await save({ name: 'Ila Menon' })
  expect(saved).toMatchObject([{ userId: 9, name: 'Ila Menon', email: 'new@orvixbot.example', role: 2 }])
})

it.each([
  ['users', EditUserDialog],
  ['staff', EditStaffDialog],
])('keeps what is typed while the list of %s loads anew after a refusal', async (_, dialog) => {
  const { wrapper, stored, reload, saved, save, shown } = await open(dialog, new Refusal(422, { message: 'Taken' }))
  stored.role = 2
  reload.mockImplementation(() => wrapper.setProps({ user: stored, staff: stored }))
  await save({ email: 'taken@orvixbot.example' })
  expect(reload.mock.calls.length).toBe(1)
  expect(wrapper.emitted('update:modelValue')).toBeUndefined()
  expect(shown()).toMatchObject({ email: 'taken@orvixbot.example', role: 1 })
  // The role was changed elsewhere. Nobody has touched it in this form, so the new role stays.
  await save({ name: 'Ila Menon' })
  expect(saved.at(-1)).toMatchObject({ name: 'Ila Menon', email: 'taken@orvixbot.example', role: 2 })
})
