import { beforeEach, expect, it } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { keepDraftsOf } from '@/shared/forms/keptDrafts'
import { isPlanAwaited, noteRequest, openPayments, openPlanPayments, type OpenPayment } from './paymentsUnderWay'

const isAny = (value: unknown): value is OpenPayment => isRecord(value)
const DAY = 24 * 3_600_000
const payment = { by: 'card', reference: '7', sentAt: Date.now() }

beforeEach(() => localStorage.clear())

it('keeps payments for the one who has made them, for each purpose by itself', () => {
  const plans = openPlanPayments(isAny)
  const seats = openPayments('seats', isAny)
  keepDraftsOf('11')
  seats.keep(payment)
  expect(seats.kept()).toEqual([payment])
  expect(plans.kept()).toEqual([])
  expect(isPlanAwaited()).toBe(false)
  plans.keep(payment)
  seats.show()
  keepDraftsOf('12')
  expect(seats.kept()).toEqual([])
  expect(seats.shown.value).toEqual([])
  expect(isPlanAwaited()).toBe(false)
  keepDraftsOf('11')
  expect(plans.end(payment)).toBe(true)
  expect(plans.end(payment)).toBe(false)
  expect(seats.kept()).toEqual([payment])
  noteRequest(true)
  expect(isPlanAwaited()).toBe(true)
  noteRequest(false)
  expect(isPlanAwaited()).toBe(false)
})

it('awaits no plan for a payment that nobody has looked after for a week', () => {
  const plans = openPlanPayments(isAny)
  for (const [days, isAwaited] of [
    [6, true],
    [8, false],
  ] as const) {
    plans.keep({ ...payment, sentAt: Date.now() - days * DAY })
    expect(isPlanAwaited()).toBe(isAwaited)
  }
})

it('tells no longer of what has ended in another tab', () => {
  const plans = openPlanPayments(isAny)
  const other = { ...payment, reference: '8' }
  plans.keep(payment)
  plans.keep(other)
  plans.show(other)
  const here = plans.shown.value
  const beside = openPlanPayments(isAny)
  beside.end(payment)
  window.dispatchEvent(new StorageEvent('storage'))
  expect(plans.shown.value).toEqual(here.slice(1))
})

it('reads what is stored in another form as none', () => {
  localStorage.setItem('orvix_payments', '[1]')
  expect(openPlanPayments(isAny).kept()).toEqual([])
})
