import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h, type Component } from 'vue'
import { keepDraftsOf } from '@/shared/keptDrafts'
import { useLoad } from '@/shared/useLoad'
import { deferred } from '@/testing/deferred'
import { fakeService } from '@/testing/fakeService'
import EditPlanDialog from './investments/EditPlanDialog.vue'
import TokenDialog from './operations/feed/TokenDialog.vue'
import PlanDialog from './plans/management/PlanDialog.vue'
import EditStaffDialog from './staff/EditStaffDialog.vue'
import EditUserDialog from './users/list/EditUserDialog.vue'
import UserPlanDialog from './users/list/UserPlanDialog.vue'
import EditStepDialog from './users/steps/EditStepDialog.vue'

vi.mock('@/shared/notify')
enableAutoUnmount(afterEach)

const FormDialog = { name: 'FormDialog', props: ['busy'], emits: ['submit'], template: '<div><slot /></div>' }
const FieldSet = { name: 'FieldSet', props: ['modelValue'], emits: ['update:modelValue'], template: '<i />' }
const stubs = {
  ...{ FormDialog, FieldSet, UserBrokerAccounts: true, PlanSelect: true, LoadState: true, FoldPanel: true },
  ...{ QInput: true, NumberField: true, SwitchRow: true, NoticeBar: true },
}

it.each<[string, Component, string, object]>([
  ['a user', EditUserDialog, 'user', {}],
  ['a user’s plan', UserPlanDialog, 'user', { plans: [{ id: 1 }], subscription: { plan: { id: 1 } } }],
  ['staff', EditStaffDialog, 'staff', { isSelf: false }],
  ['a step', EditStepDialog, 'step', {}],
  ['a plan', PlanDialog, 'plan', {}],
  ['an investment plan', EditPlanDialog, 'plan', {}],
  ['a feed token', TokenDialog, 'token', {}],
])('the dialog of %s is free for the next one while what the last one changed still loads', async (...given) => {
  const [, dialog, name, more] = given
  const answer = deferred<boolean>()
  fakeService(() => ({ success: true }))
  const Screen = defineComponent({
    props: { id: { type: Number, required: true } },
    setup(props) {
      const { load } = useLoad(() => answer.promise, { initial: false, immediate: false })
      const follow = { load, reload: load, recheck: load, onSaved: () => void load(), loading: false, failed: null }
      const record = () => ({ id: props.id, name: `No. ${props.id}`, ...more })
      return () => h(dialog, { modelValue: true, ...follow, ...more, [name]: record() })
    },
  })
  const screen = mount(Screen, { props: { id: 1 }, global: { plugins: [createPinia()], stubs } })
  const form = screen.getComponent(FormDialog)
  form.vm.$emit('submit')
  await flushPromises()
  expect(form.props('busy')).toBe(true)
  await screen.setProps({ id: 2 })
  expect(form.props('busy')).toBe(false)
  answer.resolve(true)
  await flushPromises()
  await screen.setProps({ id: 1 })
  expect(form.props('busy')).toBe(false)
})

it('what is written in an investment plan’s own view is not saved from the list', async () => {
  keepDraftsOf('staff')
  const sent = fakeService(() => ({ data: {} }))
  const plan = { id: 7, name: 'Pool', status: 'open', total_budget: 1000, seat_cost: 100, total_seats: 10 }
  async function open(whole: boolean) {
    const props = { modelValue: false, plan, whole, reload: () => Promise.resolve(true) }
    const dialog = mount(EditPlanDialog as Component, { props, global: { plugins: [createPinia()], stubs } })
    await dialog.setProps({ modelValue: true })
    return dialog
  }
  const view = await open(true)
  view.findAllComponents(FieldSet)[1]?.vm.$emit('update:modelValue', { seat_count_mode: 'explicit', seat_count: 99 })
  await flushPromises()
  view.unmount()

  const list = await open(false)
  list.getComponent(FormDialog).vm.$emit('submit')
  await flushPromises()
  expect(sent.at(-1)?.body).toMatchObject({ total_budget: 1000 })
  expect(sent.at(-1)?.body).not.toHaveProperty('seat_count')
  list.unmount()

  const again = await open(true)
  expect(again.getComponent(FieldSet).props('modelValue')).toMatchObject({ seat_count: 99 })
})
