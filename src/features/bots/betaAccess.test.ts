import { expect, it } from 'vitest'
import { developerCode, hasBetaAccess } from './betaAccess'

const NOW = Date.parse('2026-01-05T10:00:00Z')
const KEY = 'beta_backtest_access'

it.each([
  ['9 minutes 59 seconds ago', JSON.stringify({ timestamp: NOW - 599_000 }), true],
  ['in the future', JSON.stringify({ timestamp: NOW + 1000 }), true],
  ['10 minutes ago', JSON.stringify({ timestamp: NOW - 600_000 }), false],
  ['at no known time', '{}', false],
  ['in no readable way', '{broken', false],
])('lets in who was given access %s', (_, stored, expected) => {
  localStorage.setItem(KEY, stored)
  expect(hasBetaAccess(NOW)).toBe(expected)
  expect(localStorage.getItem(KEY)).toBe(expected ? stored : null)
})

it('writes ten lines of code', () => {
  const lines = developerCode('ABC', 'https://api.example').split('\n')
  expect(lines).toHaveLength(10)
  expect(lines[5]).toContain('ABC')
})
