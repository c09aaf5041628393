import { describe, expect, it, test } from 'vitest'
import type { Trade } from '@/types/trade'
import { playLength, sceneAt, standstill } from './story'

test.each([
  [undefined, 5000],
  [0, 5000],
  ['65', 6500],
  [200, 8000],
])('a trade held for %s minutes plays for %s ms', (holdingInMinutes, length) =>
  expect(playLength({ id: 1, holdingInMinutes })).toBe(length),
)

describe('the play of a trade', () => {
  const trade: Trade = { id: 1, openLtp: 100, closeLtp: '160', lotSize: 10, unit: 2, totalInvest: 2000, totalPNL: 1153 }

  it.each([
    [-1, { phase: 'before', openPrice: 0 }],
    [0, { phase: 'open', openPrice: 0 }],
    [999, { phase: 'open' }],
    [1000, { phase: 'run', openPrice: 100, currentPrice: 100, running: 0 }],
    [2375, { phase: 'run', currentPrice: 130, running: 600 }],
    [3750, { phase: 'close', currentPrice: 160 }],
    [4500, { phase: 'result', result: 0 }],
    [5000, { phase: 'result', result: 1153 }],
  ])('shows at %i ms %o', (elapsed, scene) => expect(sceneAt(trade, elapsed)).toMatchObject(scene))

  it('gains from a falling price after a sell, and counts missing lots as one', () => {
    expect(sceneAt({ ...trade, isSell: true }, 2375).running).toBe(-600)
    expect(sceneAt({ ...trade, lotSize: undefined, unit: undefined }, 2375).running).toBe(-1870)
  })

  it.each([
    [500, 'open', 999],
    [2000, 'run', 2000],
    [4600, 'result', 5000],
  ])('paused at %i ms in the phase "%s", stops at %i ms', (elapsed, phase, end) => {
    expect(standstill(trade, elapsed)).toBe(end)
    expect(sceneAt(trade, end).phase).toBe(phase)
  })
})
