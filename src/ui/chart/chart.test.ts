import { expect, it, test } from 'vitest'
import { beside, placeLabels, type Box } from './labelPlaces'
import { rangesOnOneZero, roundedRange } from './valueRanges'

const room = { x: 0, y: 0, width: 100, height: 100 }
const size = { width: 30, height: 10 }
const above = (name: string, x: number, y: number) => ({ name, places: [beside(x, y, 'above', size)] })

test.each<[string, { name: string; places: Box[] }[], Box[], Record<string, [x: number, y: number]>]>([
  ['the later of two that touch', [above('a', 40, 50), above('b', 60, 52)], [], { a: [25, 36] }],
  ['one that a bar would cover', [above('a', 40, 50)], [{ x: 50, y: 10, width: 10, height: 90 }], {}],
  ['one that has no room above', [above('a', 40, 5)], [], {}],
  ['none that can move along the edge', [above('a', 4, 50), above('b', 97, 50)], [], { a: [0, 36], b: [70, 36] }],
  [
    'none that has another place',
    [above('a', 40, 50), { name: 'b', places: [beside(40, 50, 'above', size), beside(40, 50, 'below', size)] }],
    [],
    { a: [25, 36], b: [25, 54] },
  ],
])('leaves out %s', (_, labels, taken, expected) => {
  const placed = placeLabels(labels, taken, room).map(({ label, box }) => [label.name, [box.x, box.y]])
  expect(Object.fromEntries(placed)).toEqual(expected)
})

it('draws a label that `stays` over bars, but never over another label', () => {
  const bars = [{ x: 0, y: 0, width: 100, height: 100 }]
  const places = [beside(40, 50, 'above', size), beside(40, 50, 'below', size)]
  const placed = placeLabels([{ places, stays: true }, { places, stays: true }, { places }], bars, room)
  expect(placed.map(({ box }) => box)).toEqual(places)
})

test.each([
  [-1600, 1400, 5, { min: -2000, max: 2000, interval: 1000 }],
  [0, 0.7, 4, { min: 0, max: 0.8, interval: 0.2 }],
])('divides %d to %d at round numbers', (low, high, parts, expected) => {
  expect(roundedRange(low, high, parts)).toEqual(expected)
})

it('draws the zeros of two axes at one height, and keeps all values inside', () => {
  const extents = [
    [-30_000, 40_000],
    [-56_000, -10],
    [0, 0],
  ] as const
  const ranges = rangesOnOneZero(extents, 5)
  const zeros = ranges.map(({ min, max }) => -min / (max - min))
  for (const [at, { min, max }] of ranges.entries()) {
    expect(zeros[at]).toBeCloseTo(zeros[0] ?? NaN)
    expect(min <= (extents[at]?.[0] ?? 0)).toBe(true)
    expect(max >= (extents[at]?.[1] ?? 0)).toBe(true)
  }
})
