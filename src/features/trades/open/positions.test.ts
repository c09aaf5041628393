import { describe, expect, it } from 'vitest'
import type { Trade } from '@/types/trade'
import { candidatesOf, firstChoice, marketsIn, type CloseChoice } from './closing/candidates'
import {
  currentBucket,
  groupsOf,
  inPlacesOf,
  isOfMarket,
  openCountsOf,
  openPositions,
  SORTS,
  totalsOf,
} from './positions'
import { groupLabelOf, marketLabelOf, tradeOptionType } from './tradeMarkets'

const positions = (...trades: Partial<Trade>[]) =>
  openPositions(trades.map((trade, place) => ({ id: place + 1, totalInvest: 100, ...trade })))
const ids = (listed: readonly { id: number }[]) => listed.map(({ id }) => id)

it.each([
  ['BANKNIFTY', 'BANKNIFTY'],
  ['Nifty Bank', 'BANKNIFTY'],
  ['BANKNIFTY24DEC', 'NIFTY'],
  ['NIFTY FIN SERVICE', 'NIFTY'],
  ['Sensex', 'BSE SENSEX'],
  ['SENSEX 50', undefined],
  [null, undefined],
])('the index name "%s" belongs to the market %s', (name, label) => {
  expect(marketLabelOf(name)).toBe(label)
})

describe('the market and the type of a trade', () => {
  const recorded = (record: object) => [{ data: {} }, { data: { script: record } }]

  it.each<[string, Partial<Trade>]>([
    ['BANKNIFTY', { baseDerivativeName: 'BANK NIFTY', botTypeName: 'Sensex' }],
    ['BSE SENSEX', { baseDerivativeName: '', botTypeName: 'Sensex' }],
    ['NFS', { logs: recorded({ underlying: 'FINNIFTY' }) }],
    ['N50', { logs: recorded({ underlying: 'NIFTY 50' }), derivativeName: 'SENSEX 80000 CE 1 JAN' }],
    ['SX', { derivativeName: 'SENSEX 80000 CE 1 JAN' }],
    ['Other', { derivativeName: 'GOLD 1 CE 1 JAN' }],
  ])('the heading is %s', (label, trade) => {
    expect(groupLabelOf({ id: 1, ...trade })).toBe(label)
  })

  it('the option type comes from the signals, or else from the name', () => {
    const derivativeName = 'NIFTY 24800 CE 1 JAN'
    expect(tradeOptionType({ id: 1, derivativeName, logs: recorded({ type: 'option', instrumentType: 'pe' }) })).toBe(
      'PE',
    )
    expect(tradeOptionType({ id: 1, derivativeName, logs: recorded({ type: 'option' }) })).toBe('CE')
  })
})

it('puts markets in their order and the largest loss first', () => {
  const listed = positions(
    { derivativeName: 'GOLD', totalPNL: 1 },
    { baseDerivativeName: 'NIFTY', totalPNL: 5 },
    { baseDerivativeName: 'NIFTY', totalPNL: -5 },
    { derivativeName: 'SENSEX 1 CE 1 JAN', totalPNL: -9 },
    { baseDerivativeName: 'NIFTY', totalPNL: -5, isOrderClosed: true },
  ).sort(SORTS.pnl.order)
  expect(groupsOf(listed).map(({ label, pnl, positions }) => [label, pnl, ids(positions)])).toEqual([
    ['NIFTY', 0, [3, 2]],
    ['Other', 1, [1]],
    ['SX', -9, [4]],
  ])
})

it('keeps places while prices move, and puts newcomers at the end', () => {
  const before = positions({ totalPNL: 1 }, { totalPNL: 2 }, { totalPNL: 3 }).reverse()
  const present = openPositions([{ id: 4 }, { id: 1, totalPNL: 99 }, { id: 3 }])
  const listed = inPlacesOf(before, present)
  expect(ids(listed)).toEqual([3, 1, 4])
  expect(listed[1]?.pnl).toBe(99)
})

it("takes the list's own sums while the service counts as many positions", () => {
  const told = { capital: '1,000', totalPnL: 50, totalTrades: 3, positiveTradeCount: 2, negativeTradeCount: 0 }
  expect(currentBucket(told, totalsOf(positions({ totalPNL: 10 })))).toBe(told)
  expect(currentBucket(told, totalsOf(positions({ totalPNL: 10 }, { totalPNL: -4 }, { totalPNL: 0 })))).toMatchObject({
    capital: 300,
    totalPnL: 6,
    totalPnLInPercentage: 2,
    totalTrades: 3,
    positiveTradeCount: 1,
    negativeTradeCount: 1,
  })
})

it('counts open trades per market, the most first', () => {
  const held = positions(
    { baseDerivativeName: 'SENSEX', totalPNL: 0 },
    { baseDerivativeName: 'NIFTY', totalPNL: 1 },
    { baseDerivativeName: 'NIFTY', totalPNL: -1 },
    { baseDerivativeName: 'GOLD' },
  )
  expect(openCountsOf(held)).toEqual([
    { label: 'NIFTY', count: 2, positiveCount: 1, negativeCount: 1 },
    { label: 'BSE SENSEX', count: 1, positiveCount: 0, negativeCount: 0 },
  ])
})

it('filters by the whole name of a market, not by a part of it', () => {
  const held = positions({ baseDerivativeName: 'NIFTY' }, { baseDerivativeName: 'BANKNIFTY' }, { botTypeName: 'Nifty' })
  expect(ids(held.filter((position) => isOfMarket(position, 'NIFTY')))).toEqual([1, 3])
})

describe('a quick close', () => {
  const held = positions(
    { totalPNL: -5, derivativeName: 'NIFTY 1 CE 1 JAN', baseDerivativeName: 'NIFTY', botId: 7, botName: 'A' },
    { totalPNL: -5, derivativeName: 'NIFTY 1 PE 1 JAN', botTypeName: 'Sensex' },
    { totalPNL: 0, derivativeName: 'NIFTY 1 CE 1 JAN', baseDerivativeName: 'NIFTY' },
    { totalPNL: 5, derivativeName: 'NIFTY' },
  )

  it.each<[Partial<CloseChoice>, number[]]>([
    [{}, [1, 2]],
    [{ optionType: 'CE' }, [1]],
    [{ status: 'profit' }, [4]],
    [{ by: 'market', market: 'BSE SENSEX' }, [2]],
    [{ by: 'bot', optionType: 'PE' }, []],
    [{ by: 'bot', botId: 7, optionType: 'PE' }, [1]],
    [{ by: 'all', optionType: 'PE' }, [1, 2, 3, 4]],
  ])('with the choice %o picks the trades %o', (choice, expected) => {
    expect(ids(candidatesOf(held, { ...firstChoice(), ...choice }))).toEqual(expected)
  })

  it('offers the markets that are held', () => {
    expect(marketsIn(held)).toEqual(['NIFTY', 'BSE SENSEX'])
  })
})
