import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import { foundMethods, startValues, toCategories, type ApiMethod } from './catalogue'
import MethodList from './MethodList.vue'
import MethodPanel from './MethodPanel.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(false)
})

const slot = { template: '<div><slot /></div>' }

const categories = toCategories({
  account: { label: 'Account', methods: { getFunds: { label: 'Funds', description: 'Money' } } },
  market: {
    label: 'Market',
    methods: { quote: { label: 'Last', params: { token: { default: 'OWN' }, count: { type: 'number' } } } },
  },
})
const [funds, quote] = categories.flatMap(({ methods }) => methods) as [ApiMethod, ApiMethod]

it.each([
  ['  ', ['getFunds', 'quote']],
  [null, ['getFunds', 'quote']],
  [' MONEY', ['getFunds']],
  ['QuO', ['quote']],
  ['market', []],
])('finds methods by label, description and key: %j', (text, keys) => {
  expect(foundMethods(categories, text).flatMap(({ methods }) => methods.map(({ key }) => key))).toEqual(keys)
})

it('opens the categories with a match while a filter is set, and folds them again afterwards', async () => {
  const stubs = {
    Panel: slot,
    LoadState: slot,
    QItem: slot,
    QItemSection: slot,
    QIcon: true,
    QInput: { name: 'Filter', template: '<i />' },
    QExpansionItem: { name: 'Fold', props: ['modelValue'], template: '<div><slot /></div>' },
  }
  const list = mount(MethodList, {
    props: { modelValue: null, categories, loading: false, failed: null },
    global: { stubs },
  })
  const opened = () => list.findAllComponents({ name: 'Fold' }).map((fold) => Boolean(fold.props('modelValue')))
  const type = async (text: string) => {
    list.getComponent({ name: 'Filter' }).vm.$emit('update:modelValue', text)
    await flushPromises()
  }
  expect(opened()).toEqual([true, false])
  await type('last')
  expect(opened()).toEqual([true])
  await type('')
  expect(opened()).toEqual([true, false])
})

it('starts an instrument field with the usual instrument, or else with its own default', () => {
  const options = [{ id: 1, script: 'USUAL', name: 'Usual' }]
  expect(startValues(quote, { indices: [], options })).toEqual({ token: 'USUAL', count: undefined })
  expect(startValues(quote, { indices: [], options: [] }).token).toBe('OWN')
})

const stubs = {
  QIcon: true,
  FieldControl: true,
  DerivativeInstrumentPicker: true,
  QBtn: { props: ['label'], template: '<button>{{ label }}</button>' },
}

function open(method: ApiMethod, answer: () => unknown) {
  const sent = fakeService(answer)
  const defaults = { indices: [], options: [] }
  const props = { method, category: 'Any', accountId: null, defaults }
  const panel = mount(MethodPanel, { props, global: { stubs } })
  const execute = async () => {
    await panel
      .findAll('button')
      .find((button) => button.text() === 'Execute')
      ?.trigger('click')
    await flushPromises()
  }
  return { panel, sent, execute }
}

it('sends only the parameters that are set, and shows a refusal without a notice', async () => {
  const { panel, sent, execute } = open(
    quote,
    () => new Refusal(400, { success: false, error: 'Bad token', error_class: 'Invalid', execution_time_ms: 31 }),
  )
  await execute()
  expect(sent[0]?.body).toEqual({ method: 'quote', account_id: null, params: { token: 'OWN' } })
  for (const text of ['"error": "Bad token"', '"class": "Invalid"', '31ms']) expect(panel.text()).toContain(text)
  expect(notify).not.toHaveBeenCalled()
})

it('asks before it repeats a call without an answer', async () => {
  const { panel, sent, execute } = open(funds, () => new Refusal(504))
  await execute()
  expect(panel.text()).toContain('This method has no parameters.')
  expect(panel.text()).toContain('this may have been done all the same')
  await execute()
  expect(confirmAction).toHaveBeenCalledOnce()
  expect(sent).toHaveLength(1)
})
