import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, test, vi } from 'vitest'
import { useTradeListStore } from '@/stores/tradeListStore'
import type { AccountSnapshot } from '@/types/snapshot'
import DashboardInfoStrip from './DashboardInfoStrip.vue'
import { bucketFigures, stripOf, todayLabel } from './infoStrip'

vi.mock('vue-router', () => ({ useRouter: () => ({ push: vi.fn() }) }))

it('writes missing figures of a bucket as zeros', () => {
  expect(bucketFigures()).toEqual({
    amount: '₹0.00',
    percent: '0.00%',
    tone: 'neutral',
    trades: 0,
    wins: 0,
    losses: 0,
    winRate: '0.0%',
    winTone: 'neutral',
  })
})

test.each([
  [{ totalPnL: -250_000 }, { amount: '-₹2.50L', tone: 'loss' }],
  [{ totalPnL: '1234.5' }, { amount: '₹1.23K', tone: 'profit' }],
  [{ totalPnL: 999 }, { amount: '₹999.00' }],
  [
    { positiveTradeCount: 3, negativeTradeCount: 1 },
    { winRate: '75.0%', winTone: 'profit' },
  ],
  [
    { positiveTradeCount: 3, negativeTradeCount: 1, win_rate: 0 },
    { winRate: '0.0%', winTone: 'neutral' },
  ],
  [{ win_rate: 49.9 }, { winRate: '49.9%', winTone: 'warn' }],
])('a bucket of %o shows %o', (bucket, figures) => {
  expect(bucketFigures(bucket)).toMatchObject(figures)
})

const MONDAY = Date.parse('2024-06-10T04:00:00Z')

test.each<[AccountSnapshot, string]>([
  [{ todayDate: '2024-06-07', isMarketOpen: true }, 'Today'],
  [{ todayDate: '2024-06-07', dashboardStrip: { today: { net: { totalTrades: 1 } } } }, 'Today'],
  [{}, 'Today'],
  [{ todayDate: '2024-06-10' }, 'Today'],
  [{ todayDate: '2024-06-09' }, 'Yesterday'],
  [{ todayDate: '2024-06-07' }, 'Last: 7 Jun'],
  [{ todayDate: 'never' }, 'Today'],
])('with %o the first card is called %s', (snapshot, label) => {
  expect(todayLabel(snapshot, MONDAY)).toBe(label)
})

it('leads from the day’s result to the trades of today, whatever dates were chosen before', async () => {
  setActivePinia(createPinia())
  const trades = useTradeListStore()
  trades.setFilters({ dateFrom: '2024-06-03', dateTo: '2024-06-05' })
  const strip = mount(DashboardInfoStrip, { shallow: true, global: { components: { QIcon: { template: '<i />' } } } })
  await strip.get('button').trigger('click')
  expect(trades.filters).toMatchObject({ dateFor: 'today', dateFrom: null, dateTo: null })
})

it('counts buckets that are null as zeros', () => {
  const strip = stripOf({ dashboardStrip: { today: { net: null, booked: null }, overall: null }, net: { totalPnL: 5 } })
  expect(strip.today.net).toEqual(bucketFigures())
  expect(strip.today.booked).toEqual(bucketFigures())
  expect(strip.overall.net.amount).toBe('₹5.00')
})

it('takes the overall figures from the snapshot itself when it has no strip, and counts what is open', () => {
  const strip = stripOf({ net: { totalPnL: 500 }, unbooked: { totalTrades: 2 } })
  expect(strip.today.net.amount).toBe('₹0.00')
  expect(strip.overall.net.amount).toBe('₹500.00')
  expect(strip.openCount).toBe(2)
  expect(strip.isOpenShown).toBe(true)
  expect(stripOf({ totalOpenTrades: 0, unbooked: { totalTrades: 2 } }).isOpenShown).toBe(false)
  expect(stripOf({ totalOpenTrades: 0, isMarketOpen: true }).isOpenShown).toBe(true)
})
