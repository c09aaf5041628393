import { expect, it } from 'vitest'
import { placeCard, spotlightRound, type Box } from './placeCard'
import type { Placement } from './tourCatalogue'

const area = { width: 1000, height: 800 }
const card = { width: 300, height: 180 }
const box = (left: number, top: number, width = 100, height = 40): Box => ({ left, top, width, height })

it.each<[string, Box, Placement | undefined, { left: number; top: number }]>([
  ['below when nothing is preferred', box(400, 100), undefined, { left: 300, top: 152 }],
  ['above when there is no room below', box(400, 700), 'bottom', { left: 300, top: 508 }],
  ['below when there is no room above', box(400, 50), 'top', { left: 300, top: 102 }],
  [
    'on the preferred side when the other has less room still',
    box(400, 100, 100, 560),
    'bottom',
    { left: 300, top: 608 },
  ],
  ['left when there is no room to the right', box(800, 300), 'right', { left: 488, top: 230 }],
  ['right when there is no room to the left', box(100, 300), 'left', { left: 212, top: 230 }],
  ['inside the window at its left edge', box(0, 100), 'bottom', { left: 12, top: 152 }],
  ['inside the window at its right edge', box(950, 100), 'bottom', { left: 688, top: 152 }],
])('places the card %s', (_, element, preferred, expected) => {
  expect(placeCard(element, card, area, preferred)).toEqual(expected)
})

it('keeps the left edge in a window that is narrower than the card', () => {
  expect(placeCard(box(0, 100), card, { width: 310, height: 800 }).left).toBe(12)
})

it('frames an element in whole pixels', () => {
  expect(spotlightRound(box(10.4, 20.6, 99.5, 40))).toEqual({ left: 4, top: 15, width: 112, height: 52 })
})
