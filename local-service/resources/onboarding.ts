import type { OnboardingStatus, StepStatus, TodoList } from '@/types/onboarding'
import type { Call } from '../http/context'
import { stepsOf } from '../world/onboarding'

export function getOnboardingStatus({ world, user }: Call): { data: OnboardingStatus } {
  const steps = stepsOf(world, user.id)
  const completed_steps = steps.filter((step) => step.is_completed).length
  return {
    data: {
      steps,
      current_step: steps.find((step) => !step.is_completed) ?? null,
      progress_percentage: Math.round((completed_steps / steps.length) * 100),
      is_complete: completed_steps === steps.length,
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
    const own = world.steps.get(user.id) ?? new Map<string, StepStatus>()
    world.steps.set(user.id, own.set(args.text('step_key') ?? '', status))
    return { success: true }
  }

export const markStepInitiated = mark('initiated')
export const markStepCompleted = mark('completed')
