import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import { averagePerTrade } from './figures'
import { formatCompactCount, formatRupeesCompact, winTone } from './formats'
import StrategyDashboardPage from './StrategyDashboardPage.vue'

vi.mock('@/shared/steps/notify')
vi.mock('vue-router', () => ({ useRouter: () => ({}) }))
beforeEach(() => {
  vi.mocked(notify).mockReset()
  vi.spyOn(console, 'error').mockReturnValue()
})

it.each([
  [-1234.5, '-₹1,234.5'],
  [99_999, '₹99,999'],
  ['-100000', '-₹1.00L'],
  [12_345_678, '₹1.23Cr'],
  [null, '₹0'],
])('writes the amount %s as %s', (value, text) => {
  expect(formatRupeesCompact(value)).toBe(text)
})

it.each([
  [999, '999'],
  [1000, '1.0K'],
  ['250000', '2.5L'],
  [10_000_000, '1.0Cr'],
  [12.345, '12.35'],
  [-5000, '-5,000'],
])('writes the count %s as %s', (value, text) => {
  expect(formatCompactCount(value)).toBe(text)
})

it('grades win rates, and averages the P&L over the trades', () => {
  expect([60, '59.9', 40, 39.9, null].map(winTone)).toEqual(['profit', 'warn', 'warn', 'loss', 'loss'])
  expect(averagePerTrade({ totalPnl: 100, totalTrades: 3 })).toBe(33.33)
  expect(averagePerTrade({ totalPnl: 100, totalTrades: 0 })).toBe(0)
})

const strategy = (id: number, name: string, totalTrades: unknown, winRate: number) => ({
  id,
  name,
  totalTrades,
  winRate,
  marketBreakdown: id === 1 ? [{ marketId: 3, marketName: 'Sensex', totalTrades: 4 }] : [],
})
const ACTIVE = {
  strategies: [strategy(1, 'Momentum', '9', 50), strategy(2, 'Range', 20, 40), strategy(3, 'Fade', 9, 70)],
  inactiveStrategies: [strategy(4, 'Idle', 0, 0)],
}

async function open(answer: (period: unknown) => unknown = () => ({ data: ACTIVE })) {
  const asked: unknown[] = []
  fakeService(({ body }) => {
    asked.push(body)
    return answer((body as { for: unknown }).for)
  })
  const page = mount(StrategyDashboardPage, {
    global: {
      stubs: {
        AppChart: true,
        QIcon: true,
        QTooltip: true,
        QSkeleton: true,
        QSpinner: true,
        QPage: { template: '<main><slot /></main>' },
        QBtn: { props: ['label'], template: '<button>{{ label }}<slot /></button>' },
      },
    },
  })
  await flushPromises()
  const press = async (name: string) => {
    const button = page.findAll('button').find((one) => [one.text(), one.attributes('aria-label')].includes(name))
    if (!button) throw new Error(`No button "${name}"`)
    await button.trigger('click')
    await flushPromises()
  }
  const names = () => page.findAll('tbody tr:not(.details) td:nth-child(2)').map((cell) => cell.text())
  return { page, asked, press, names }
}

it('sorts by one column after the other, the largest first, and keeps equal rows in their order', async () => {
  const { press, names } = await open()
  expect(names()).toEqual(['Momentum', 'Range', 'Fade'])
  await press('Trades')
  expect(names()).toEqual(['Range', 'Momentum', 'Fade'])
  await press('Trades')
  expect(names()).toEqual(['Momentum', 'Fade', 'Range'])
  await press('Win %')
  expect(names()).toEqual(['Fade', 'Momentum', 'Range'])
})

it('folds all rows up for another period, but not for a refresh, and stays sorted', async () => {
  const { page, asked, press, names } = await open()
  await press('Trades')
  await press('Toggle market breakdown for Momentum')
  await page.get('tbody tr:last-child').trigger('click')
  await press('Show 1 strategies with no activity')
  await press('Refresh')
  expect(notify).toHaveBeenCalledWith('positive', 'Strategy data refreshed', { timeout: 1500 })
  expect(page.findAll('.details').map((row) => row.text())).toEqual([
    expect.stringContaining('Sensex'),
    'No market breakdown available',
  ])
  expect(page.text()).toContain('Idle')
  await press('Yesterday')
  expect(page.findAll('.details')).toHaveLength(0)
  expect(page.text()).not.toContain('Idle')
  expect(names()[0]).toBe('Range')
  expect(asked).toEqual([null, null, 'yesterday'].map((period) => ({ method: 'strategyDashboard', for: period })))
})

it('says when no strategy traded, and leads back to all time', async () => {
  const { page, press } = await open((period) => ({ data: period ? { inactiveStrategies: [{ id: 4 }] } : ACTIVE }))
  await press('Today')
  expect(page.text()).toContain('No trades were recorded for any active strategy today.')
  expect(page.text()).not.toContain('with no activity')
  await press('Show all time')
  expect(page.text()).toContain('Momentum')
})

it('shows no figures of another period when those of the chosen one fail to load', async () => {
  const { page, press } = await open((period) => (period ? new Refusal(500) : { data: ACTIVE }))
  await press('Today')
  expect(notify).toHaveBeenCalledWith('negative', 'Failed to load strategy data')
  expect(page.text()).not.toContain('Momentum')
  await press('All Time')
  expect(page.text()).toContain('Momentum')
})
