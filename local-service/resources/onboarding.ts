import type { OnboardingStatus, StepStatus, TodoList } from '@/types/onboarding'
import type { Call } from '../http/context'
import { markStep, stepsOf } from '../world/onboarding'

export function getOnboardingStatus({ world, user }: Call): { data: OnboardingStatus } {
  const steps = stepsOf(world, user.id)
  // A step that staff have skipped stands in nobody's way.
  const left = steps.filter(({ status }) => status === 'pending' || status === 'initiated')
  const completed_steps = steps.length - left.length
  return {
    data: {
      steps,
      current_step: left[0] ?? null,
      progress_percentage: Math.round((completed_steps / steps.length) * 100),
      is_complete: left.length === 0,
      total_steps: steps.length,
      completed_steps,
    },
  }
}

export function getTodoList(call: Call): { data: TodoList } {
  const { steps, current_step, progress_percentage } = getOnboardingStatus(call).data
  return { data: { todo_list: steps, current_step, progress_percentage } }
}

const mark =
  (status: StepStatus) =>
  ({ world, user, args }: Call) => {
    markStep(world, user.id, args.text('step_key'), status)
    return { success: true }
  }

export const markStepInitiated = mark('initiated')
export const markStepCompleted = mark('completed')
