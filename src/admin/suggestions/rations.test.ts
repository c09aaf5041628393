import { expect, it } from 'vitest'
import { metricsOf, pillTone, ratioOf, textTone, totalsIn } from './rations'

it.each([
  [60, 'profit', 'profit'],
  ['59.9', 'warn', 'warn'],
  [40, 'warn', 'warn'],
  [20.1, 'loss', 'warn'],
  [20, 'loss', 'loss'],
])('grades %s percent as %s in a pill and %s in a text', (ratio, pill, text) => {
  expect(pillTone(ratio)).toEqual(pill)
  expect(textTone(ratio)).toEqual(text)
})

it('has ratios and averages of 0 where there are no logs or suggestions', () => {
  expect(ratioOf({ id: 1, total_suggested: 0, positive_count: 3 })).toBe(0)
  expect(ratioOf({ id: 1, total_suggested: '3', positive_count: 1 })).toBe(33.3)
  expect(metricsOf({}, 0).map(({ lines }) => lines?.[0]?.[0])).toEqual([
    '0 today',
    '0 avg / log',
    '0 avg / log',
    '0 / 0 positive/suggested',
  ])
})

it('finds the totals inside the summary or beside the markets', () => {
  expect(totalsIn({ summary: { total_logs: 5 }, total_logs: 7 })).toEqual({ total_logs: 5 })
  expect(totalsIn({ total_logs: 7 }).total_logs).toBe(7)
})
