import { expect, it } from 'vitest'
import type { ChartTrade } from '@/types/derivative'
import type { MarketTimeLogSeries } from '@/types/market'
import { daysLeft, expiryTone } from '../../widgets/market/expiry'
import { seriesByMarket } from '../indexSeries'
import { indexChart, tradesWithin } from './indexChart'
import { quoteFigures, quoteIn } from './quoteFigures'

const series = (label: string, times: number[] = [1]): MarketTimeLogSeries => ({
  label,
  script: '',
  currentLtp: 0,
  updatedAt: '',
  timeLogs: times.map((timestamp) => ({ ltp: 100, time: '', timestamp })),
})

it.each([
  [0.4, 'Today', 'loss'],
  [1, '1 day', 'loss'],
  [2.6, '3 days', 'warn'],
  [3.5, '4 days', undefined],
  [-1, 'Expired', 'loss'],
  [null, '', undefined],
])('writes that options expire in %s days as "%s"', (days, text, tone) => {
  expect(daysLeft(days)).toEqual(text)
  expect(expiryTone(days)).toEqual(tone)
})

it('finds the series and the quote of a market by whichever label they carry', () => {
  const found = seriesByMarket({
    nifty: series('NIFTY FIN SERVICE'),
    bankNifty: series(''),
    sensex: series('SENSEX', []),
    more: series('NIFTY MID SELECT'),
  })
  expect(Object.keys(found).sort()).toEqual(['bank_nifty', 'nifty_fin_service', 'nifty_mid_select'])

  const quote = (label: string, ltp: number | string = 1) => ({ label, ltp, netChange: 0 })
  const quotes = ['', quote('BANK NIFTY'), quote('NIFTY 50', 'soon'), quote('FINNIFTY'), quote('NIFTY')]
  expect(quoteIn(quotes, 'nifty_50')).toBe(quotes[4])
  expect(quoteIn(quotes, 'nifty_fin_service')).toBe(quotes[3])
  expect(quoteIn(quotes, 'sensex')).toBeUndefined()
})

it.each([
  [{ ltp: 200, netChange: -2, dayHigh: 210, dayLow: 190 }, ['200.00', '-2.00 (-1.00%)', 'loss', 50]],
  [{ ltp: 0, netChange: 0, dayHigh: 0, dayLow: 0 }, ['0.00', '+0.00 (0.00%)', 'loss', 0]],
  [
    { ltp: '12,345.5', netChange: '10', dayHigh: 12_000, dayLow: 11_000 },
    ['12,345.50', '+10.00 (+0.08%)', 'profit', 100],
  ],
])('reckons the figures of a quote: %o', (quote, expected) => {
  const { price, change, tone, placeInDay } = quoteFigures({ label: 'NIFTY', ...quote })
  expect([price, change, tone, placeInDay]).toEqual(expected)
})

it('marks the trades of the shown time where they were opened', () => {
  const trade = (id: number, time: number, more: Partial<ChartTrade> = {}): ChartTrade => ({
    id,
    time,
    isSell: false,
    contractName: 'NIFTY 24500 CE 17 MARCH 2026',
    ...more,
  })
  const prices = series('NIFTY', [1_000, 2_000])
  const trades = [
    trade(1, 999),
    trade(2, 1_500, { optionType: 'ce' }),
    trade(3, 1_600, { isSell: true }),
    trade(4, 2_001),
  ]
  const within = tradesWithin(trades, prices)
  const [chart] = indexChart(prices, within, true)
  expect(chart?.markers?.map(({ id, shape, color }) => [id, shape, color])).toEqual([
    ['trade-2', 'arrowUp', '#22c55e'],
    ['trade-3', 'arrowDown', '#f59e0b'],
  ])
  expect(chart?.markers?.[0]?.tooltipRows?.[0]?.value).toBe('NIFTY 24500 CE 17 MARC...')
})
