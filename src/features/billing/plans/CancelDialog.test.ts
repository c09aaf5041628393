import { flushPromises, mount } from '@vue/test-utils'
import { AxiosError } from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { PlanCatalogue } from '@/types/billing'
import CancelDialog from './CancelDialog.vue'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn(() => Promise.resolve(false)) }))

const FormDialog = {
  props: ['canSave'],
  emits: ['submit', 'before-show'],
  template: '<form @submit.prevent="$emit(`submit`)"><slot /></form>',
}
const QInput = {
  props: ['modelValue'],
  emits: ['update:modelValue'],
  template: '<textarea :value="modelValue" @input="$emit(`update:modelValue`, $event.target.value)" />',
}
const refresh = vi.fn(() => Promise.resolve(true))

const STARTER: PlanCatalogue = { plans: [], currentPlan: { id: 2, name: 'Starter', cost: 999 } }
/** The plans as the service holds them. */
let present: PlanCatalogue

function open(answer: () => unknown) {
  const sent: unknown[] = []
  fakeService(({ body }) => {
    if (isRecord(body) && body.method === 'getAvailablePlans') return { data: present }
    sent.push(body)
    return answer()
  })
  const dialog = mount(CancelDialog, {
    props: { modelValue: true, catalogue: STARTER, refresh },
    global: { stubs: { FormDialog, QInput } },
  })
  const form = dialog.getComponent(FormDialog)
  form.vm.$emit('before-show')
  return {
    sent,
    choose: (text: string) =>
      dialog
        .findAll('button')
        .find((button) => button.text() === text)
        ?.trigger('click'),
    write: (text: string) => dialog.get('textarea').setValue(text),
    written: () => dialog.get('textarea').element.value,
    canSend: () => form.props('canSave') as boolean,
    reopen: () => form.vm.$emit('before-show'),
    async send() {
      await dialog.get('form').trigger('submit')
      await flushPromises()
      const notices = vi.mocked(notify).mock.calls.map(([type, text]) => `${type}: ${text}`)
      return { notices, isClosed: 'update:modelValue' in dialog.emitted() }
    },
  }
}

beforeEach(() => {
  vi.clearAllMocks()
  present = STARTER
  vi.spyOn(console, 'error').mockReturnValue()
})

it('wants a reason, and sends one’s own words without the blanks around them', async () => {
  const { sent, choose, write, written, canSend, reopen, send } = open(() => ({ data: {} }))
  expect(canSend()).toBe(false)
  await choose('Other…')
  await write(' four  ')
  expect(canSend()).toBe(false)
  await choose('Trying another platform')
  expect(canSend()).toBe(true)
  await choose('Other…')
  expect(written()).toBe('')
  await write('  fives ')
  await choose('Other…')
  expect(written()).toBe('  fives ')
  expect(await send()).toEqual({ notices: ['positive: Subscription cancelled.'], isClosed: true })
  expect(sent).toEqual([{ method: 'cancelPaidPlanSubscription', reason: 'fives' }])
  expect(refresh).toHaveBeenCalledOnce()
  reopen()
  await flushPromises()
  expect(canSend()).toBe(false)
})

it.each<[string, () => unknown, string, number]>([
  ['a refusal', () => new Refusal(422, { message: 'Not now.' }), 'negative: Not now.', 1],
  ['a refusal without a text', () => new Refusal(422), 'negative: Cancellation failed.', 1],
  [
    'a failure',
    () => new Refusal(500, { error: 'No bank' }),
    'negative: Cancellation failed. Try again or contact support.',
    0,
  ],
  [
    'no answer',
    () => Promise.reject(new AxiosError('Network Error', 'ERR_NETWORK')),
    'warning: The service did not answer, so this may have been done all the same. Check before you try again.',
    1,
  ],
])('stays open after %s, and loads the plans anew if they may have changed', async (_, answer, notice, loads) => {
  const { choose, send } = open(answer)
  await choose('Trying another platform')
  expect(await send()).toEqual({ notices: [notice], isClosed: false })
  expect(refresh).toHaveBeenCalledTimes(loads)
})

it('asks before it cancels a plan that was bought elsewhere while the dialog stood open', async () => {
  const { sent, choose, send } = open(() => ({ data: {} }))
  await choose('Trying another platform')
  present = { ...STARTER, currentPlan: { id: 3, name: 'Pro', cost: 2_499 } }
  await send()
  expect(vi.mocked(confirmAction).mock.lastCall?.[0].message).toContain('you are on Pro now')
  expect(sent).toEqual([])
})
