import { enableAutoUnmount, flushPromises, shallowMount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Component } from 'vue'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { InvestmentSeat, StaffInvestmentPlan } from '@/types/investment'
import AccountsPage from './accounts/AccountsPage.vue'
import DuplicatePlanDialog from './DuplicatePlanDialog.vue'
import EditPlanDialog from './EditPlanDialog.vue'
import { changeIn, formOf } from './planChange'
import { LIST_STEPS, usePlanSteps, VIEW_STEPS } from './planSteps'
import { seatShares } from './view/seatShares'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)

const seat = (id: number, seat_count: number, status = 'active'): InvestmentSeat => ({
  id,
  seat_count,
  status,
  user_id: id,
  investment_plan_id: 7,
  amount_paid: '500.00',
  is_paper: false,
  created_at: '2026-03-14',
})
const PLAN: StaffInvestmentPlan = {
  id: 7,
  name: 'Pool',
  status: 'open',
  is_paper: false,
  total_budget: '1000.00',
  seat_cost: '100.00',
  total_seats: 10,
  filled_seats: 5,
  seats: [seat(1, 3), seat(2, 2), seat(3, 4, 'refunded')],
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
  vi.spyOn(console, 'error').mockReturnValue()
})

it('asks before each step in the list, and in the view only before steps that cannot be taken back', async () => {
  const sent = fakeService(() => ({ data: { plan: { ...PLAN, seat_cost: '150.00' } } }))
  const { run } = usePlanSteps(() => Promise.resolve(true))
  const asked = async (steps: readonly (typeof VIEW_STEPS)[number][]) => {
    vi.mocked(confirmAction).mockClear()
    for (const step of steps) await run(PLAN, step)
    return vi.mocked(confirmAction).mock.calls.map(([{ message }]) => message.split('\n\nPool')[0])
  }
  expect(await asked(Object.values(LIST_STEPS))).toHaveLength(4)
  expect(await asked(VIEW_STEPS)).toEqual([
    'Deploy and fill remaining seats with admin?',
    'Deploy with current seat holders only?',
    'Refund all seat purchasers?',
  ])
  const [[filling] = []] = vi.mocked(confirmAction).mock.calls
  expect(filling?.message).toContain('Pool: 5 free seats for ₹750')
  const deployed = sent.filter(({ path }) => path.endsWith('/7/deploy')).map(({ body }) => body)
  expect(deployed).toEqual([false, true, false].map((fill_with_admin_seats) => ({ fill_with_admin_seats })))
})

it('pays nobody twice: without an answer the plan is loaded before another try', async () => {
  const sent = fakeService(() => new Refusal(504))
  const reload = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true)
  const { run } = usePlanSteps(reload)
  const payOut = () => run(PLAN, LIST_STEPS.payOut).then(flushPromises)
  await payOut()
  expect(notify).toHaveBeenLastCalledWith('warning', expect.stringContaining('may have been done'))
  await payOut()
  expect(sent.length).toBe(1)
  expect(reload.mock.calls.length).toBe(2)
  await payOut()
  expect(sent).toHaveLength(2)
})

it('asks before a second payout from the view where the first one got no answer', async () => {
  const sent = fakeService(() => new Refusal(500, { message: 'Server Error' }))
  const { run } = usePlanSteps(() => Promise.resolve(true))
  const payOut = VIEW_STEPS.find(({ name }) => name === 'Initiate Payouts') ?? LIST_STEPS.payOut
  await run({ ...PLAN, id: 8 }, payOut)
  vi.mocked(confirmAction).mockResolvedValue(false)
  await run({ ...PLAN, id: 8 }, payOut)
  expect(sent.length).toBe(1)
  expect(vi.mocked(confirmAction).mock.calls.length).toBe(1)
})

it.each<[string, Component, object]>([
  ['copy of a plan', DuplicatePlanDialog, { plan: PLAN, modelValue: true }],
  ['account', AccountsPage, {}],
])('asks before it makes a second %s after a try without an answer', async (_, screen, props) => {
  const sent = fakeService(({ verb }) => (verb === 'post' ? new Refusal(500, { message: 'Disk full' }) : { data: [] }))
  const slot = { template: '<div><slot /></div>' }
  const FormDialog = { name: 'FormDialog', emits: ['submit'], template: '<i />' }
  const open = () =>
    shallowMount(screen, { props, global: { stubs: { QPage: slot, FormDialog, QInput: true, QBtn: true } } })
  const submit = async (page: ReturnType<typeof open>) => {
    page.getComponent(FormDialog).vm.$emit('submit')
    await flushPromises()
    return sent.filter(({ verb }) => verb === 'post').length
  }
  const first = open()
  expect(await submit(first)).toBe(1)
  vi.mocked(confirmAction).mockResolvedValue(false)
  expect(await submit(first)).toBe(1)
  first.unmount()
  const second = open()
  expect(await submit(second)).toBe(1)
  expect(confirmAction).toHaveBeenCalledTimes(2)
  vi.mocked(confirmAction).mockResolvedValue(true)
  expect(await submit(second)).toBe(2)
})

it('sends either the budget or the seat count of an edited plan, whichever its mode counts by', () => {
  const common = { name: 'Pool', description: '', seat_cost: 100, max_seats_per_bot: null }
  const form = formOf(PLAN)
  expect(changeIn(form, false)).toEqual({ ...common, total_budget: 1_000, investment_admin_account_id: null })
  expect(changeIn(form, true)).toEqual({
    ...common,
    is_paper: false,
    total_budget: 1_000,
    seat_count_mode: 'budget_derived',
  })
  const explicit = { ...form, seat_count_mode: 'explicit' as const, investment_admin_account_id: 4 }
  const counted = { ...common, seat_count: 10, investment_admin_account_id: 4 }
  expect(changeIn(explicit, false)).toEqual(counted)
  expect(changeIn(explicit, true)).toEqual({ ...counted, is_paper: false, seat_count_mode: 'explicit' })
})

it.each<[string, number | null, number | null, number | null]>([
  ['the bound that the form shows', null, 10, 10],
  ['the bound that somebody has set meanwhile', 4, 10, 4],
  ['no bound where the field was emptied', null, null, null],
])('sends %s when a plan is edited in the list', async (_, present, entered, sentBound) => {
  const sent = fakeService(() => ({ data: { plan: { ...PLAN, max_seats_per_bot: present } } }))
  const FormDialog = { name: 'FormDialog', emits: ['submit'], template: '<div><slot /></div>' }
  const FieldSet = { name: 'FieldSet', props: ['modelValue'], emits: ['update:modelValue'], template: '<i />' }
  const dialog = shallowMount(EditPlanDialog, {
    props: { modelValue: true, plan: PLAN, reload: () => Promise.resolve(true) },
    global: { stubs: { FormDialog, FieldSet } },
  })
  const fields = dialog.getComponent(FieldSet)
  expect(fields.props('modelValue')).toMatchObject({ max_seats_per_bot: 10 })
  fields.vm.$emit('update:modelValue', { total_budget: 2_000, max_seats_per_bot: entered })
  dialog.getComponent(FormDialog).vm.$emit('submit')
  await flushPromises()
  expect(sent.at(-1)?.body).toMatchObject({ total_budget: 2_000, max_seats_per_bot: sentBound })
})

it('shows who holds the seats of a plan, without the refunded ones', () => {
  const shares = (plan: StaffInvestmentPlan) => seatShares(plan).map(({ name, percent }) => [name, percent])
  expect(shares(PLAN)).toEqual([
    ['User #1', 30],
    ['User #2', 20],
    ['Available', 50],
  ])
  expect(shares({ ...PLAN, total_seats: 0 })).toEqual([])
})
