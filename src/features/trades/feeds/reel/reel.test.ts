import { describe, expect, it, test } from 'vitest'
import type { Trade } from '@/types/trade'
import type { TradeLog } from '@/types/tradeLog'
import { pricePath } from './pricePath'
import { reelEvents } from './reelEvents'
import { holdingText, optionType, priceChange, profitPeaks, resultOf } from './reelFigures'

const trade: Trade = {
  id: 1,
  derivativeName: 'NIFTY 25 MAR 22500 CE',
  openLtp: 100,
  closeLtp: 120,
  lotSize: 10,
  unit: 2,
  totalInvest: 2000,
  totalPNL: 353,
  hasProfit: true,
  isOrderClosed: true,
  openAtTime: '11:50:10 am',
  closedAtTime: '1:30:40 pm',
  holdingInMinutes: 100.5,
}

const log = (type: string, createdAtTime: string, openPnl?: number, closePnl?: number): TradeLog => ({
  type,
  createdAtTime,
  data: { script: { orders: { openOrder: { profitAndLoss: openPnl }, closeOrder: { profitAndLoss: closePnl } } } },
})

describe('events', () => {
  it('are the last six by time, each with the P&L of its orders', () => {
    const logs = [
      log('CLOSE', '1:30:40 pm', 5, -7),
      log('OPEN', '11:50:10 am'),
      ...['12:00:00 pm', '12:15:00 pm', '12:40:00 pm'].map((time) => log('IN_PROFIT', time, 100)),
      log('BARE_MINIMUM_PROFIT_CROSSED', '12:50:00 pm'),
      log('constructor', '11:00:00 am'),
      { type: 'STOP_LOSS', time: '1:00 PM', data: null },
    ]
    const events = reelEvents({ ...trade, logs })
    expect(events.map(({ label, progress, pnl }) => [label, progress, pnl])).toEqual([
      ['In profit', 0.1, 100],
      ['In profit', 0.25, 100],
      ['In profit', 0.5, 100],
      ['BARE_MINIMUM_PROFIT_CROSSED', 0.6, undefined],
      ['Stop loss', 0.7, undefined],
      ['Closed', 1, -7],
    ])
  })

  it('of an open trade are placed between its opening and now', () => {
    const open = { ...trade, closedAtTime: null, isOrderClosed: false, logs: [log('IN_LOSS', '12:40:00 pm')] }
    expect(reelEvents(open)[0]?.progress).toBeCloseTo(0.5, 1)
  })
})

describe('the price path', () => {
  const betweenOf = (change: Partial<Trade>) => {
    const changed = { ...trade, ...change }
    return pricePath(changed, reelEvents(changed)).between.map(({ progress, price }) => [progress, price])
  }

  it.each<[string, Partial<Trade>, number[][]]>([
    ['without events and extremes, the path bends upwards for a profit', {}, [[0.5, 111.8]]],
    ['without events and extremes, the path bends downwards for a loss', { hasProfit: false }, [[0.5, 108.2]]],
    ['an event’s P&L tells the price', { logs: [log('IN_PROFIT', '12:40:00 pm', 100)] }, [[0.5, 105]]],
    [
      'after a sell, an event’s profit tells a lower price',
      { isSell: true, logs: [log('IN_PROFIT', '12:40:00 pm', 100)] },
      [[0.5, 95]],
    ],
    [
      'extremes stand at their time, or at a likely place when the time is unknown',
      { maxPrice: 130, maxPriceAt: '12:40:00 pm', minPrice: 90 },
      [
        [0.38, 90],
        [0.5, 130],
      ],
    ],
    [
      'of two events at once, the one farther from the entry stays',
      { logs: [log('IN_PROFIT', '12:40:00 pm', 100), log('IN_PROFIT', '12:41:00 pm', 200)] },
      [[0.51, 110]],
    ],
  ])('%s', (_, change, points) => expect(betweenOf(change)).toEqual(points))

  it('leaves room above and below a price that never moved', () => {
    const { top, bottom } = pricePath({ id: 1, openLtp: 100, closeLtp: 100 }, [])
    expect(top).toBe(100.72)
    expect(bottom).toBe(99.28)
  })
})

test.each([
  [0.4, '0m holding'],
  [59.4, '59m holding'],
  [60, '1h holding'],
  [125, '2h 5m holding'],
])('%s minutes are written as "%s"', (holdingInMinutes, text) =>
  expect(holdingText({ id: 1, holdingInMinutes })).toBe(text),
)

describe('figures', () => {
  it('carry their signs', () => {
    expect(resultOf(trade)).toEqual({
      net: '+₹353.00',
      percent: '+17.65%',
      invested: '₹2,000.00',
      returned: '₹2,353.00',
    })
    expect(resultOf({ id: 1, totalPNL: '-12.5' })).toMatchObject({ net: '−₹12.50', percent: '+0.00%' })
    expect(priceChange({ ...trade, closeLtp: 90 })).toBe('−₹10.00 (-10.00%)')
    expect(profitPeaks({ id: 1, maxProfit: 5, minProfit: -3, minProfitPercentage: -1.25 })).toMatchObject([
      { value: '+₹5.00', note: '' },
      { value: '₹3.00', note: '-1.3%' },
    ])
    expect(profitPeaks({ id: 1, minProfit: 3 })).toMatchObject([{ value: '+₹3.00' }])
  })

  it('take the present price while a trade is open', () =>
    expect(priceChange({ ...trade, isOrderClosed: false, closeLtp: null, currentLtp: 101 })).toBe('+₹1.00 (+1.00%)'))

  it('find the option type as a word of its own', () => {
    expect(optionType(trade)).toBe('CE')
    expect(optionType({ id: 1, derivativeName: 'CEAT 900' })).toBe('—')
  })
})
