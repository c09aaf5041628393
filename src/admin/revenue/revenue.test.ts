import { expect, it } from 'vitest'
import { cellText, cellTone } from '@/ui/columns'
import { figuresOf, mergedStats, userColumns } from './dashboard'
import { readProjection, yearsOf } from './projection'
import { projectionCharts } from './projectionCharts'
import { initialParams, toParams } from './projectionFields'
import { monthColumns } from './projectionTables'
import { amountOf, kindOf } from './transactions'

it.each([
  [{ amount_paid: 129_900, amount: 1, currency: 'inr' }, '₹1,299.00'],
  [{ amount_paid: null, amount: '12345678', currency: '' }, '$1,23,456.78'],
  [{ amount_paid: 0, amount: 500, currency: 'EUR' }, '€0.00'],
  [{ amount: 5, currency: 'gbp' }, 'GBP 0.05'],
  [{}, '—'],
])('writes the amount of %j as %s', (transaction, text) => {
  expect(amountOf({ id: 't', ...transaction })).toBe(text)
})

it('calls an invoice a subscription, and any other transaction a payment', () => {
  const kinds = ['invoice', 'payment', 'refund'].map((type) => kindOf({ id: 't', type }))
  expect(kinds.map(({ value }) => value)).toEqual(['Subscription', 'Payment', 'Payment'])
})

it('keeps the revenue figures that an answer leaves out, but not the plans and the users', () => {
  const plan = { id: 1, name: 'Pro', subscribers_count: 2, cost: 5, isLiveAllowed: true }
  const first = mergedStats(null, { revenue_currency: 'usd', gross_revenue_30d: 123456.5, top_plans: [plan] })
  const next = mergedStats(first, { sales_30d: 1200, revenue_last_30_days: 'none', revenue_source: 'provider' })
  expect(next).toMatchObject({ revenue_source: 'provider', top_plans: [], recent_users: [], revenue_last_30_days: [] })
  expect(figuresOf(next).map(({ value }) => value)).toEqual(['$1,23,456.50', '$0.00', '1,200', '0', '0'])
  const unknown = mergedStats(next, { revenue_currency: null, sales_30d: null, net_revenue_30d: 'none' })
  expect(figuresOf(unknown).map(({ value }) => value)).toEqual(['₹1,23,456.50', '₹0.00', '—', '0', '0'])
  expect(() => mergedStats(first, '<html>')).toThrow()
})

it('shows a dash in place of the price of a free plan', () => {
  const user = { id: 1, name: 'Asha', email: '', plan_name: 'Free', created_at: null }
  const textsOf = (plan_cost: number) => userColumns.slice(2).map((column) => cellText(column, { ...user, plan_cost }))
  expect(textsOf(0)).toEqual(['—', '—'])
  expect(textsOf(2499)).toEqual(['₹2,499', '—'])
})

/** Thirty months with a loss of 10 each. */
const projection = readProjection({
  inputs: { monthsToProject: 30, startBotCount: 1, botAverageProfit: 0 },
  summary: {
    totalUpfrontCapital: 0,
    cumulativeProfit: 0,
    roi: null,
    endingBotCount: 0,
    totalCapitalDeployed: 0,
    selfSustaining: false,
  },
  fundingMonths: [],
  months: Array.from({ length: 30 }, (_, place) => ({
    month: place + 1,
    bots: place,
    bots_added: place % 2,
    monthly_profit: 10,
    salary_cost: 1,
    server_cost: 1,
    total_cost: 20,
    balance_after_costs: -10,
    sacrificed_fund: 0,
    pool_draw: 1500,
    pool_remaining: 100 - place,
    cumulative_profit: -10 * (place + 1),
  })),
})

it('sums the months up by year, also those of a last year that is shorter', () => {
  const years = yearsOf(projection.months)
  expect(years.map(({ months }) => months.length)).toEqual([12, 12, 6])
  expect(years[2]).toMatchObject({
    year: 3,
    bots: 29,
    profit: 60,
    costs: 120,
    net: -60,
    poolDraw: 9000,
    poolRemaining: 71,
    cumulativeProfit: -300,
  })

  const yearly = projectionCharts(years, 'yearly', false)
  expect(yearly.map(({ title }) => title)[1]).toBe('Yearly P&L Breakdown')
  expect(yearly[1]?.chart).toMatchObject({ categories: ['Y1', 'Y2', 'Y3'], series: [{ data: [120, 120, 60] }, {}, {}] })
  expect(yearly[2]?.chart.series[0]).toMatchObject({ color: 'loss', data: [-120, -240, -300] })
  expect(projectionCharts(years, 'monthly', false)[0]?.chart.categories?.at(-1)).toBe('M30')
})

it('writes the amounts of a month in short, and a dash or a 0 where there is none', () => {
  const [first, second] = projection.months
  if (!first || !second) throw new Error('There are no months')
  const textOf = (name: string, month: typeof first) => {
    const column = monthColumns.find((one) => one.name === name)
    return column && [cellText(column, month), cellTone(column, month)]
  }
  expect(textOf('bots_added', first)).toEqual(['-', 'neutral'])
  expect(textOf('bots_added', second)).toEqual(['+1', 'profit'])
  expect(textOf('sacrificed_fund', first)).toEqual(['0', 'neutral'])
  expect(textOf('pool_draw', first)).toEqual(['₹1.5K', 'warn'])
  expect(textOf('balance_after_costs', first)).toEqual(['-₹10', 'loss'])
})

it('sends an emptied parameter as an empty text', () => {
  expect(toParams({ ...initialParams(), months: null })).toEqual({
    botCount: 1,
    botAverageProfit: 5000,
    botInvestment: 30_000,
    months: '',
    serverCosting: 4140,
    salaryCosting: 20_000,
    partners: 2,
    serverCostPer100Bots: 4140,
  })
})
