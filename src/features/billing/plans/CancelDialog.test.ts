import { flushPromises, mount } from '@vue/test-utils'
import { AxiosError } from 'axios'
import { beforeEach, expect, it, vi } from 'vitest'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import CancelDialog from './CancelDialog.vue'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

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

function open(answer: () => unknown) {
  const sent = fakeService(answer)
  const dialog = mount(CancelDialog, {
    props: { modelValue: true, refresh },
    global: { stubs: { FormDialog, QInput } },
  })
  const form = dialog.getComponent(FormDialog)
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
  expect(sent.map(({ body }) => body)).toEqual([{ method: 'cancelPaidPlanSubscription', reason: 'fives' }])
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
