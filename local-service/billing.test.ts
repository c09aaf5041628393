import { afterAll, beforeEach, expect, it } from 'vitest'
import type { CheckoutStart, PlanCatalogue, ZelvoPaymentStatus } from '@/types/billing'
import type { PlanAnswer } from '@/types/plan'
import type { AccountSnapshot } from '@/types/snapshot'
import { startService } from './runningService'
import { grantPlan } from './world/billing/subscriptions'

const running = await startService({ size: { bots: 2, openPositions: 2, historyDays: 2 } })
const { service, call, send, pass } = running
afterAll(() => running.stop())

let token = ''
beforeEach(() => {
  service.reset()
  token = running.tokenOf('New user')
})

const ask = async <Result>(method: string, args = {}) =>
  (await call<{ data: Result }>(token, 'users', method, args)).body.data

async function startCheckout(): Promise<string> {
  const order = { plan_id: 3, plan_term_id: 30, provider: 'zelvo' }
  const { checkout_url } = await ask<CheckoutStart>('startPlanCheckout', order)
  return new URL(checkout_url ?? '').searchParams.get('order') ?? ''
}

const answer = (order: string, choice: string) => send('GET', `/auth/pay/answer?order=${order}&choice=${choice}`)
const verify = (order: string) => ask<ZelvoPaymentStatus>('syncZelvoPlanPayment', { order })

it('changes the plan with its limits once a slow bank has confirmed the payment, and back when it is cancelled', async () => {
  const order = await startCheckout()
  await answer(order, 'slow')
  expect(await verify(order)).toMatchObject({ granted: false, status: 'awaiting' })
  expect(await ask('getPlan')).toMatchObject({ planName: 'Free' })

  pass(15)
  expect(await verify(order)).toMatchObject({ granted: true })
  const catalogue = await ask<PlanCatalogue>('getAvailablePlans')
  expect(catalogue.subscription).toMatchObject({ term_label: '1 Month', days_left: 30 })
  expect(await ask<PlanAnswer>('getPlan')).toMatchObject({ planName: 'Pro', maxBotLimit: 15 })
  expect(await ask<AccountSnapshot>('getDashboard')).toMatchObject({ planName: 'Pro', isLiveTradingCoolingOff: true })

  await ask('cancelPaidPlanSubscription', { reason: 'Trying another platform' })
  expect(await ask<PlanAnswer>('getPlan')).toMatchObject({ planName: 'Free', isLiveAllowed: false })
  expect((await ask<PlanCatalogue>('getAvailablePlans')).subscription).toBeNull()
})

it('clears paper trades at an upgrade, but keeps a bot that has traded live, with its live trades', () => {
  const { world } = service
  const [bot] = [...world.positions.values()].filter(({ isLive }) => isLive).map((trade) => trade.bot)
  const person = world.person(bot?.userId)
  const [free, , pro] = world.plans
  if (!bot || !person || !free || !pro) throw new Error('Nobody trades live')
  const [paper, ...live] = world.positionsOfBot(bot)
  if (paper) paper.isLive = false
  grantPlan(world, person, free)
  grantPlan(world, person, pro)
  expect(world.botsOf(person.id)).toContain(bot)
  expect(world.positionsOfBot(bot)).toHaveLength(live.length)
})

it.each([
  ['refused', 'failed'],
  ['cancelled', 'cancelled'],
  ['silent', 'awaiting'],
])('grants nothing after the answer "%s", and takes no second one', async (choice, status) => {
  const order = await startCheckout()
  await answer(order, choice)
  await answer(order, 'paid')
  pass(60)
  expect(await verify(order)).toMatchObject({ granted: false, status })
  expect(await ask('getPlan')).toMatchObject({ planName: 'Free' })
})

it('tells nothing of somebody else’s payment', async () => {
  const order = await startCheckout()
  token = running.tokenOf('Trader')
  expect(await verify(order)).toMatchObject({ status: 'not_found' })
})
