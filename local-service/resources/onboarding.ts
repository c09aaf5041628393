import type { OnboardingStatus, StepStatus, TodoList } from '@/types/onboarding'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { percentOf } from '../world/figures'
import { markStep, progressOf, standingOf, stepsOf } from '../world/onboarding'
import { isStaff, type Person } from '../world/people'
import type { World } from '../world/world'
import { Args } from '../http/args'
import { check, notFound } from '../http/refusal'
import { pageOf, selected } from './lists'
import { staffOnly } from './staffOnly'

function getOnboardingStatus({ world, user }: Call): { data: OnboardingStatus } {
  const steps = stepsOf(world, user.id)
  const { left, percent } = standingOf(world, user.id)
  return {
    data: {
      steps,
      current_step: steps.find(({ key }) => key === left[0]?.step.key) ?? null,
      progress_percentage: percent,
      is_complete: left.length === 0,
      total_steps: steps.length,
      completed_steps: steps.length - left.length,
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
    markStep(world, user.id, args.text('step_key'), { status })
    return { success: true }
  }

/** All users. The staff go through no onboarding. */
const newcomers = (world: World) => [...world.people, ...world.crowd()].filter((person) => !isStaff(person))

function getAdminStats({ world }: Call) {
  const users = newcomers(world)
  const completed = users.filter(({ id }) => !standingOf(world, id).left.length).length
  const completion_rate = percentOf(completed, users.length)
  return { data: { total_users: users.length, completed_onboarding: completed, completion_rate } }
}

type Standing = ReturnType<typeof standingOf> & { person: Person }

/**
 * Whether a user fits the filters. A status alone fits users with any step in it; a step alone fits users who stand at
 * it; both together fit users who have that step in that status.
 */
function isAt({ steps, left }: Standing, status: string | null, key: string | null): boolean {
  if (!status) return !key || left[0]?.step.key === key
  return steps.some((one) => one.status === status && (!key || one.step.key === key))
}

function getUsersProgressList({ world, args }: Call) {
  const status = args.text('status')
  const key = args.text('step_key')
  const everybody = newcomers(world).map((person) => ({ person, ...standingOf(world, person.id) }))
  const found = selected(everybody, args, { searched: ({ person: { id, name, email } }) => [id, name, email] })
  const { data, meta } = pageOf(
    found.filter((standing) => isAt(standing, status, key)),
    args,
    100,
  )
  return {
    data: {
      data: data.map(({ person: { id, name }, percent, left }) => ({
        id,
        user_id: id,
        user_name: name,
        progress_percentage: percent,
        is_complete: !left.length,
      })),
      total: meta.total,
    },
  }
}

function named({ world, args }: Call) {
  const user = world.person(args.number('user_id'))
  if (!user) throw notFound('User')
  return user
}

const markFor = (status: StepStatus) => (call: Call) => {
  markStep(call.world, named(call).id, call.args.text('step_key'), { status, by: call.user.name })
  return { success: true }
}

function updateAdminStep({ world, args }: Call) {
  const step = world.stepDefinitions.find(({ id }) => id === args.number('step_id'))
  if (!step) throw notFound('Step')
  const updates = new Args({}, args.fields.updates)
  const text = (key: string) => updates.text(key) ?? ''
  check({ name: !text('name') && 'The name is required.' })
  step.name = text('name')
  step.description = text('description')
  step.icon = text('icon')
  step.route = text('route') || null
  step.is_active = updates.flag('is_active') ?? step.is_active
  step.is_required = updates.flag('is_required') ?? step.is_required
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
    getUsersProgressList: { nested: getUsersProgressList },
    getUserProgress: { nested: (call: Call) => ({ data: progressOf(call.world, named(call)) }) },
    skipUserStep: { nested: markFor('skipped') },
    resetUserStep: { nested: markFor('pending') },
  }),
}
