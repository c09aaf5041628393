import { expect, it, test } from 'vitest'
import type { MarketTimeLogSeries, TimeLogPoint } from '@/types/market'
import {
  changeOf,
  expiryLabel,
  formatIndexValue,
  indexLookOf,
  pointTime,
  seriesExtremes,
  sparklinePaths,
} from './indexCards'

const HOUR = 3_600_000
const seriesFrom = (...timeLogs: TimeLogPoint[]): MarketTimeLogSeries => ({
  label: 'NIFTY',
  script: '',
  currentLtp: 0,
  updatedAt: '',
  timeLogs,
})
const levels = (...values: (number | string)[]) => seriesFrom(...values.map((ltp, at) => ({ ltp, time: `10:0${at}` })))

test.each([
  ['NIFTY 50', 'NIFTY', 'nifty_50'],
  ['BANKNIFTY', 'BANKNIFTY', 'bank_nifty'],
  ['NIFTY MID SELECT', 'MIDCPNIFTY', 'nifty_mid_select'],
  ['GIFT NIFTY', 'GIFT NIFTY', undefined],
])('the index %s is shown as %s and leads to %s', (label, shortName, key) => {
  expect(indexLookOf(label)).toMatchObject({ shortName, ...(key && { key }) })
  expect(indexLookOf(label).key).toBe(key)
})

test.each([
  [9999.99, '9999.99'],
  [10_000, '10.00K'],
  [22_150.35, '22.15K'],
  [null, '—'],
])('a level of %s reads %s', (level, text) => {
  expect(formatIndexValue(level)).toBe(text)
})

test.each([
  [110, 10, '+10.00', '10.00%', 'profit'],
  ['90', '-10', '-10.00', '-10.00%', 'loss'],
  [100, 0, '+0.00', '0.00%', 'profit'],
  [24_385, -0.5, '-0.50', '0.00%', 'loss'],
  [0, 5, '+5.00', '0.00%', 'profit'],
  [5, 5, '+5.00', '0.00%', 'profit'],
  [5, '', '—', '—', 'neutral'],
  ['', 5, '+5.00', '—', 'profit'],
])(
  'a level of %s after a change of %s is shown as %s and %s, in the tone %s',
  (ltp, netChange, points, percent, tone) => {
    expect(changeOf({ ltp, netChange })).toEqual({ points, percent, tone })
  },
)

test.each([
  [23, 'Exp Tomorrow'],
  [25, 'Exp 05 Jun'],
  [-23, 'Exp Today'],
  [-25, 'Expired'],
])('an expiry %d hours ahead reads "%s"', (hours, text) => {
  const expiry = '2024-06-05T00:00:00Z'
  expect(expiryLabel(expiry, new Date(Date.parse(expiry) - hours * HOUR))).toBe(text)
  expect([expiryLabel(undefined, new Date()), expiryLabel('soon', new Date())]).toEqual(['', ''])
})

test.each([
  [{ timestamp: 1_718_000_100 }, '11:45 am'],
  [{ timestamp: 1_718_000_100_000 }, '11:45 am'],
  [{ time: '2:05:09 pm, 3/1/2025' }, '02:05 pm'],
  [{ time: '14:05' }, '2:05 PM'],
  [{ time: '00:30:10' }, '12:30 AM'],
  [{ time: '9:15 am' }, '9:15 AM'],
  [{ time: 'noon' }, ''],
])('the time of a point with %o reads "%s"', (point, text) => {
  expect(pointTime({ ltp: 1, time: '', ...point })).toBe(text)
})

it('names the first of equal lowest and highest levels, and no point without a price', () => {
  expect(seriesExtremes(levels(5, '3', 9, 3, 9, ''))).toEqual({
    low: { level: '3.00', time: '10:01 AM' },
    high: { level: '9.00', time: '10:02 AM' },
  })
  expect([seriesExtremes(undefined), seriesExtremes(levels())]).toEqual([null, null])
})

it('draws a line from edge to edge, flat when nothing moves, and none for a single point', () => {
  expect(sparklinePaths(levels(10, '', 30, 20))).toEqual({
    line: 'M0.00,20.00 L50.00,0.00 L100.00,10.00',
    area: 'M0,24 L0.00,20.00 L50.00,0.00 L100.00,10.00 L100,24 Z',
  })
  expect(sparklinePaths(levels(7, 7))?.line).toBe('M0.00,20.00 L100.00,20.00')
  expect(sparklinePaths(levels(7))).toBeNull()
})
