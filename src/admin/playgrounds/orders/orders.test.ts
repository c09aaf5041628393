import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import { toAccountOption, usualAccount } from '../accounts'
import OrderManagerPlaygroundPage from './OrderManagerPlaygroundPage.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(false)
})

const slotted = { template: '<div><slot /></div>' }
const chooser = (name: string) => ({ name, props: ['modelValue'], template: '<i />' })
const stubs = {
  QPage: slotted,
  QIcon: true,
  DataTable: true,
  AttemptDialog: true,
  DematAccountSelect: chooser('DematAccountSelect'),
  DerivativeInstrumentPicker: chooser('DerivativeInstrumentPicker'),
  FieldSet: chooser('FieldSet'),
  QBtn: { props: ['label', 'disable'], template: '<button :disabled="disable">{{ label }}</button>' },
}

async function open(execute: () => unknown) {
  const state = { history: (): unknown => ({ data: [], total: 0, last_page: 1 }) }
  const sent = fakeService(({ path }) => (path.endsWith('/execute') ? execute() : state.history()))
  const page = mount(OrderManagerPlaygroundPage, { global: { stubs } })
  const choose = async (name: string, value: unknown) => {
    page.getComponent({ name }).vm.$emit('update:modelValue', value)
    await flushPromises()
  }
  await choose('DematAccountSelect', 7)
  await choose('DerivativeInstrumentPicker', 'NIFTY')
  const button = page.findAll('button').find((one) => one.text() === 'Place Order')
  sent.splice(0)
  const place = async () => {
    await button?.trigger('click')
    await flushPromises()
    return sent.splice(0).map(({ path }) => path.split('/').at(-1))
  }
  return { page, state, sent, choose, place, button }
}

const broken = { success: false, error: 'Too late', error_class: 'Closed', execution_time_ms: 12 }

it.each<[string, unknown, string, string[]]>([
  [
    'an order that went through a proxy',
    {
      success: true,
      data: { trade_id: '70' },
      order_id: 'X1',
      routed_via: 'proxy',
      order_manager_name: 'om',
      execution_time_ms: 9,
    },
    'Order placed: X1',
    ['Order Placed', 'Order ID: X1', 'Proxy (om)', '"trade_id": "70"', '9ms'],
  ],
  ['an order without an id', { success: true, routed_via: 'direct' }, 'Order placed: OK', ['Order Placed', 'Direct']],
  [
    'a refusal',
    broken,
    'Order placement returned failure',
    ['Error', '"error": "Too late"', '"class": "Closed"', '12ms'],
  ],
  ['a refusal with an error status', new Refusal(422, broken), 'Too late', ['Error', '"class": "Closed"', '12ms']],
  ['a refusal without a reason', new Refusal(400), 'Order failed', ['Error']],
])('shows %s, and loads the history', async (_, answer, notice, texts) => {
  const { page, place } = await open(() => answer)
  expect(await place()).toEqual(['execute', 'history'])
  expect(vi.mocked(notify).mock.calls.map(([, text]) => text)).toEqual([notice])
  for (const text of texts) expect(page.text()).toContain(text)
})

it('loads the history after an order without an answer, and asks before it sends another', async () => {
  let answer: unknown = new Refusal(504)
  const { page, state, place } = await open(() => answer)
  state.history = () => new Refusal(503)
  expect(await place()).toEqual(['execute', 'history'])
  expect(page.text()).toContain('this may have been done all the same')
  expect(await place()).toEqual(['history'])
  state.history = () => ({ data: [], total: 0 })
  expect(await place()).toEqual(['history'])
  expect(await place()).toEqual([])
  expect(confirmAction).toHaveBeenCalledWith(expect.objectContaining({ title: 'Place another order?' }))
  vi.mocked(confirmAction).mockResolvedValue(true)
  answer = { success: true }
  expect(await place()).toContain('execute')
})

it('drops the answer with another instrument, and places an order only with an account, an instrument and readable numbers', async () => {
  const { page, choose, place, button } = await open(() => ({ success: true, order_id: 'X1', execution_time_ms: 9 }))
  await place()
  await choose('DerivativeInstrumentPicker', 'SENSEX')
  expect(page.text()).not.toContain('X1')
  expect(page.text()).toContain('9ms')
  for (const [name, missing, given] of [
    ['FieldSet', { qty: null }, { qty: 2 }],
    ['FieldSet', { qty: 2, price: NaN }, { qty: 2, price: null }],
    ['DematAccountSelect', null, 7],
    ['DerivativeInstrumentPicker', '', 'NIFTY'],
  ] as const) {
    await choose(name, missing)
    expect(button?.attributes()).toHaveProperty('disabled')
    await choose(name, given)
    expect(button?.attributes()).not.toHaveProperty('disabled')
  }
})

it('starts with an account of the staff, or else with the first one', () => {
  const account = (id: number, is_admin: boolean) =>
    toAccountOption({ id, name: 'Own', provider_uid: 'AB1', user_id: 3, user_email: 'a@b.example', is_admin })
  expect(account(5, false)).toMatchObject({ label: 'Own (AB1)', sub: 'User: a@b.example | ID: 5' })
  expect(usualAccount([account(1, false), account(2, true), account(3, true)])).toBe(2)
  expect(usualAccount([account(1, false), account(2, false)])).toBe(1)
  expect(usualAccount([])).toBeNull()
})
