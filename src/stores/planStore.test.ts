import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { endSession } from '@/shared/loads/sessionGuard'
import { Refusal, fakeMethods } from '@/testing/fakeService'
import type { PlanAnswer } from '@/types/plan'
import { usePlanStore } from './planStore'
import { forgetUserData } from './userData'

let service: ReturnType<typeof fakeMethods>

beforeEach(() => {
  setActivePinia(createPinia())
  service = fakeMethods()
  vi.spyOn(console, 'error').mockReturnValue()
})

test.each<[string, PlanAnswer | null, object]>([
  [
    'top level before the nested plan',
    { planId: 2, maxBotLimit: 0, plan: { id: 4, name: 'Gold', maxBotLimit: 9, cost: 500, isLiveAllowed: true } },
    { planId: 2, planName: 'Gold', maxBotLimit: 0, cost: 500, isLiveAllowed: true },
  ],
  [
    'the waiting time, from the top level',
    {
      isLiveAllowed: false,
      isLiveTradingCoolingOff: true,
      liveTradingAvailableAt: 'soon',
      plan: { isLiveAllowed: true },
    },
    { isLiveAllowed: false, canToggleLive: false, hasLiveEligiblePlan: true, liveTradingAvailableAt: 'soon' },
  ],
  [
    'no plan',
    null,
    { isLiveAllowed: false, hasLiveEligiblePlan: false, maxBotLimit: null, planId: null, loaded: true },
  ],
])('reads a plan, wrapped or not: %s', async (_, answer, expected) => {
  for (const body of [answer, { data: answer }]) {
    service.answers.getPlan = body
    const store = usePlanStore()
    store.clear()
    await store.fetchPlan()
    expect(store).toMatchObject({ ...expected, loading: false, areLimitsKnown: true })
  }
  expect(service.request(0)).toMatchObject({ path: '/v1/users', body: { method: 'getPlan' } })
  expect(Object.keys(service.request(0).body)).toEqual(['method'])
})

test.each([
  [null, 7, { canAdd: true, current: 7, max: null, remaining: Infinity }],
  [0, 0, { canAdd: false, current: 0, max: 0, remaining: 0 }],
  [5, 4, { canAdd: true, current: 4, max: 5, remaining: 1 }],
  [5, 7, { canAdd: false, current: 7, max: 5, remaining: 0 }],
])('a limit of %s with %s bots', (maxBotLimit, count, status) => {
  usePlanStore().setFromApi({ maxBotLimit })
  expect(usePlanStore().getBotLimitStatus(count)).toEqual(status)
})

test.each<[PlanAnswer | null, string]>([
  [null, 'Upgrade plan to enable live trading'],
  [{ isLiveTradingCoolingOff: true }, 'Live trading unlocks after the 24-hour verification period'],
  [
    { isLiveTradingCoolingOff: true, liveTradingAvailableAt: '2026-03-15T06:33:00Z' },
    'Live trading unlocks after the 24-hour verification period on 15 Mar, 12:03 pm',
  ],
])('says of %o why nothing can trade live', (answer, reason) => {
  expect(usePlanStore().whyNotLive).toContain('not known yet')
  usePlanStore().setFromApi(answer)
  expect(usePlanStore().whyNotLive).toBe(reason)
})

test('after a snapshot alone the limits are asked for, once for all who wait', async () => {
  const store = usePlanStore()
  expect(store.canToggleLive).toBe(false)
  store.setFromDashboard({ isLiveAllowed: true, planId: 4, planName: 'Gold' })
  expect(store.isPlanLoaded).toBe(true)
  expect(store.canToggleLive).toBe(true)
  expect(store.areLimitsKnown).toBe(false)

  const waiting = Promise.all([store.ensureLimits(), store.ensureLimits()])
  await flushPromises()
  expect(service.requests).toHaveLength(1)
  service.request(0).answer({ planId: 4, maxBotLimit: 3 })
  expect(await waiting).toEqual([true, true])
  store.setFromDashboard({ planId: 4 })
  expect(await store.ensureLimits()).toBe(true)
  expect(service.requests).toHaveLength(1)
  expect(store.maxBotLimit).toBe(3)
})

test.each([
  [4, 5],
  [4, null],
  [null, 4],
])('the limits of plan %s are out of date once the account has plan %s', (planId, next) => {
  const store = usePlanStore()
  store.setFromApi({ planId, maxBotLimit: 3 })
  store.setFromDashboard({ planId })
  expect(store.areLimitsKnown).toBe(true)
  store.setFromDashboard({ planId: next })
  expect(store.areLimitsKnown).toBe(false)
})

test.each([
  ['HTTP', (index: number) => service.request(index).answer(new Refusal(500))],
  ['success: false', (index: number) => service.request(index).answer({ success: false, message: 'no' })],
])('a failed answer (%s) leaves unknown what the plan allows, and so allows nothing', async (_, refuse) => {
  const store = usePlanStore()
  store.setFromApi({ isLiveAllowed: true, maxBotLimit: 3 })
  const failing = store.fetchPlan()
  await flushPromises()
  refuse(0)
  await failing
  expect(store).toMatchObject({
    canToggleLive: false,
    maxBotLimit: null,
    hasFailed: true,
    loaded: false,
    loading: false,
  })
  expect(store.areLimitsKnown).toBe(false)
  expect(console.error).toHaveBeenCalledWith('Failed to fetch plan', expect.any(Error))

  service.answers.getPlan = { maxBotLimit: 3 }
  expect(await store.ensureLimits()).toBe(true)
  expect(store.hasFailed).toBe(false)
  expect(store.isPlanLoaded).toBe(true)
})

test('a silent load that fails leaves what is known', async () => {
  const store = usePlanStore()
  service.answers.getPlan = new Refusal(503)
  await store.fetchPlan({ silent: true })
  expect(store.hasFailed).toBe(true)
  store.setFromApi({ isLiveAllowed: true, maxBotLimit: 3 })
  await store.fetchPlan({ silent: true })
  expect(store).toMatchObject({ canToggleLive: true, maxBotLimit: 3, hasFailed: false, loading: false })
})

test('an answer for the former user changes nothing, and the next one is asked for anew', async () => {
  const store = usePlanStore()
  const former = store.ensureLimits()
  await flushPromises()
  endSession()
  forgetUserData('other-user')
  expect(store).toMatchObject({ isLiveAllowed: null, loaded: false, loading: false })
  const present = store.ensureLimits()
  await flushPromises()
  service.request(0).answer({ planName: 'Former' })
  await flushPromises()
  expect(store).toMatchObject({ planName: null, loading: true })
  service.request(1).answer({ planName: 'Present' })
  await Promise.all([former, present])
  expect(store.planName).toBe('Present')
})
