import { afterEach, beforeEach, expect, it } from 'vitest'
import type { CreemTransactionList } from '@/types/creemTransaction'
import type { ProjectionResult } from '@/types/projection'
import type { PlanStats, RevenueDashboardStats } from '@/types/revenue'
import { startService, type RunningService } from './runningService'
import { openPayment, settlePayment } from './world/billing/payments'
import { sumOf } from './world/figures'
import { planWith } from './world/plans'

let running: RunningService
beforeEach(async () => (running = await startService()))
afterEach(() => running.stop())

const ask = async <Answer>(method: string, args?: object, resource = 'admin') =>
  (await running.call<{ data: Answer }>(running.tokenOf('Administrator'), resource, method, args)).body.data

it('counts a payment once, and the same on every screen', async () => {
  const { world } = running.service
  const before = await ask<RevenueDashboardStats>('adminRevenueDashboard')
  const person = world.person(12)
  const plan = planWith(world, 3)
  if (!person || !plan) throw new Error('There is nobody to pay, or nothing to pay for')
  settlePayment(world, openPayment(world, person, { plan, provider: 'creem' }))

  const after = await ask<RevenueDashboardStats>('adminRevenueDashboard')
  expect(after.gross_revenue_30d - before.gross_revenue_30d).toBe(plan.cost)
  expect(sumOf(after.revenue_last_30_days.map(({ gross }) => gross ?? 0))).toBe(after.gross_revenue_30d)
  expect(sumOf(after.top_plans.map(({ subscribers_count }) => subscribers_count))).toBe(after.total_subscribers)
  expect(after.total_subscribers).toBe(before.total_subscribers + 1)
  expect(await ask<PlanStats>('adminPlansStats')).toMatchObject({ gross_revenue_30d: after.gross_revenue_30d })

  const { items } = await ask<CreemTransactionList>('adminCreemTransactions', { page_number: 1, page_size: 50 })
  expect(items).toHaveLength(50)
  expect(items?.[0]).toMatchObject({ customer: person.email, type: 'payment', status: 'paid' })
})

it('projects a business whose last draw empties the pool, and refuses terms that make no sense', async () => {
  const params = {
    botCount: 1,
    botAverageProfit: 5000,
    botInvestment: 30_000,
    months: 30,
    serverCosting: 4140,
    salaryCosting: 20_000,
    partners: 2,
    serverCostPer100Bots: 4140,
  }
  const { months, fundingMonths, summary } = await ask<ProjectionResult>(
    'revenueProjection',
    { data: params },
    'command',
  )
  expect(months).toHaveLength(30)
  expect(sumOf(months.map(({ pool_draw }) => pool_draw))).toBe(sumOf(fundingMonths.map(({ amount }) => amount)))
  expect(months.at(-1)).toMatchObject({ pool_remaining: 0, cumulative_profit: summary.cumulativeProfit })
  expect(await ask('revenueProjection', { data: { ...params, months: '' } }, 'command')).toBeUndefined()
})
