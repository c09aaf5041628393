import { expect, it, test } from 'vitest'
import type { Trade } from '@/types/trade'
import { barWidths, comparedTrade, markBestWorst, totalsOf } from './compareFigures'
import { compareRows } from './compareRows'
import { currentPrice, holding, logTime } from './texts'

const closed = (id: number, totalPNL: number, more: Partial<Trade> = {}) =>
  comparedTrade({ id, totalPNL, totalInvest: 1000, isOrderClosed: true, ...more })

const open: Trade = { id: 9, openLtp: 10, currentLtp: 12, lotSize: 10, unit: 10, totalInvest: 1000, totalPNL: 500 }

test.each<[string, Partial<Trade>, number, number]>([
  ['an estimate, whatever the service said', {}, 153, 15.3],
  ['an estimate at a price of 0 too', { currentLtp: 0 }, -1047, -104.7],
  ['the service’s figure where none can be made', { totalInvest: 0 }, 500, 0],
  ['the service’s figure once the trade is closed', { isOrderClosed: true }, 500, 50],
])('the P&L of an open trade is %s', (_, change, totalPNL, pnlPercentage) => {
  const trade = comparedTrade({ ...open, ...change })
  expect(trade.totalPNL).toEqual(totalPNL)
  expect(trade.pnlPercentage).toEqual(expect.closeTo(pnlPercentage))
})

it('marks the best and the worst trade; of equal ones, the first is the best', () => {
  const trades = [closed(1, 5), closed(2, 7, { totalInvest: 500 }), closed(3, 7, { totalInvest: 500 })]
  expect(markBestWorst(trades, 'investment')).toEqual({ best: 2, worst: 1 })
  expect(markBestWorst(trades, 'pnl')).toEqual({ best: 2, worst: 1 })
  expect(markBestWorst(trades, 'maxPnl')).toEqual({ best: 1, worst: undefined })
  expect(markBestWorst(trades.slice(0, 1), 'pnl')).toEqual({})
})

it('adds up the trades, and names no worst one where all are equal', () => {
  expect(totalsOf([closed(1, -50), closed(2, -20), closed(3, -50)])).toMatchObject({
    invested: 3000,
    pnl: -120,
    percent: -4,
    best: { id: 2 },
    worst: { id: 1 },
  })
  expect(totalsOf([closed(1, 5), closed(2, 5)])).toMatchObject({ best: { id: 1 }, worst: undefined })
  expect(totalsOf([])).toMatchObject({ pnl: 0, percent: 0, best: undefined })
  expect(barWidths([closed(1, 100), closed(2, -5), closed(3, 0)])).toEqual([100, 20, 0])
})

it('leaves out lines that no trade fills', () => {
  const labels = (...trades: Trade[]) => compareRows(trades.map(comparedTrade)).map(({ label }) => label)
  expect(labels(closed(1, 5))).not.toContain('Max P&L')
  expect(labels(closed(1, 5), { ...open, maxProfit: 0, isTradeValid: false })).toEqual(
    expect.arrayContaining(['Current Price', 'Max P&L', 'Validation']),
  )
})

test('writes holding times, prices and times of events', () => {
  expect([90.5, 2.5, 0, undefined].map(holding)).toEqual(['1h 30m', '2m 30s', '0s', '0s'])
  expect(currentPrice({ id: 1, currentLtp: 0, maxPrice: 1234.5 })).toBe('₹1234.50')
  expect(logTime({ createdAtTime: '9:20:00 am', createdAtDate: '3/1/2025' })).toBe('9:20:00 am - 3/1/2025')
  expect(logTime({ createdAt: '2025-01-03T09:20:05' })).toBe('3 Jan, 09:20:05 am')
  expect([{ createdAt: 'soon' }, { time: '9:20' }, {}].map(logTime)).toEqual(['soon', '9:20', '—'])
})
