import type { OnboardingStatus, StepStatus, TodoList } from '@/types/onboarding'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { percentOf } from '../world/figures'
import { markStep, stepsOf } from '../world/onboarding'
import { ROLE } from '../world/people'
import { Args } from '../http/args'
import { check, notFound } from '../http/refusal'
import { staffOnly } from './staffOnly'

function getOnboardingStatus({ world, user }: Call): { data: OnboardingStatus } {
  const steps = stepsOf(world, user.id)
  // A step that staff have skipped stands in nobody's way.
  const left = steps.filter(({ status }) => status === 'pending' || status === 'initiated')
  const completed_steps = steps.length - left.length
  return {
    data: {
      steps,
      current_step: left[0] ?? null,
      progress_percentage: steps.length ? Math.round((completed_steps / steps.length) * 100) : 100,
      is_complete: left.length === 0,
      total_steps: steps.length,
      completed_steps,
    },
  }
}

function getTodoList(call: Call): { data: TodoList } {
  const { steps, current_step, progress_percentage } = getOnboardingStatus(call).data
  return { data: { todo_list: steps, current_step, progress_percentage } }
}

const mark =
  (status: StepStatus) =>
  ({ world, user, args }: Call) => {
    markStep(world, user.id, args.text('step_key'), status)
    return { success: true }
  }

function getAdminStats(call: Call) {
  const users = call.world.people.filter(({ role }) => role === ROLE.user)
  const completed = users.filter((user) => getOnboardingStatus({ ...call, user }).data.is_complete).length
  const completion_rate = percentOf(completed, users.length)
  return { data: { total_users: users.length, completed_onboarding: completed, completion_rate } }
}

function named({ world, args }: Call) {
  const user = world.person(args.number('user_id'))
  if (!user) throw notFound('User')
  return user
}

const markFor = (status: StepStatus) => (call: Call) => {
  markStep(call.world, named(call).id, call.args.text('step_key'), status)
  return { success: true }
}

function updateAdminStep({ world, args }: Call) {
  const step = world.stepDefinitions.find(({ id }) => id === args.number('step_id'))
  if (!step) throw notFound('Step')
  const updates = new Args({}, args.fields.updates)
  const text = (key: string) => updates.text(key) ?? ''
  check({ name: !text('name') && 'The name is required.' })
  Object.assign(step, {
    name: text('name'),
    description: text('description'),
    icon: text('icon'),
    route: text('route') || null,
    is_active: updates.flag('is_active') ?? step.is_active,
    is_required: updates.flag('is_required') ?? step.is_required,
  })
  return { success: true }
}

export const onboarding: Serves<'onboarding'> = {
  getOnboardingStatus: { flat: getOnboardingStatus },
  getTodoList: { flat: getTodoList },
  markStepInitiated: { nested: mark('initiated') },
  markStepCompleted: { nested: mark('completed') },
  ...staffOnly({
    getAdminSteps: { flat: ({ world }: Call) => ({ data: world.stepDefinitions }) },
    updateAdminStep: { nested: updateAdminStep },
    getAdminStats: { flat: getAdminStats },
    getUserProgress: { nested: (call: Call) => getOnboardingStatus({ ...call, user: named(call) }) },
    skipUserStep: { nested: markFor('skipped') },
    resetUserStep: { nested: markFor('pending') },
  }),
}
