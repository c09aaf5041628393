import { expect, it } from 'vitest'
import { healthOf } from './health'

it.each([
  [3, 4, 75, 'warn'],
  [4, 5, 80, 'profit'],
  [1, 2, 50, 'warn'],
  [2, 3, 67, 'warn'],
  [0, 3, 0, 'loss'],
  [0, 0, 0, 'loss'],
])('%i of %i services make %i percent', (online, total, health, tone) => {
  const services = Array.from({ length: total }, (_, place) => ({ status: place < online }))
  expect(healthOf(services)).toEqual({ total, online, offline: total - online, health, tone })
})
