import type { Numeric } from './api'

export type StepStatus = 'pending' | 'initiated' | 'completed' | 'skipped'

export interface OnboardingStep {
  key: string
  name: string
  description: string
  icon?: string
  /** The screen on which the user takes the step. Null for a step that completes by itself. */
  route: string | null
  status: StepStatus
  is_actionable: boolean
  is_pending: boolean
  is_initiated: boolean
  is_completed: boolean
  auto_complete_event: string | null
}

/** An onboarding step as staff have set it up for all users. */
export interface OnboardingStepDefinition {
  id: number
  key: string
  order: number
  icon?: string | null
  name: string
  description?: string | null
  /** The screen on which the user takes the step. Missing for a step that completes by itself. */
  route?: string | null
  is_active: boolean
  is_required: boolean
  auto_complete_event?: string | null
}

/** The parts of an onboarding step that staff can change. */
export type StepUpdates = Record<'name' | 'description' | 'icon' | 'route', string> &
  Pick<OnboardingStepDefinition, 'is_active' | 'is_required'>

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

/** A user's onboarding progress in the staff's list. */
export interface UserProgressRow {
  id: number
  user_id: number
  user_name?: string
  progress_percentage?: Numeric
  is_complete?: boolean
}

/** A user's progress in one onboarding step. */
export interface StepProgress {
  id: number
  status: StepStatus
  step?: { key?: string; name?: string } | null
  started_at?: string | null
  completed_at?: string | null
  skipped_at?: string | null
  completed_by?: string | null
}

export interface UserProgress {
  user_id: Numeric
  user_name?: string
  progress_percentage?: Numeric
  progress?: StepProgress[]
}

export interface OnboardingCounts {
  total_users?: Numeric
  completed_onboarding?: Numeric
  /** In percent. */
  completion_rate?: Numeric
}
