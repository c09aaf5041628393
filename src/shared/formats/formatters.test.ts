import { describe, expect, it } from 'vitest'
import {
  compactSteps,
  formatMoney,
  formatNumber,
  formatPercent,
  formatRate,
  formatRupee,
  magnitude,
  money,
  percentOf,
  shortCount,
  toNumber,
  type AmountOptions,
} from './formatters'
import { gradeOf, knownTone, signTone, toneOf } from './tones'

it.each<[unknown, number]>([
  ['', 0],
  [null, 0],
  [undefined, 0],
  ['abc', 0],
  [Infinity, 0],
  [true, 0],
  ['12.5 lots', 12.5],
  [' 12,34,567.50 ', 1234567.5],
  ['-250', -250],
])('reads %j as %d', (value, number) => expect(toNumber(value)).toBe(number))

it('reads what is no number as the fallback', () => {
  expect([toNumber('', 5), toNumber(' , ', 5), toNumber(NaN, 5), toNumber(0, 5)]).toEqual([5, 5, 5, 0])
})

it.each<[unknown, string]>([
  [0, '₹0.00'],
  [undefined, '₹0.00'],
  ['-250', '₹-250.00'],
  [99.999, '₹100.00'],
  [1234567.5, '₹12,34,567.50'],
  [-1234.5, '₹-1,234.50'],
])('writes %j in rupees as %s', (value, text) => expect(formatRupee(value)).toBe(text))

it('groups and rounds as the browser does', () => {
  const sizes = [0, 0.05, 0.5, 1.005, 2.5, 8.345, 99.995, 999.5, 1e5, 1234567.125, 99_999_999.999, 13505006606.064999]
  for (const decimals of [
    [0, 0],
    [2, 2],
    [0, 2],
    [1, 3],
  ] as const) {
    const [minimumFractionDigits, maximumFractionDigits] = decimals
    const browser = new Intl.NumberFormat('en-IN', { minimumFractionDigits, maximumFractionDigits })
    for (const size of [...sizes, 1e-7, 4e15, 1e21]) {
      expect(formatNumber(size, { decimals: [...decimals] })).toBe(browser.format(size))
    }
  }
})

describe('forms of an amount', () => {
  const steps = compactSteps({ Cr: 2, L: 2, K: 1 })
  it.each<[unknown, AmountOptions, string]>([
    [-1500, {}, '-₹1,500.00'],
    [-1500, { sign: 'never' }, '₹1,500.00'],
    [0, { sign: 'always' }, '+₹0.00'],
    [0, { sign: 'aboveZero' }, '₹0.00'],
    [5, { sign: 'aboveZero', decimals: 0 }, '+₹5'],
    [0.4, { sign: 'aboveZero', decimals: 0 }, '₹0'],
    [-0.4, { decimals: 0 }, '₹0'],
    [-0.5, { decimals: 0 }, '-₹1'],
    [-5, { sign: 'always', minus: '−', minusPlace: 'after' }, '₹−5.00'],
    [1500.5, { decimals: [0, 2] }, '₹1,500.5'],
    [12_500_000, { steps }, '₹1.25Cr'],
    [-340_000, { steps }, '-₹3.40L'],
    [12_345, { steps }, '₹12.3K'],
    [999, { steps, decimals: 0 }, '₹999'],
    [99_999, { steps: compactSteps({ L: 2, K: 2 }) }, '₹100.00K'],
    ['soon', {}, '—'],
    [null, { missing: '₹0.00' }, '₹0.00'],
  ])('%j with %j is %s', (value, options, text) => expect(formatMoney(value, options)).toBe(text))

  it('has names for the forms that screens share', () => {
    expect([-250, '1500', null].map(money.wallet)).toEqual(['₹-250.00', '₹0.00', '₹0.00'])
    expect(money.signed('-640.25')).toBe('−₹640.25')
    expect(money.compact(-950)).toBe('-₹950')
    expect(formatPercent(2.184, { sign: 'always' })).toBe('+2.18%')
  })
})

it('tells profit, loss and grades apart, also for numbers that come as texts', () => {
  expect(['12', -0.01, '0', null].map((value) => toneOf(value))).toEqual(['profit', 'loss', 'neutral', 'neutral'])
  expect(['12', -0.01, '0', null].map(signTone)).toEqual(['profit', 'loss', 'profit', 'profit'])
  expect(['12', -0.01, '0', null].map(knownTone)).toEqual(['profit', 'loss', 'profit', 'neutral'])
  const steps = [
    [60, 'good'],
    [40, 'fair'],
    [-Infinity, 'poor'],
  ] as const
  expect([60, '59.9', -3, null].map((value) => gradeOf(value, steps))).toEqual(['good', 'fair', 'poor', undefined])
})

it('writes signed amounts, sizes and rates, and a missing value as zero', () => {
  const { signedFine, signedWhole, wholeAfter } = money
  expect([1250, -320.5, 1234567.8912, 0].map(signedFine)).toEqual(['+₹1,250', '−₹320.5', '+₹12,34,567.891', '+₹0'])
  expect([-234.6, null, '1250'].map(signedWhole)).toEqual(['−₹235', '+₹0', '+₹1,250'])
  expect([-1250, undefined].map(wholeAfter)).toEqual(['₹-1,250', '₹0'])
  expect([-1500, 250_000, 999.6, 25_000_000].map(magnitude.short)).toEqual(['1.5K', '2.5L', '1,000', '2.5Cr'])
  expect([-1500, 250_000, 999.6, 25_000_000].map(magnitude.shortToLakh)).toEqual(['1.5K', '2.5L', '1,000', '250.0L'])
  expect([999, '1500', 999_999, 1_000_000, null].map(shortCount)).toEqual(['999', '1.5K', '1000.0K', '1.0M', '0'])
  expect([55.25, '130', null].map(formatRate)).toEqual(['55.3%', '130.0%', '0.0%'])
})

it.each([
  [23, 40, 57.5],
  ['1', '4', 25],
  [1, 0, 0],
  [1, undefined, 0],
])('%s of %s is %s percent', (part, whole, percent) => expect(percentOf(part, whole)).toBe(percent))
