import { describe, expect, it, test } from 'vitest'
import type { TradeTimelineEvent } from '../timeline'
import { pricesIn } from './priceSeries'
import { annotations, type TradeMoments } from './tradeMarks'

const today = new Date(2025, 0, 3)
const at = (hour: number, minute: number, second = 0) => new Date(2025, 0, 3, hour, minute, second).getTime()

test.each([
  ['9:15:00 am, 3/1/2025', '1,234.50', [[at(9, 15), 1234.5]]],
  ['3:30:59 PM, 03/01/2025', 10, [[at(15, 30, 59), 10]]],
  ['9:14:59 am, 3/1/2025', 10, []],
  ['3:31:00 pm, 3/1/2025', 10, []],
  ['10:00:00 am, 2/1/2025', 10, []],
  ['10:00:00 am 3/1/2025', 10, []],
  ['10:00:00 am, 3/1/2025, ', 10, []],
  ['10:00:00 am, 3/1/2025', 'n/a', []],
])('a price noted at "%s" as %s makes the points %o', (time, ltp, points) => {
  const prices = pricesIn({ '15min': [{ time, ltp }] }, '15min', '03/01/2025')
  expect(prices.map(({ x, y }) => [x, y])).toEqual(points)
})

it('orders prices by time, and takes those of any day when the trade’s day is unknown', () => {
  const points = ['10:00:02 am, 3/1/2025', '10:00:01 am, 2/1/2025'].map((time, ltp) => ({ time, ltp }))
  expect(pricesIn({ '1hr': points }, '1hr').map(({ y }) => y)).toEqual([1, 0])
  expect(pricesIn({ '1hr': points }, '15min')).toEqual([])
})

describe('marks', () => {
  const event = (type: string, more: Partial<TradeTimelineEvent> = {}): TradeTimelineEvent => ({
    type,
    time: '',
    timestamp: at(10, 30),
    log: {},
    ...more,
  })
  const trade: TradeMoments = {
    tradeDate: '3/1/2025',
    openTime: '10:00:00 am',
    openPrice: '950',
    closeTime: '11:00:00 am',
    closePrice: 1500,
    isOrderClosed: true,
    timelineEvents: [
      event('OPEN'),
      event('IN_LOSS', { currentRate: 900, pnl: -1500 }),
      event('SOMETHING_NEW', { timestamp: 0, time: '10:40:00 am' }),
      event('IN_PROFIT', { timestamp: 0, time: 'later' }),
    ],
  }
  const prices = [
    { x: at(10, 20), y: 920, name: '' },
    { x: at(11, 0), y: 1500, name: '' },
  ]
  const labels = (change: Partial<TradeMoments>) =>
    annotations({ ...trade, ...change }, prices, today).marks.map(({ label }) => label)

  it('stand where the trade opened, closed and changed', () => {
    expect(annotations(trade, prices, today).marks).toMatchObject([
      { x: at(10, 0), y: 950, label: 'OPEN ₹950', color: 'profit' },
      { x: at(11, 0), y: 1500, label: 'CLOSE ₹1.5K', color: 'loss', below: true },
      { x: at(10, 30), y: 900, label: 'In Loss ₹1.5K', below: true },
      { x: at(10, 40), y: 920, label: 'SOMETHING NEW', below: false },
    ])
  })

  it('are left out where price or time is missing', () => {
    expect(labels({ closePrice: null, timelineEvents: [] })).toEqual(['OPEN ₹950'])
    expect(labels({ isOrderClosed: false, openTime: 'soon', timelineEvents: [] })).toEqual([])
  })

  it('are only lines at their times when the option has no prices', () => {
    const { marks, lines } = annotations(trade, [], today)
    expect(marks.length).toBe(0)
    expect(lines.length).toBe(3)
  })
})
