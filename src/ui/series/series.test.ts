import { expect, it } from 'vitest'
import type { ChartMarker } from './series'
import { drawableMarkers, drawablePoints } from './seriesData'
import { crosshairText, headText, isIntraday } from './seriesTimes'
import { nearestMarker, tooltipPlace } from './seriesTooltip'
import { keptRange, zoomedRange } from './seriesView'

const inIndia = (time: string) => Date.parse(`2025-01-03T${time}+05:30`) / 1000
const ten = inIndia('10:00:00')

it('draws points in order of time, one for each second, and leaves out what has no time or value', () => {
  const points = drawablePoints([
    { time: ten + 60, value: 3 },
    { time: ten + 0.2, value: 1 },
    { time: ten + 0.9, value: 2 },
    { time: NaN, value: 4 },
    { time: 'soon', value: 5 },
    { time: ten + 90, value: NaN },
  ])
  expect(points).toEqual([
    { time: ten, value: 2 },
    { time: ten + 60, value: 3 },
  ])

  const marker = (id: string, time: number): ChartMarker => ({
    id,
    time,
    position: 'aboveBar',
    shape: 'arrowUp',
    color: 'red',
  })
  const given = [marker('late', ten + 61), marker('b', ten + 30), marker('a', ten), marker('c', ten + 30.5)]
  expect(
    drawableMarkers([...given, marker('early', ten - 1), marker('none', NaN)], points).map(({ id }) => id),
  ).toEqual(['a', 'b', 'c'])
})

it.each([
  ['two points of one day', [ten, ten + 600], true],
  ['one point', [ten], true],
  ['the two sides of midnight', [inIndia('23:59:00'), inIndia('23:59:00') + 120], false],
  ['days', ['2025-01-03', '2025-01-04'], false],
  ['nothing', [], false],
])('tells whether times lie on one day in India: %s', (_, times, expected) => {
  expect(isIntraday(times)).toBe(expected)
})

it('writes times of day in Indian time, and days as they are', () => {
  expect(headText(ten, true)).toBe('10:00 am')
  expect(headText(ten, false)).toBe('03 Jan, 10:00 am')
  expect(crosshairText(ten, false)).toBe('03 Jan')
  const day = { year: 2025, month: 1, day: 3 }
  expect(headText('2025-01-03', true)).toBe('03 Jan 2025')
  expect(headText(day, true)).toBe('03 Jan 2025')
  expect(crosshairText(day, true)).toBe('03 Jan')
})

const minutes = (from: number, count: number) => Array.from({ length: count }, (_, place) => (from + place) * 60)

it.each([
  ['all stays all', { from: 0, to: 9 }, minutes(3, 12), null],
  ['the newest part moves on', { from: 4, to: 9 }, minutes(0, 12), { from: 6, to: 11 }],
  ['an older part keeps its time', { from: 4, to: 6.5 }, minutes(3, 10), { from: 1, to: 3.5 }],
  ['a part that has gone gives way to all', { from: 1, to: 3 }, minutes(20, 10), null],
])('keeps what is looked at while the window slides: %s', (_, range, now, expected) => {
  expect(keptRange(range, minutes(0, 10), now)).toEqual(expected)
})

it.each([
  ['a notch of the wheel adds a fifth, around the pointer', 100, { from: 7.5, to: 31.5 }],
  ['a faster turn adds no more', 900, { from: 7.5, to: 31.5 }],
  ['a small step of a pinch takes away a twentieth', -5, { from: 10.625, to: 29.625 }],
])('zooms by the wheel: %s', (_, delta, expected) => {
  const { from, to } = zoomedRange({ from: 10, to: 30 }, delta, 0.625)
  expect(from).toBeCloseTo(expected.from)
  expect(to).toBeCloseTo(expected.to)
})

it.each([
  ['right and above', { x: 50, y: 150 }, { left: 64, top: 96 }],
  ['left near the right edge', { x: 290, y: 150 }, { left: 176, top: 96 }],
  ['below near the top', { x: 50, y: 20 }, { left: 64, top: 34 }],
])('puts a tooltip where it fits: %s', (_, spot, expected) => {
  const tooltip = { ...spot, offset: 14, head: '', rows: [] }
  expect(tooltipPlace(tooltip, { width: 100, height: 40 }, { width: 300, height: 200 })).toEqual(expected)
})

it('finds the marker that the pointer means', () => {
  const look = { time: ten, shape: 'circle', color: 'red' } as const
  const markers = [
    { marker: { ...look, position: 'aboveBar' as const, text: 'above' }, x: 100, y: 100 },
    { marker: { ...look, position: 'belowBar' as const, text: 'below' }, x: 100, y: 100 },
    { marker: { ...look, position: 'inBar' as const, text: 'off the scale' }, x: null, y: 69 },
  ]
  const named = (x: number, y: number) => nearestMarker(markers, { x, y })?.marker.text
  expect([named(105, 75), named(95, 125), named(100, 100), named(115, 69)]).toEqual([
    'above',
    'below',
    undefined,
    undefined,
  ])
})
