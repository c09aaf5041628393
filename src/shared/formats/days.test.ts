import { expect, it } from 'vitest'
import { isPeriod, usualDay } from './days'

it.each([
  ['2026-03-10', true],
  ['2000-01-01', true],
  ['2099-12-31', true],
  ['', true],
  [null, true],
  ['2026-03-10T04:30:00.000Z', true],
  ['9:05:07 pm, 3/1/2025', true],
  ['0026-03-10', 'Check the year'],
  ['0202-03-10', 'Check the year'],
  ['1999-12-31', 'Check the year'],
  ['20266-03-10', 'Check the year'],
  ['+020266-03-10T04:30:00.000Z', 'Check the year'],
])('checks the year of %j: %s', (day, expected) => {
  expect(usualDay(day)).toBe(expected)
})

it.each([
  ['2026-03-10', '2026-03-10', true],
  ['2026-03-11', '2026-03-10', false],
  ['0026-03-10', '2026-03-10', false],
  ['2026-03-10', '20266-03-10', false],
  ['', '2026-03-10', false],
  ['2026-03-10', '', false],
])('tells whether %s to %s is a period: %s', (start, end, expected) => {
  expect(isPeriod(start, end)).toBe(expected)
})
