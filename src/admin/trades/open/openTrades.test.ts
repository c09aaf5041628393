import { expect, it } from 'vitest'
import type { AdminTradeRow } from '@/types/remote/admin/trades'
import { resultOf, summaryOf } from './figures'
import { latestFlags, marketTag, optionType } from './flags'

const trade = (fields: Partial<AdminTradeRow>): AdminTradeRow => ({ id: 1, ...fields })

it('shows the latest four flags, newest first', () => {
  const logs = [3, 9, 1, 12, 7].map((id) => ({ id, type: `N${id}` }))
  expect(latestFlags(trade({ logs })).map(({ label }) => label)).toEqual(['N12', 'N9', 'N7', 'N3'])
})

it.each([
  ['CONTINUE_LOSS', 2, 'CL×2', 'loss'],
  ['close', 1, 'CL', 'info'],
  ['LOSING_PROFIT', '3', 'LP×3', 'profit'],
  ['HIGHEST_HIT', undefined, 'HIGH', 'neutral'],
])('writes the event %s in short', (type, count, label, tone) => {
  expect(latestFlags(trade({ logs: [{ type, count }] }))).toMatchObject([{ label, tone }])
})

it.each<[string, AdminTradeRow['logs'], string | undefined, string | undefined]>([
  ['BANK NIFTY 52000 CE 31 JUL', undefined, 'BNF', 'CE'],
  ['BANKNIFTY 25JUL 52000 CE', [], 'BNF', undefined],
  ['NIFTY 25000 PE 31 JUL', [{ data: { script: { underlying: 'NIFTY BANK', instrumentType: 'ce' } } }], 'BNF', 'CE'],
  ['NIFTY FIN 26650 PE 29 DEC', [{ data: null }, { data: { underlying: 'GOLD' } }], 'FIN', 'PE'],
  ['GOLD', undefined, undefined, undefined],
])('reads the market and the type of %s', (derivativeName, logs, market, type) => {
  const row = trade({ derivativeName, logs })
  expect(marketTag(row)).toEqual(market)
  expect(optionType(row)).toEqual(type)
})

it('ignores details of an event that are a text instead of a record', () => {
  const data = { underlying: 'SENSEX', type: 'CE' }
  Object.assign(data, { script: 'NIFTY' })
  const logs = [{ data }]
  expect(marketTag(trade({ logs }))).toBe('SX')
  expect(optionType(trade({ logs }))).toBe('CE')
})

it('works out returns without dividing by an investment of 0', () => {
  expect(resultOf(trade({ totalInvest: 0, totalPNL: -12.5 }))).toMatchObject({
    amount: '₹-12.50',
    share: '(-1250.00%)',
  })
  expect(resultOf(trade({ totalInvest: '50000', totalPNL: '1250' }))).toMatchObject({
    amount: '+₹1,250.00',
    share: '(+2.50%)',
  })
  expect(resultOf(trade({ totalInvest: 1e9, totalPNL: -4176 })).share).toBe('(0.00%)')
  const values = (rows: AdminTradeRow[]) => summaryOf(rows).map(({ value }) => value)
  expect(values([trade({ totalPNL: 5 }), trade({ totalPNL: null })])).toEqual(['₹0.00', '+₹5.00 (+0.00%)', 2, '50.0%'])
})
