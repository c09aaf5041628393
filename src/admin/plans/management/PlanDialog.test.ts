import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { isRecord } from '@/shared/answers/rows'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { SubscriptionPlan } from '@/types/plan'
import PlanDialog from './PlanDialog.vue'
import PlansManagementPage from './PlansManagementPage.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')

const PRO = { id: 3, name: 'Pro', cost: 2_499, validityInDays: 30, maxBotLimit: 15, subscribers_count: 744 }

const NumberField = {
  props: ['label', 'modelValue'],
  emits: ['update:modelValue'],
  template:
    '<input :aria-label="label" :value="modelValue" @input="$emit(\'update:modelValue\', +$event.target.value)">',
}
const FormDialog = { emits: ['submit'], template: '<form @submit.prevent="$emit(\'submit\')"><slot /></form>' }
const stubs = {
  NumberField,
  FormDialog,
  QInput: true,
  SwitchRow: true,
  FoldPanel: { template: '<div><slot /></div>' },
  QIcon: true,
}

async function open(answer: unknown = { data: {} }) {
  /** The plan as the service holds it: a test may change it as a colleague would. */
  const stored: SubscriptionPlan = { ...PRO }
  const sent: unknown[] = []
  fakeService(({ body }) => {
    if (isRecord(body) && body.method === 'adminPlansList') return { data: [stored] }
    sent.push(body)
    return answer
  })
  const reload = vi.fn().mockResolvedValue(true)
  const dialog = mount(PlanDialog, { props: { modelValue: false, plan: PRO, reload }, global: { stubs } })
  await dialog.setProps({ modelValue: true })
  const cost = () => dialog.get<HTMLInputElement>('[aria-label="Cost (₹) *"]')
  const save = async () => {
    await dialog.get('form').trigger('submit')
    await flushPromises()
  }
  return { dialog, stored, sent, reload, cost, save }
}

beforeEach(() => {
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset()
  vi.spyOn(console, 'error').mockReturnValue()
})

it('changes the price of a plan with subscribers only after a yes', async () => {
  const { dialog, sent, cost, save } = await open()
  await cost().setValue('2999')
  expect(dialog.text()).toContain('Price change detected.')
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  await save()
  expect(sent.length).toBe(0)
  expect(dialog.emitted('update:modelValue')).toBeUndefined()
  expect(cost().element.value).toBe('2999')

  vi.mocked(confirmAction).mockResolvedValueOnce(true)
  await save()
  expect(sent[0]).toMatchObject({ method: 'updatePlan', data: { id: 3, cost: 2_999 } })
})

it('changes the price of a plan without subscribers at once', async () => {
  const { stored, sent, cost, save } = await open()
  stored.subscribers_count = 0
  await cost().setValue('2999')
  await save()
  expect(sent.length).toBe(1)
  expect(vi.mocked(confirmAction).mock.calls.length).toBe(0)
})

it('opens an empty form for a new plan after another one was left half edited', async () => {
  const { dialog, sent, cost, save } = await open()
  await cost().setValue('1')
  await dialog.setProps({ modelValue: false })
  await dialog.setProps({ modelValue: true, plan: undefined })
  expect(cost().element.value).toBe('0')
  await save()
  expect(sent[0]).toEqual({
    method: 'createPlan',
    data: { name: '', cost: 0, validityInDays: 30, maxBotLimit: 0, isLiveAllowed: false, status: true },
  })
})

it('asks about the plan as the service holds it now, and changes only the fields that were edited', async () => {
  const { dialog, stored, sent, cost, save } = await open()
  const limits = () => dialog.get('[aria-label="Max Hedge (Loss %)"]')
  await cost().setValue('2999')
  await limits().setValue('7')
  stored.name = 'Pro Plus'
  stored.status = false
  stored.subscribers_count = 9
  stored.limit = { allowedLot: 4, maxHedge: 5 }
  vi.mocked(confirmAction).mockResolvedValueOnce(true)
  await save()
  expect(confirmAction).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ message: expect.stringContaining('"Pro Plus" has 9 active subscriber(s).') }),
  )
  expect(sent).toEqual([
    {
      method: 'updatePlan',
      data: {
        id: 3,
        name: 'Pro Plus',
        cost: 2_999,
        validityInDays: 30,
        maxBotLimit: 15,
        isLiveAllowed: false,
        status: false,
        limit: { allowedLot: 4, maxHedge: 7 },
      },
    },
  ])
})

it.each([
  ['before it is saved', 0],
  ['while the question is open', 1],
])('makes no further plan where a colleague has changed the price %s', async (_, asked) => {
  const { dialog, stored, sent, reload, cost, save } = await open()
  function replace(): void {
    stored.replaced_by_plan_id = 6
    stored.replacement_plan = { name: 'Pro' }
  }
  function replaceAndAgree(): Promise<boolean> {
    replace()
    return Promise.resolve(true)
  }
  if (asked) vi.mocked(confirmAction).mockImplementationOnce(replaceAndAgree)
  else replace()
  await cost().setValue('2999')
  await save()
  expect(sent).toEqual([])
  expect(vi.mocked(confirmAction).mock.calls.length).toEqual(asked)
  expect(cost().element.value).toBe('2999')
  expect(notify).toHaveBeenLastCalledWith('negative', expect.stringContaining('Nothing was saved'))
  expect(reload.mock.calls.length).toBe(1)
  expect(dialog.emitted('update:modelValue')).toBeUndefined()
})

it('keeps the form open after a refusal, and closes it to show the list after a request without an answer', async () => {
  const refused = await open(new Refusal(422, { message: 'No.' }))
  await refused.save()
  expect(notify).toHaveBeenLastCalledWith('negative', 'Failed to update plan')
  expect(refused.dialog.emitted('update:modelValue')).toBeUndefined()
  expect(refused.reload.mock.calls.length).toBe(1)

  vi.mocked(confirmAction).mockResolvedValue(true)
  // A 500 may come after the new plan was made, as when the mail about it fails.
  for (const status of [504, 500]) {
    const lost = await open(new Refusal(status, { message: 'Server Error' }))
    await lost.save()
    expect(notify).toHaveBeenLastCalledWith('warning', expect.stringContaining('may have been done'))
    expect(lost.dialog.emitted('update:modelValue')).toEqual([[false]])
    expect(lost.reload.mock.calls.length).toBe(1)
  }
  const second = expect.objectContaining({ message: expect.stringContaining('got no answer') as string }) as object
  expect(confirmAction).toHaveBeenCalledExactlyOnceWith(second)
})

it('opens the form with the present price of a plan, not with the one in the list', async () => {
  let cost = 2_499
  fakeService(() => ({ data: [{ ...PRO, cost }] }))
  const slot = { template: '<div><slot /></div>' }
  const page = mount(PlansManagementPage, {
    global: {
      provide: { _q_: { screen: { lt: { sm: false } } } },
      stubs: {
        QPage: slot,
        LoadState: slot,
        PageHeader: true,
        RevenueOverview: true,
        PendingRequests: true,
        RecentPurchases: true,
        QuickAssignDialog: true,
        StaffPlanCard: { name: 'StaffPlanCard', props: ['opening'], emits: ['edit'], template: '<i />' },
        PlanDialog: { name: 'PlanDialog', props: ['modelValue', 'plan'], template: '<i />' },
      },
    },
  })
  await flushPromises()
  cost = 2_999
  const card = page.getComponent({ name: 'StaffPlanCard' })
  card.vm.$emit('edit')
  await nextTick()
  expect(card.props('opening')).toBe(true)
  await flushPromises()
  expect(card.props('opening')).toBe(false)
  expect(page.getComponent({ name: 'PlanDialog' }).props()).toMatchObject({ modelValue: true, plan: { cost: 2_999 } })
})
