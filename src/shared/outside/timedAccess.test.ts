import { expect, it } from 'vitest'
import { hasTimedAccess } from './timedAccess'

const NOW = Date.parse('2026-01-05T10:00:00Z')
const KEY = 'some_access'

it.each([
  ['9 minutes 59 seconds ago', JSON.stringify({ timestamp: NOW - 599_000 }), true],
  ['in the future', JSON.stringify({ timestamp: NOW + 1000 }), true],
  ['10 minutes ago', JSON.stringify({ timestamp: NOW - 600_000 }), false],
  ['at no known time', '{}', false],
  ['in no readable way', '{broken', false],
])('lets in who was given access %s', (_, stored, expected) => {
  localStorage.setItem(KEY, stored)
  expect(hasTimedAccess(KEY, 600_000, NOW)).toBe(expected)
  expect(localStorage.getItem(KEY)).toBe(expected ? stored : null)
})
