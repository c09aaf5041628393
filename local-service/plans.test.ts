import { afterEach, beforeEach, expect, it } from 'vitest'
import type { PlanAnswer, SubscriptionPlan } from '@/types/plan'
import type { PlanUpgradeRequest } from '@/types/planRequest'
import type { PlanStats } from '@/types/revenue'
import { startService, type RunningService } from './runningService'

let running: RunningService
let staff: string

beforeEach(async () => {
  running = await startService({ size: { historyDays: 1 } })
  staff = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

const ask = async <Result>(method: string, args?: object) =>
  (await running.call<{ data: Result }>(staff, 'admin', method, args)).body.data
const planNamed = async (name: string) =>
  (await ask<SubscriptionPlan[]>('adminPlansList')).find((plan) => plan.name === name)

it('puts another plan in the place of one at a new price, and leaves its subscribers what they have', async () => {
  const pro = await planNamed('Pro')
  const data = { ...pro, cost: 2_999, limit: undefined }
  const answer = await ask('updatePlan', { data })
  expect(answer).toMatchObject({ subscribers_notified: pro?.subscribers_count, creem: { old_product_renamed: true } })

  const present = await planNamed('Pro')
  expect(present).toMatchObject({ cost: 2_999, status: true, subscribers_count: 0, limit: null })
  const plans = await ask<SubscriptionPlan[]>('adminPlansList')
  expect(plans.find(({ id }) => id === pro?.id)).toMatchObject({
    cost: 2_499,
    status: false,
    limit: pro?.limit,
    subscribers_count: pro?.subscribers_count,
    replaced_by_plan_id: present?.id,
    replacement_plan: { name: 'Pro' },
  })
  const { body } = await running.call<{ data: PlanAnswer }>(running.tokenOf('Trader'), 'users', 'getPlan')
  expect(body.data.cost).toBe(2_499)
})

it('changes the status alone, and keeps a plan that somebody has when it is deleted', async () => {
  const starter = await planNamed('Starter')
  await ask('updatePlan', { data: { id: starter?.id, status: false } })
  expect(await planNamed('Starter')).toEqual({ ...starter, status: false })
  await ask('deletePlan', { data: { id: starter?.id } })
  await ask('deletePlan', { data: { id: (await planNamed('Festival Offer'))?.id } })
  expect(await planNamed('Starter')).toEqual(expect.anything())
  expect(await planNamed('Festival Offer')).toBeUndefined()
})

it('counts a claim as sold once it is approved, and decides it once', async () => {
  const before = await ask<PlanStats>('adminPlansStats')
  const [claim] = await ask<PlanUpgradeRequest[]>('listPlanUpgradeRequests', { status: 'pending', per_page: 5 })
  const data = { id: claim?.id }
  expect((await running.call(running.tokenOf('Trader'), 'admin', 'approvePlanUpgradeRequest', { data })).status).toBe(
    403,
  )
  await ask('approvePlanUpgradeRequest', { data })
  expect((await running.call(staff, 'admin', 'rejectPlanUpgradeRequest', { data })).status).toBe(422)

  expect(running.service.world.person(claim?.user_id)?.plan?.name).toBe(claim?.requested_plan_name)
  expect(await ask<PlanStats>('adminPlansStats')).toMatchObject({
    gross_revenue_30d: before.gross_revenue_30d + 2_499,
    sales_30d: before.sales_30d + 1,
    pending_plan_requests: before.pending_plan_requests - 1,
  })
})
