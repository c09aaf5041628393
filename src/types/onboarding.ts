export type StepStatus = 'pending' | 'initiated' | 'completed' | 'skipped'

export interface OnboardingStep {
  key: string
  name: string
  description: string
  icon?: string
  /** The screen that carries the step out; null for steps that complete by themselves. */
  route: string | null
  status: StepStatus
  is_actionable: boolean
  is_pending: boolean
  is_initiated: boolean
  is_completed: boolean
  auto_complete_event: string | null
}

export interface OnboardingStatus {
  steps: OnboardingStep[]
  current_step: OnboardingStep | null
  progress_percentage: number
  is_complete: boolean
  total_steps: number
  completed_steps: number
}

export interface TodoList {
  todo_list: OnboardingStep[]
  current_step: OnboardingStep | null
  progress_percentage: number
}
