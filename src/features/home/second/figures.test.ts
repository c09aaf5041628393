import { expect, it, test } from 'vitest'
import type { MarketHoliday } from '@/types/market'
import type { PnlBucket } from '@/types/snapshot'
import type { Trade } from '@/types/trade'
import {
  compactAmount,
  indexChange,
  indexLevel,
  nextHoliday,
  pnlOf,
  pnlPercentOf,
  signedAmount,
  signedCompact,
  signedPercent,
  timeLabel,
  winTone,
} from './figures'

it('writes amounts in full and short', () => {
  expect(signedAmount('1234.5')).toBe('+₹1,234.50')
  expect(signedAmount(-80)).toBe('-₹80.00')
  expect(signedAmount(null)).toBe('₹0.00')
  expect([12_500_000, -340_000, 12_300, 950].map(compactAmount)).toEqual(['₹1.25Cr', '-₹3.40L', '₹12.3K', '₹950'])
  expect([signedCompact(12_300), signedCompact(-950), signedCompact(0)]).toEqual(['+₹12.3K', '-₹950', '₹0'])
  expect([signedPercent(1.25), signedPercent(-0.4), signedPercent(0)]).toEqual(['+1.25%', '-0.40%', '0.00%'])
})

it('writes an index, with a dash for what is unknown', () => {
  expect([24_384.1, '81425.85', null].map(indexLevel)).toEqual(['24,384.10', '81,425.85', '—'])
  expect([12.5, -12.5, 0, undefined].map(indexChange)).toEqual(['+12.50', '-12.50', '0.00', '—'])
})

test.each<[Partial<Trade>, number, number]>([
  [{}, 953, 23.825],
  [{ isSell: true }, -953, -23.825],
  [{ totalPNL: 0 }, 0, 0],
  [{ totalPNL: '400' }, 400, 10],
  [{ totalInvest: 0 }, 0, 0],
])('an open trade with %o has made %d, or %d percent', (fields, pnl, percent) => {
  const trade: Trade = { id: 1, currentLtp: 100, lotSize: 25, unit: 2, totalInvest: 4000, ...fields }
  expect(pnlOf(trade)).toEqual(pnl)
  expect(pnlPercentOf(trade)).toEqual(percent)
})

it('tells when a trade was closed, or when an open one was opened', () => {
  const times = { closedAtTime: '11:00:00 am', openAtTime: '10:00:00 am' }
  expect(
    [{ ...times, isOrderClosed: true }, times, { openAt: '9:05:00 am, 5/3/2026' }, {}].map((trade) =>
      timeLabel({ id: 1, ...trade }),
    ),
  ).toEqual(['11:00:00 am', '10:00:00 am', '09:05 am', '—'])
})

test.each([
  [[2, 0], 0],
  [['5'], 5],
  [[6], undefined],
  [[undefined, 'soon', 4], 4],
  [[], undefined],
])('of holidays %o days away, the one announced is %s days away', (days, next) => {
  expect(nextHoliday(days.map((days_away) => ({ days_away }) as MarketHoliday))?.days_away).toBe(next)
})

test.each<[Partial<PnlBucket>, string]>([
  [{ win_rate: 50 }, 'neutral'],
  [{ positiveTradeCount: 1, negativeTradeCount: 1 }, 'profit'],
  [{ win_rate: 49.9, positiveTradeCount: 1 }, 'loss'],
  [{}, 'neutral'],
])('the win rate of %o has the tone %s', (bucket, tone) => {
  expect(winTone(bucket)).toBe(tone)
})
