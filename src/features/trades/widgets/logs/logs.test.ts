import { describe, expect, it, test } from 'vitest'
import type { Trade } from '@/types/trade'
import type { TradeLog, TradeLogData } from '@/types/tradeLog'
import { decisionLabel, decisionText } from './decisions'
import { clockSeconds, eventTime } from './eventTime'
import { logPnl, logRecord, orderPnl, shareOfInvest } from './logRecord'

describe('the record of a log', () => {
  const script = { currentRate: 2 }
  const both = { currentRate: 1, script }

  it.each<[string, TradeLog, TradeLogData, TradeLogData]>([
    ['an event has its record in `script`', { type: 'OPEN', data: both }, script, script],
    ['a close has its record beside `script`', { type: 'CLOSE', data: both }, both, script],
    [
      'an event without a wrapper',
      { type: 'IN_LOSS', data: { currentRate: 3 } },
      { currentRate: 3 },
      { currentRate: 3 },
    ],
    [
      'an empty wrapper',
      { data: { currentRate: 3, script: null } },
      { currentRate: 3, script: null } as object,
      { currentRate: 3, script: null } as object,
    ],
    ['nothing was written', { type: 'CLOSE', data: null }, {}, {}],
    ['no data', { type: 'OPEN' }, {}, {}],
  ])('%s', (_, log, record, unwrapped) => {
    expect(logRecord(log)).toEqual(record)
    expect(logRecord(log, { unwrapClose: true })).toEqual(unwrapped)
  })
})

describe('the P&L at an event', () => {
  const order = (profitAndLoss?: number | string | null) => ({ profitAndLoss })
  const orders = (openOrder?: object | null, closeOrder?: object | null): TradeLogData => ({
    orders: { openOrder, closeOrder },
  })

  it.each<[string, TradeLogData, number | undefined, number | undefined, number | undefined]>([
    ['both orders', orders(order(5), order('-7.5')), 5, 5, -7.5],
    ['an empty figure', orders(order(null), order(8)), 8, 0, 8],
    ['the close alone', orders(null, order(8)), 8, 8, 8],
    ['the opening alone', orders(order(5), {}), 5, 5, 5],
    ['no figure', orders({}, {}), undefined, undefined, undefined],
    ['no orders', { orders: null }, undefined, undefined, undefined],
  ])('of the orders: %s', (_, record, pnl, emptyIsZero, closeFirst) => {
    expect(orderPnl(record)).toBe(pnl)
    expect(orderPnl(record, { emptyIsZero: true })).toBe(emptyIsZero)
    expect(orderPnl(record, { first: 'closeOrder' })).toBe(closeFirst)
  })

  const trade: Trade = { id: 1, openLtp: '10', lotSize: 15, unit: 2, totalInvest: 300 }

  it.each<[string, TradeLogData, Partial<Trade>, number | undefined]>([
    ['the orders know', { ...orders(order(5)), currentRate: 12 }, {}, 5],
    ['a buy at a higher price', { currentRate: '12' }, {}, 60],
    ['a sell at a higher price', { currentRate: 12 }, { isSell: true }, -60],
    ['unknown lots count as one', { currentRate: 12 }, { lotSize: undefined, unit: 0 }, 2],
    ['no price at the event', { currentRate: null }, {}, undefined],
    ['no opening price', { currentRate: 12 }, { openLtp: 0 }, undefined],
  ])('%s', (_, record, change, pnl) => expect(logPnl(record, { ...trade, ...change })).toBe(pnl))

  it('is a share of what was put in, where that is known', () => {
    expect(shareOfInvest(-60, trade)).toBe(-20)
    expect(shareOfInvest(-60, { ...trade, totalInvest: 0 })).toBeUndefined()
    expect(shareOfInvest(undefined, trade)).toBeUndefined()
  })
})

describe('times', () => {
  const today = new Date(2025, 5, 20, 12)
  const at = (...parts: [number, number, number, number, number, number]) => new Date(...parts).getTime()

  it.each<[string, TradeLog, string | undefined, number | undefined]>([
    [
      'a clock time on its own day',
      { createdAtTime: '2:05:07 PM', createdAtDate: '3/1/2025' },
      '4/1/2025',
      at(2025, 0, 3, 14, 5, 7),
    ],
    ['on the trade’s day', { createdAtTime: '12:00:01 am' }, '04/01/2025', at(2025, 0, 4, 0, 0, 1)],
    ['today', { createdAtTime: '12:30:00pm', createdAtDate: 'soon' }, '4/1/2025', at(2025, 5, 20, 12, 30, 0)],
    ['of 24 hours', { createdAt: '15:10:00' }, '4/1/2025', at(2025, 0, 4, 15, 10, 0)],
    ['ISO 8601', { createdAt: '2025-01-03T09:20:00+05:30' }, '4/1/2025', Date.UTC(2025, 0, 3, 3, 50)],
    ['no ISO 8601 after all', { createdAt: 'At 9:20:00 am' }, '4/1/2025', at(2025, 0, 4, 9, 20, 0)],
    ['no time', { createdAt: 'later' }, '4/1/2025', undefined],
    ['nothing', {}, undefined, undefined],
  ])('of an event: %s', (_, log, tradeDay, time) => expect(eventTime(log, tradeDay, today)).toBe(time))

  test.each([
    ['9:15:30 am, 3/1/2025', 33_330],
    ['12:05 AM', 300],
    ['12:05 pm', 43_500],
    ['13:00:00', undefined],
    [null, undefined],
  ])('clock time in "%s"', (text, seconds) => expect(clockSeconds(text)).toBe(seconds))
})

test.each([
  ['targetProfit', 1234.5, 'Target profit', '₹1,234.50'],
  ['compareTime', 12.25, 'Compare time (min)', '12.3 min'],
  ['maxSlipPercentage', 0.5, 'Max slippage %', '0.50%'],
  ['diffOfLastMaxProfitRegister', 7, 'Minutes since max profit', '7'],
  ['armed', true, 'Floor armed', 'Yes'],
  ['isTargetProfitCrossed', false, 'Is Target Profit Crossed', 'No'],
  ['my_custom:rule', 'x', 'My custom rule', 'x'],
  ['constructor', 1.239, 'Constructor', '1.24'],
])('%s of %s reads "%s %s"', (key, value, label, text) => {
  expect(decisionLabel(key)).toEqual(label)
  expect(decisionText(key, value)).toEqual(text)
})
