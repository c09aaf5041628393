import { expect, it } from 'vitest'
import type { PlanInvoice } from '@/types/wallet'
import { amountOf, metaOf, methodOf } from './receiptTexts'

it.each<[string, Omit<PlanInvoice, 'id'>, string]>([
  [
    'a month',
    {
      number: 'R-7',
      issued_at: '2026-03-01',
      paid_at: '2026-03-04T20:00:00Z',
      period_start: '2026-03-05',
      period_end: '2026-04-04',
      payment_reference: 'pay_1',
    },
    'R-7 · 05 Mar 2026 · 05 Mar 2026 – 04 Apr 2026 · Ref pay_1',
  ],
  [
    'for life',
    { number: 'R-8', issued_at: '2026-03-01', is_lifetime: true, period_start: '2026-03-05', period_end: '2026-04-04' },
    'R-8 · 01 Mar 2026 · Lifetime access',
  ],
  ['without an end', { number: 'R-9', issued_at: 'soon', period_start: '2026-03-05' }, 'R-9 · soon'],
  ['without anything', {}, '—'],
])('tells of a receipt %s', (_, receipt, text) => expect(metaOf({ id: 1, ...receipt }).join(' · ')).toBe(text))

it.each([
  [{ total: 1499.5, payment_method: 'upi' }, '₹1,500', 'UPI'],
  [{ total: '124999', payment_method: '' }, '₹1,24,999', 'MANUAL'],
  [{}, '₹0', 'MANUAL'],
])('tells what was paid, and how', (receipt, amount, method) => {
  expect(amountOf({ id: 1, ...receipt })).toEqual(amount)
  expect(methodOf({ id: 1, ...receipt })).toEqual(method)
})
