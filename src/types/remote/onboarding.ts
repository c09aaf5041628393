import type { ActionAnswer, Numeric } from '../api'
import type { OnboardingStatus, OnboardingStepDefinition, StepUpdates, TodoList } from '../onboarding'
import type { Data } from './answers'

interface Step {
  data: { step_key: string }
}
interface StepOfUser {
  data: { user_id: Numeric; step_key: string }
}

export interface OnboardingMethods {
  getOnboardingStatus: () => Data<OnboardingStatus>
  getTodoList: () => Data<TodoList>
  markStepInitiated: (body: Step) => ActionAnswer
  markStepCompleted: (body: Step) => ActionAnswer
  /** From here on for staff. */
  getAdminSteps: () => Data<OnboardingStepDefinition[]>
  updateAdminStep: (body: { data: { step_id: number; updates: StepUpdates } }) => ActionAnswer
  getAdminStats: () => Data<unknown>
  getUserProgress: (body: { data: { user_id: Numeric } }) => Data<unknown>
  skipUserStep: (body: StepOfUser) => ActionAnswer
  resetUserStep: (body: StepOfUser) => ActionAnswer
}
