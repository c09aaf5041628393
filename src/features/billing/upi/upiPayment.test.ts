import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { AxiosError } from 'axios'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import { forgetDrafts, keepDraftsOf } from '@/shared/forms/keptDrafts'
import { notify } from '@/shared/steps/notify'
import { Refusal, fakeService } from '@/testing/fakeService'
import { showPage } from '@/testing/showPage'
import type { PlanCatalogue } from '@/types/billing'
import type { PaymentDesk } from '../payments/payment'
import { endArrived, paymentsUnderWay } from '../payments/underWay'
import UnsurePayment from '../payments/UnsurePayment.vue'
import { upiPayment } from './upiPayment'
import { isAppLink, useAppReturn } from './useAppReturn'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
const device = { platform: { is: { mobile: false } } }
vi.mock('quasar', async (load) => ({ ...(await load<object>()), useQuasar: () => device }))

const FormDialog = {
  props: ['modelValue', 'caption', 'canSave'],
  emits: ['submit'],
  template: '<form v-if="modelValue" @submit.prevent="canSave && $emit(\'submit\')">{{ caption }}<slot /></form>',
}
const QInput = {
  props: ['modelValue', 'label'],
  emits: ['update:modelValue'],
  template: '<input :name="label" :value="modelValue" @input="$emit(\'update:modelValue\', $event.target.value)">',
  methods: { focus: () => undefined },
}
const QBtn = { props: ['label', 'disable'], template: '<button :disabled="disable">{{ label }}</button>' }
const stubs = { FormDialog, QInput, QBtn, QIcon: true, QSeparator: true }

const PLAN = { id: 3, name: 'Pro', cost: 2_499 }
const ORDER = { plan: PLAN, seen: null }
const DETAILS = { plan_id: 3, plan_name: 'Pro', amount: '2499', upi_id: 'a@upi' }

let dialog: VueWrapper | undefined
let catalogue = shallowRef<PlanCatalogue | null>(null)
const desk = (): PaymentDesk => ({
  catalogue,
  orderOf: (plan) => ({ plan, seen: catalogue.value }),
  load: () => Promise.resolve(true),
  start: vi.fn(() => Promise.resolve()),
  refresh: vi.fn(() => Promise.resolve(true)),
  show: (draw) => void (dialog = mount({ render: () => draw(() => undefined) }, { global: { stubs } })),
})

const text = () => dialog?.text() ?? ''
const told = () => vi.mocked(notify).mock.calls.map(([type, notice]) => `${type}: ${notice}`)
const follow = async (reference: string, at = desk()) => {
  dialog = undefined
  await upiPayment.resume?.(new URLSearchParams({ upi_return: reference }), at)
  return at
}

async function claim(reference: string): Promise<void> {
  await dialog?.get('[name^=UTR]').setValue(reference)
  await dialog?.get('form').trigger('submit')
  await flushPromises()
}

beforeEach(() => {
  sessionStorage.clear()
  localStorage.clear()
  forgetDrafts()
  catalogue = shallowRef<PlanCatalogue | null>({ plans: [PLAN], pending_request: null })
  vi.mocked(notify).mockClear()
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => vi.useRealTimers())

it('asks for a return link’s payment once, and invites one claim until that is decided', async () => {
  const sent = fakeService(({ verb }) => ({ data: verb === 'get' ? DETAILS : {} }))
  await follow('r/1')
  expect(sent[0]?.path).toBe('/v1/upi/return/r%2F1')
  expect(text()).toContain('Pro — ₹2,499.00')
  expect(text()).not.toContain('Choose your UPI app')

  await claim(' 12345 ')
  expect(sent).toHaveLength(1)
  await claim(' 123456 ')
  expect(sent[1]?.body).toEqual({ method: 'submitUpiPaymentClaim', plan_id: 3, payment_reference: '123456' })

  catalogue.value = { plans: [PLAN], pending_request: { payment_method: 'upi' } }
  await follow('r/1')
  expect(text()).toContain('already under verification')
  expect(dialog?.find('input').exists()).toBe(false)

  // The request that waits now names no payment: it is only a wish for a plan.
  catalogue.value = { plans: [PLAN], pending_request: { requested_plan_name: 'Pro', payment_method: null } }
  await follow('r/1')
  expect(text()).not.toContain('already under verification')
  expect(sent).toHaveLength(2)

  // For anybody else, the service has to say whose payment it is.
  keepDraftsOf('12')
  await follow('r/1')
  expect(sent).toHaveLength(3)
})

it.each([
  [410, 'This UPI return link was already used. If you paid, submit your UTR from the plan card.'],
  [500, 'We could not load your UPI payment details. If you paid, submit your UTR from the plan card.'],
])('opens nothing for a link that is answered with %i', async (status, notice) => {
  fakeService(() => new Refusal(status))
  await follow('r2')
  expect(dialog).toBeUndefined()
  expect(told()).toEqual([`info: ${notice}`])
})

it('starts a new payment for who did not pay, if the plan is still there', async () => {
  fakeService(() => ({ data: { ...DETAILS, pending_claim_exists: true } }))
  const again = async () => {
    const at = await follow('r3')
    await dialog
      ?.findAll('button')
      .find((button) => button.text().includes('Pay again'))
      ?.trigger('click')
    return at
  }
  expect((await again()).start).toHaveBeenCalledWith({ plan: PLAN, seen: catalogue.value }, 'upi')
  const terms = [30, 2499, 6747].map((cost, id) => ({ id, label: `${id}`, cost }))
  catalogue.value = { plans: [{ ...PLAN, terms }] }
  expect((await again()).start).toHaveBeenCalledWith(expect.objectContaining({ term: terms[1] }), 'upi')
  catalogue.value = { plans: [{ ...PLAN, cost: 2_999 }] }
  expect((await again()).start).not.toHaveBeenCalled()
  expect(told()).toEqual(['info: Open the plan again from the list to retry the payment.'])
})

it('looks for a claim that got no answer before it may be sent again', async () => {
  const sent = fakeService(() => Promise.reject(new AxiosError('Network Error', 'ERR_NETWORK')))
  sessionStorage.setItem('orvix-upi-return--r1', '{"plan_id":3}')
  const at = desk()
  await upiPayment.begin?.(
    { mode: 'upi', payment: { plan_id: 3, upi_id: 'a@upi', plan_term_id: 31, apps: [] } },
    at,
    ORDER,
    'upi',
  )
  vi.mocked(at.refresh).mockImplementation(() => {
    catalogue.value = { plans: [PLAN], pending_request: { payment_reference: '123456' } }
    return Promise.resolve(true)
  })
  await claim('123456')
  expect(sent[0]?.body).toMatchObject({ plan_term_id: 31 })
  expect(text()).toContain('already under verification')
  expect(sessionStorage.getItem('orvix-upi-return--r1')).toContain('"pending_claim_exists":true')
})

it('leads back to a payment whose dialog has gone, with the reference as far as it was typed', async () => {
  keepDraftsOf('11')
  const sent = fakeService(() => ({ data: {} }))
  const at = desk()
  const payment = { plan_id: 3, plan_name: 'Pro', plan_term_id: 31, invoice_id: 8, amount: 2499, upi_id: 'a@upi' }
  await upiPayment.begin?.({ mode: 'upi', payment }, at, ORDER, 'upi')
  await dialog?.get('[name^=UTR]').setValue('4123')
  dialog?.unmount()

  const [kept] = paymentsUnderWay.value
  const notice = kept && mount(UnsurePayment, { props: { payment: kept, desk: at }, global: { stubs } })
  expect(notice?.text()).toContain('Have you paid for Pro — ₹2,499.00 by UPI?')
  await notice?.get('a').trigger('click')
  expect(dialog?.get<HTMLInputElement>('[name^=UTR]').element.value).toBe('4123')
  expect(text()).not.toContain('Choose your UPI app')
  await claim('412345678901')
  expect(sent[0]?.body).toMatchObject({ plan_term_id: 31, invoice_id: 8, payment_reference: '412345678901' })
  expect(paymentsUnderWay.value).toEqual([])
})

it('leads back to the payment of a return link until its plan is there, or it was not made', async () => {
  fakeService(() => ({ data: DETAILS }))
  const asked = () => paymentsUnderWay.value.map(({ name }) => name)
  await follow('r5')
  expect(asked()).toEqual(['Pro — ₹2,499.00'])
  endArrived({ plans: [PLAN], subscription: { expires_at: '2026-04-14' } })
  expect(asked()).toHaveLength(1)
  // The payment was claimed in another tab, and staff have approved it.
  endArrived({ plans: [PLAN], currentPlan: PLAN })
  expect(asked()).toEqual([])
  await follow('r5')
  expect(asked()).toEqual([])

  await follow('r6')
  expect(asked()).toHaveLength(1)
  await dialog?.findAll('button').at(-1)?.trigger('click')
  expect(asked()).toEqual([])

  fakeService(() => ({ data: { ...DETAILS, pending_claim_exists: true } }))
  await follow('r7')
  expect(asked()).toEqual([])
})

it.each([
  [false, true],
  [true, false],
])('draws the code on a phone or tablet (%s): %s', async (mobile, isDrawn) => {
  device.platform.is.mobile = mobile
  await upiPayment.begin?.(
    { mode: 'upi', payment: { plan_id: 3, upi_id: 'a@upi', qr_data: 'upi://pay' } },
    desk(),
    ORDER,
    'upi',
  )
  expect(dialog?.find('svg[role=img]').exists()).toBe(isDrawn)
  expect(text()).toContain('Orvix Bot')
})

it('welcomes who comes back from a payment app, but not from its opening', () => {
  vi.useFakeTimers()
  const assign = vi.spyOn(window.location, 'assign').mockReturnValue()
  const scope = effectScope()
  const { isBack, openApp } = scope.run(useAppReturn) ?? {}
  showPage('hidden')
  vi.advanceTimersByTime(5_000)
  showPage('visible')
  openApp?.('upi://pay?pa=a@upi')
  expect(assign).toHaveBeenCalledWith('upi://pay?pa=a@upi')
  vi.advanceTimersByTime(1_000)
  showPage('hidden')
  showPage('visible')
  expect(isBack?.value).toBe(false)
  vi.advanceTimersByTime(500)
  window.dispatchEvent(new Event('focus'))
  expect(isBack?.value).toBe(true)
  scope.stop()
})

it.each([
  ['upi://pay?pa=x', true],
  ['tez://upi/pay?pa=x', true],
  ['intent://pay#Intent;scheme=upi;end', true],
  ['https://pay.example', true],
  ['JavaScript:alert(1)', false],
  ['data:text/html,x', false],
  ['blob:https://a.example/1', false],
  ['file:///etc', false],
  ['pay', false],
])('opens %s as an app: %s', (address, expected) => expect(isAppLink(address)).toBe(expected))
