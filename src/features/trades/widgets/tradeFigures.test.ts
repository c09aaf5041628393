import { describe, expect, it } from 'vitest'
import type { Trade } from '@/types/trade'
import {
  formatCardHoldingTime,
  formatEnterpriseHoldingTime,
  marketKeyFromDerivativeName,
  optionTypeFromDerivativeName,
  serverPnl,
  tradeNetPnl,
  tradeReturnAmount,
  tradeReturnPercent,
} from './tradeFigures'

const open: Trade = { id: 1, openLtp: 10, lotSize: 15, unit: 2, totalInvest: 200 }
const closed: Trade = { ...open, isOrderClosed: true }

describe('net P&L', () => {
  it.each<[string, Trade | null, number]>([
    ['no trade', null, 0],
    ['a closed trade: the service knows', { ...closed, totalPNL: '-12.5' }, -12.5],
    ['a closed trade without a figure is never estimated', { ...closed, currentLtp: 12 }, 0],
    ['an open trade with a figure', { ...open, totalPNL: -3, currentLtp: 12 }, -3],
    ['a text is no figure for an open trade', { ...open, totalPNL: '125.5' }, 53],
    ['a buy gains above its entry, less the fee', open, 53],
    ['a sell mirrors it, fee included', { ...open, isSell: true }, -53],
    ['the latest price first', { ...open, currentLtp: 11, maxPrice: 12 }, 83],
    ['then the highest', { ...open, maxPrice: 12 }, 113],
    ['a price of 0 is a price', { ...open, currentLtp: 0, maxPrice: 12 }, -247],
    ['numbers may come as texts', { ...open, currentLtp: '11', lotSize: '15', unit: '2', totalInvest: '200' }, 83],
    ['no invested amount', { ...open, totalInvest: 0 }, 0],
    ['no lots', { ...open, unit: undefined }, 0],
    ['no price at all', { ...open, openLtp: undefined }, 0],
  ])('%s', (_, trade, pnl) => expect(tradeNetPnl(trade)).toBe(pnl))

  it('has variants for single widgets', () => {
    const trade = { ...open, totalPNL: '125.5', maxPrice: 12 }
    expect(tradeNetPnl(trade, { textCounts: true })).toBe(125.5)
    expect(tradeNetPnl(trade, { priceFrom: ['currentLtp', 'openLtp'] })).toBe(53)
    expect(serverPnl(open)).toBe(0)
  })
})

it('writes the return in percent of the invested amount', () => {
  expect(tradeReturnPercent(open, 25)).toBe('12.50')
  expect(tradeReturnPercent(open, -6.149)).toBe('-3.07')
  expect(tradeReturnPercent({ ...open, totalInvest: 0 }, 25)).toBe('0.00')
  expect(tradeReturnPercent(null, 25)).toBe('0.00')
})

it.each<[string, Trade, number, number]>([
  ['closed, told by the service', { ...closed, totalReturn: 0 }, 0, 0],
  ['closed buy', closed, 225, 225],
  ['closed sell', { ...closed, isSell: true }, 25, 225],
  ['an open trade has returned nothing yet', { ...open, totalReturn: 999 }, 225, 225],
])('return amount: %s', (_, trade, card, enterprise) => {
  expect(tradeReturnAmount(trade, 25)).toBe(card)
  expect(tradeReturnAmount(trade, 25, 'enterprise')).toBe(enterprise)
})

it.each([
  [undefined, '0s', '0s'],
  ['soon', '0s', '0s'],
  [-5, '0s', '0s'],
  [0.2, '12s', '12s'],
  [1.15, '1m 9s', '1m 9s'],
  [60, '1h', '1h'],
  [90.5, '1h 30m 30s', '1h 30m 30s'],
  [1500, '1d 1h', '1d 1h'],
  [30 * 1440, '1mo', '30d'],
  [400 * 1440, '1y 1mo 5d', '400d'],
])('%s minutes are held as %s, on enterprise cards as %s', (minutes, card, enterprise) => {
  expect(formatCardHoldingTime(minutes)).toBe(card)
  expect(formatEnterpriseHoldingTime(minutes)).toBe(enterprise)
})

it.each([
  ['BANK NIFTY 28 AUG 52000 CE ', 'bank_nifty', 'CE'],
  ['banknifty 28 aug 52000 pe x', 'bank_nifty', 'PE'],
  ['NIFTY MID SELECT 12000 CE', 'nifty_mid_select', undefined],
  ['MIDCPNIFTY 12000', 'nifty_mid_select', undefined],
  ['FINNIFTY 24000', 'nifty_fin_service', undefined],
  ['BSE SENSEX 81000', 'sensex', undefined],
  ['NIFTY 24500', 'nifty_50', undefined],
  ['RELIANCE 1400', undefined, undefined],
  [undefined, undefined, undefined],
])('reads market and option type from "%s"', (name, market, option) => {
  expect(marketKeyFromDerivativeName(name)).toBe(market)
  expect(optionTypeFromDerivativeName(name)).toBe(option)
})
