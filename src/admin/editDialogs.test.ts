import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h, type Component } from 'vue'
import { keepDraftsOf } from '@/shared/forms/keptDrafts'
import { isRecord } from '@/shared/answers/rows'
import { useLoad } from '@/shared/loads/useLoad'
import { deferred } from '@/testing/deferred'
import { fakeService } from '@/testing/fakeService'
import EditPlanDialog from './investments/EditPlanDialog.vue'
import TokenDialog from './operations/feed/TokenDialog.vue'
import PlanDialog from './plans/management/PlanDialog.vue'
import EditStaffDialog from './staff/EditStaffDialog.vue'
import TraderManagerDialog from './servers/traders/TraderManagerDialog.vue'
import EditUserDialog from './users/list/EditUserDialog.vue'
import UserPlanDialog from './users/list/UserPlanDialog.vue'
import EditStepDialog from './users/steps/EditStepDialog.vue'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)

const FormDialog = { name: 'FormDialog', props: ['busy'], emits: ['submit'], template: '<div><slot /></div>' }
const FieldSet = { name: 'FieldSet', props: ['modelValue'], emits: ['update:modelValue'], template: '<i />' }
const stubs = {
  FormDialog,
  FieldSet,
  UserBrokerAccounts: true,
  PlanSelect: true,
  LoadState: true,
  FoldPanel: true,
  QInput: true,
  NumberField: true,
  SwitchRow: true,
  NoticeBar: true,
}

it.each<[string, Component, string, object]>([
  ['a user', EditUserDialog, 'user', {}],
  ['a user’s plan', UserPlanDialog, 'user', { plans: [{ id: 1 }], subscription: { plan: { id: 1 } } }],
  ['staff', EditStaffDialog, 'staff', { isSelf: false }],
  ['a step', EditStepDialog, 'step', {}],
  ['a plan', PlanDialog, 'plan', {}],
  ['an investment plan', EditPlanDialog, 'plan', {}],
  ['a feed token', TokenDialog, 'token', {}],
])('the dialog of %s can save the next record while the last one still loads anew', async (_, dialog, name, more) => {
  const answer = deferred<boolean>()
  fakeService(({ body }) => {
    if (isRecord(body) && body.method === 'getUser') return { success: true, data: { id: 1 } }
    return { success: true }
  })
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

const PLAN = { status: 'draft', total_budget: 1000, seat_cost: 100, total_seats: 10, max_seats_per_bot: 2 }
const STAFF = { role: 1, email: 'a@b.example', telegram_id: 5 }
const SERVER = { static_ip: '203.0.113.9', priority: '1' }
const STEP = { is_active: true, is_required: true }

/** Finds the record in a request, where it lies in `data`, in `updates` or in the body itself. */
function recordIn(body: unknown): unknown {
  if (!isRecord(body)) return body
  if (isRecord(body.data)) return recordIn(body.data)
  return isRecord(body.updates) ? body.updates : body
}

/**
 * Each case names the record, what somebody else has changed in it since the dialog opened, what is entered there, and
 * what has to be sent.
 */
it.each<[string, Component, object, object, object, object]>([
  ['staff', EditStaffDialog, STAFF, { role: 3 }, { name: 'Mine' }, { role: 3, name: 'Mine', telegram_id: '5' }],
  ['step', EditStepDialog, STEP, { is_active: false }, { name: 'Mine' }, { ...STEP, is_active: false, name: 'Mine' }],
  ['manager', TraderManagerDialog, SERVER, { priority: 4 }, { name: 'Mine' }, { ...SERVER, priority: 4, name: 'Mine' }],
  ['plan', EditPlanDialog, PLAN, { seat_cost: 250 }, { name: 'Mine' }, { seat_cost: 250, name: 'Mine' }],
  ['plan', EditPlanDialog, PLAN, { seat_count_mode: 'explicit' }, { total_budget: 3000 }, { total_budget: 3000 }],
])('saves what was entered over a %s changed elsewhere', async (name, dialog, held, changed, entered, saved) => {
  const shown = { id: 7, name: 'Former', ...held }
  const present = { ...shown, ...changed }
  const sent = fakeService(({ verb, body, path }) => {
    if (path.includes('investment-plans')) return { data: verb === 'get' ? { plan: present } : {} }
    return { data: isRecord(body) && body.method === 'getUser' ? present : [present] }
  })
  const props = { modelValue: true, isSelf: false, reload: () => Promise.resolve(true), [name]: shown }
  const form = mount(dialog, { props, global: { plugins: [createPinia()], stubs } })
  form.getComponent(FieldSet).vm.$emit('update:modelValue', entered)
  form.getComponent(FormDialog).vm.$emit('submit')
  await flushPromises()
  expect(recordIn(sent.at(-1)?.body)).toMatchObject(saved)
})

it('what is written in an investment plan’s own view is not saved from the list', async () => {
  keepDraftsOf('staff')
  const sent = fakeService(() => ({ data: {} }))
  const plan = { id: 7, name: 'Pool', status: 'open', total_budget: 1000, seat_cost: 100, total_seats: 10 }
  async function open(inPlanView: boolean) {
    const props = { modelValue: false, plan, inPlanView, reload: () => Promise.resolve(true) }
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
