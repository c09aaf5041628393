import type { StepStatus } from '@/types/onboarding'
import type { Call } from '../http/context'
import { notFound } from '../http/refusal'
import { markStep } from '../world/onboarding'
import { ROLE } from '../world/people'
import { percentOf } from '../world/figures'
import { getOnboardingStatus } from './onboarding'

export function getAdminStats(call: Call) {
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

export const getUserProgress = (call: Call) => getOnboardingStatus({ ...call, user: named(call) })

const mark = (status: StepStatus) => (call: Call) => {
  markStep(call.world, named(call).id, call.args.text('step_key'), status)
  return { success: true }
}

export const skipUserStep = mark('skipped')
export const resetUserStep = mark('pending')
