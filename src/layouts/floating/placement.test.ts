import { beforeEach, describe, expect, it } from 'vitest'
import { placeIn, storedPlace } from './placement'

const placement = { storageKey: 'place', offset: 92 }

describe('the place of a floating button', () => {
  beforeEach(() => localStorage.clear())

  it.each([
    ['left half', { x: 300, y: 400 }, { width: 1000, height: 800 }, { x: 8, y: 400 }],
    ['right half', { x: 500, y: 400 }, { width: 1000, height: 800 }, { x: 920, y: 400 }],
    ['above a narrow window', { x: 0, y: -50 }, { width: 700, height: 800 }, { x: 8, y: 72 }],
    ['below a narrow window', { x: 0, y: 900 }, { width: 700, height: 800 }, { x: 8, y: 648 }],
    ['above a wide window', { x: 0, y: -50 }, { width: 1200, height: 800 }, { x: 8, y: 8 }],
    ['below a wide window', { x: 0, y: 900 }, { width: 1200, height: 800 }, { x: 8, y: 720 }],
  ])('settles at the nearer side, clear of the edges: %s', (_, dropped, area, expected) => {
    expect(placeIn(area, placement, dropped)).toEqual(expected)
  })

  it('can be bound to the right side', () => {
    const bound = { ...placement, alwaysRight: true }
    expect(placeIn({ width: 1000, height: 800 }, bound, { x: 10, y: 300 })).toEqual({ x: 920, y: 300 })
  })

  const area = { width: 1000, height: 800 }

  it.each([
    ['nothing', null, { x: 920, y: 636 }],
    ['null', 'null', { x: 920, y: 636 }],
    ['a text', '"here"', { x: 920, y: 636 }],
    ['a coordinate of the wrong kind', '{"x":"8","y":100}', { x: 920, y: 636 }],
    ['no JSON', '{x', { x: 920, y: 636 }],
    ['a place', '{"x":8,"y":100}', { x: 8, y: 100 }],
  ])('is read from the browser, which may hold %s', (_, stored, expected) => {
    if (stored !== null) localStorage.setItem('place', stored)
    expect(placeIn(area, placement, storedPlace(placement))).toEqual(expected)
  })
})
