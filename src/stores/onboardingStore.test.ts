import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { deferred } from '@/testing/deferred'
import { Refusal, fakeService } from '@/testing/fakeService'
import type { OnboardingStep, StepStatus } from '@/types/onboarding'
import { useOnboardingStore } from './onboardingStore'
import { forgetUserData } from './userData'

const step = (key: string, status: StepStatus, is_actionable = true): OnboardingStep => ({
  key,
  name: key,
  description: '',
  route: null,
  status,
  is_actionable,
  is_pending: status === 'pending',
  is_initiated: status === 'initiated',
  is_completed: status === 'completed',
  auto_complete_event: null,
})

const status = (steps: OnboardingStep[]) => {
  const completed = steps.filter((held) => held.is_completed).length
  return {
    data: {
      steps,
      current_step: steps[0],
      progress_percentage: 67,
      is_complete: false,
      total_steps: steps.length,
      completed_steps: completed,
    },
  }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})

it.each([
  { steps: [step('A', 'completed'), step('B', 'pending'), step('C', 'initiated', false)], next: 'B' },
  { steps: [step('A', 'pending'), step('B', 'initiated')], next: 'B' },
  { steps: [step('A', 'skipped'), step('B', 'pending', false)], next: undefined },
])('proposes $next as the next step', ({ steps, next }) => {
  const store = useOnboardingStore()
  store.steps = steps
  expect(store.nextActionableStep?.key).toBe(next)
})

it('counts on from the loaded status when the last step is done', async () => {
  const store = useOnboardingStore()
  const loaded = status([step('A', 'completed'), step('B', 'completed'), step('bot.created', 'pending')])
  const sent = fakeService(({ body }) => {
    const { method } = body as { method: string }
    return method === 'getOnboardingStatus' ? loaded : { success: true }
  })
  await store.fetchOnboardingStatus()
  expect(store).toMatchObject({ completedSteps: 2, totalSteps: 3, isComplete: false, hasIncompleteSteps: true })

  expect(await store.markStepAsInitiated('bot.created')).toBe(true)
  expect(store.steps[2]).toMatchObject({ status: 'initiated', is_initiated: true, is_pending: false })
  expect(await store.markStepAsCompleted('bot.created')).toBe(true)
  expect(store).toMatchObject({ completedSteps: 3, progressPercentage: 100, isComplete: true })
  expect(sent.map(({ path, body }) => ({ path, body }))).toEqual([
    { path: '/v1/onboarding', body: { method: 'getOnboardingStatus' } },
    { path: '/v1/onboarding', body: { method: 'markStepInitiated', data: { step_key: 'bot.created' } } },
    { path: '/v1/onboarding', body: { method: 'markStepCompleted', data: { step_key: 'bot.created' } } },
  ])
})

it('keeps the counts over a to-do list, and the progress while the total is unknown', async () => {
  const store = useOnboardingStore()
  const todo = [step('A', 'pending'), step('B', 'pending')]
  fakeService(() => ({ data: { todo_list: todo, current_step: null, progress_percentage: 40 } }))
  await store.fetchTodoList()
  await store.markStepAsCompleted('A')
  expect(store).toMatchObject({ progressPercentage: 40, isComplete: false, completedSteps: 1 })
  store.totalSteps = 5
  await store.fetchTodoList()
  expect(store).toMatchObject({ totalSteps: 5, completedSteps: 1 })
})

it('takes the counts from a status that a to-do list has overtaken', async () => {
  const store = useOnboardingStore()
  const late = deferred<unknown>()
  const todo = { data: { todo_list: [step('B', 'pending')], current_step: null, progress_percentage: 40 } }
  fakeService(({ body }) => ((body as { method: string }).method === 'getTodoList' ? todo : late.promise))
  const loading = store.fetchOnboardingStatus()
  await store.fetchTodoList()
  late.resolve(status([step('A', 'completed'), step('B', 'pending')]))
  await loading
  expect(store).toMatchObject({ totalSteps: 2, completedSteps: 1, progressPercentage: 40, steps: [{ key: 'B' }] })
})

it.each([new Refusal(500), { success: false, message: 'No' }])('changes nothing when refused', async (answer) => {
  const store = useOnboardingStore()
  store.steps = [step('A', 'pending')]
  fakeService(() => answer)
  await store.fetchOnboardingStatus()
  await store.fetchTodoList()
  expect(await store.markStepAsInitiated('A')).toBe(false)
  expect(await store.markStepAsCompleted('A')).toBe(false)
  expect(await store.skipUserStep(7, 'A')).toBe(false)
  expect(store.steps).toEqual([step('A', 'pending')])
  expect(store.loading).toBe(false)
})

it("loads a user's progress for staff, and forgets all for another user", async () => {
  const store = useOnboardingStore()
  const sent = fakeService(() => ({ data: { done: 2 } }))
  await store.fetchUserProgress(7)
  await store.resetUserStep(7, 'A')
  expect(sent.map(({ body }) => body)).toEqual([
    { method: 'getUserProgress', data: { user_id: 7 } },
    { method: 'resetUserStep', data: { user_id: 7, step_key: 'A' } },
  ])
  expect(store.userProgress).toEqual({ done: 2 })
  forgetUserData('signed-out')
  expect(store.userProgress).toEqual({ done: 2 })
  forgetUserData('other-user')
  expect(store.userProgress).toBeNull()
})

it('tells steps that could not be loaded from none, until an answer comes', async () => {
  const store = useOnboardingStore()
  fakeService(() => new Refusal(503))
  await store.fetchOnboardingStatus()
  expect(store.isMissing).toBe(true)
  fakeService(() => status([step('A', 'pending')]))
  await store.fetchOnboardingStatus()
  expect(store.isMissing).toBe(false)
  fakeService(() => new Refusal(503))
  await store.fetchOnboardingStatus()
  expect(store.isMissing).toBe(false)
})

it('works out from the steps what an answer leaves out', async () => {
  const store = useOnboardingStore()
  const steps = [step('A', 'completed'), step('B', 'pending'), null, step('C', 'pending')]
  fakeService(() => ({ data: { steps, progress_percentage: null, total_steps: null } }))
  await store.fetchOnboardingStatus()
  expect(store).toMatchObject({ totalSteps: 3, completedSteps: 1, progressPercentage: 33 })
})
