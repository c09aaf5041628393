import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ageText, countText, figuresOf, preview, rupees, signedRupees, timeText } from './figures'

const NOW = new Date('2026-03-14T12:00:00+05:30')
beforeEach(() => vi.useFakeTimers({ now: NOW }))
afterEach(() => void vi.useRealTimers())

it.each([
  [countText, undefined, '0'],
  [countText, 1234567, '12,34,567'],
  [countText, 0.12345, '0.123'],
  [countText, 'many', 'many'],
  [rupees, -1234.5, '₹-1,234.5'],
  [signedRupees, 0, '+₹0'],
  [signedRupees, -1234.5, '-₹1,234.5'],
  [signedRupees, '1234.5', '+₹1,234.5'],
])('writes figures exactly, %o of %o', (write, value, text) => {
  expect(write(value)).toBe(text)
})

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
it.each([
  [-4 * HOUR, '0m ago'],
  [59 * MINUTE, '59m ago'],
  [HOUR, '1h ago'],
  [DAY - MINUTE, '23h ago'],
  [7 * DAY - HOUR, '6d ago'],
  [7 * DAY, '7 Mar'],
])('tells an age of %d ms in its largest unit', (passed, text) => {
  expect(ageText(new Date(NOW.getTime() - passed).toISOString())).toBe(text)
})

it('says that a time or a text is missing, and shortens long texts', () => {
  expect(ageText(null)).toBe('N/A')
  expect(ageText('', 'never')).toBe('never')
  expect(timeText('')).toBe('N/A')
  expect([preview(null), preview('a'.repeat(80)), preview('a'.repeat(81))]).toEqual([
    '',
    'a'.repeat(80),
    `${'a'.repeat(80)}...`,
  ])
})

it('tells a good rate from a bad one at a half, and no loss from a loss at zero', () => {
  const tones = (winRate: number, totalPnl: number) => {
    const { winRate: rate, pnl } = figuresOf({ winRate, totalPnl })
    return [rate.tone, pnl.tone]
  }
  expect(tones(50, 0)).toEqual(['profit', 'profit'])
  expect(tones(49.99, -0.01)).toEqual(['loss', 'loss'])
})
