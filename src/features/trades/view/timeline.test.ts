import { expect, it, test } from 'vitest'
import type { Trade } from '@/types/trade'
import type { TradeLog } from '@/types/tradeLog'
import { clock, eventPnl, holdingText, shortDate, signedCompact } from './texts'
import { isSameLog, timelineOf } from './timeline'

const today = new Date(2025, 5, 20)

it('tells each log as a step: P&L, its share, the price and the moment', () => {
  const trade: Trade = {
    id: 1,
    openLtp: 10,
    lotSize: 15,
    totalInvest: 150,
    openAtDate: '03/01/2025',
    logs: [
      { type: 'OPEN', createdAtTime: '9:20:00 am', data: { script: { currentRate: '11' } } },
      {
        type: 'CLOSE',
        createdAt: 'soon',
        data: { orders: { openOrder: { profitAndLoss: null } }, script: { currentRate: 5 } },
      },
      { type: 'IN_LOSS' },
    ],
  }
  expect(timelineOf(trade, today)).toMatchObject([
    { timestamp: new Date(2025, 0, 3, 9, 20).getTime(), pnl: 15, pnlPercent: 10, currentRate: 11 },
    { timestamp: 0, time: 'soon', pnl: undefined, currentRate: undefined },
    { type: 'IN_LOSS', time: '', pnl: undefined },
  ])
})

test.each<[TradeLog, TradeLog, boolean]>([
  [{ id: 1, type: 'OPEN' }, { id: 1, type: 'CLOSE' }, true],
  [{ id: 1, type: 'OPEN' }, { id: 2, type: 'OPEN' }, false],
  [{ type: 'OPEN', createdAtTime: '9' }, { id: 2, type: 'OPEN', createdAtTime: '9' }, true],
  [{ type: 'OPEN', createdAt: '9' }, { type: 'OPEN', createdAt: '10' }, false],
])('%o and %o are one event: %s', (one, other, same) => expect(isSameLog(one, other)).toBe(same))

test('writes amounts, clock times, dates and holding times', () => {
  expect([200_000, 1500, 950, -1500, undefined].map(signedCompact)).toEqual([
    '+₹2.0L',
    '+₹1.5K',
    '+₹950',
    '₹-1.5K',
    '+₹0',
  ])
  expect([1500, -1500].map(eventPnl)).toEqual(['+₹1.5K', '₹1.5K'])
  expect(['09:05:07 am', '2025-01-03T12:10:00Z', 'noon', ''].map(clock)).toEqual(['9:05', '12:10', 'noon', '—'])
  expect(['03/01/2025', '13-12-2025', 'today', null].map(shortDate)).toEqual(['3 Jan', '13 Dec', 'today', '—'])
  expect([0, 59.9, 60, 125, undefined].map(holdingText)).toEqual(['0m', '59m', '1h 0m', '2h 5m', '0m'])
})
