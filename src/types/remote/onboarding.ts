import type { ActionAnswer, Numeric } from '../api'
import type {
  OnboardingCounts,
  OnboardingStatus,
  OnboardingStepDefinition,
  StepStatus,
  StepUpdates,
  TodoList,
  UserProgress,
  UserProgressRow,
} from '../onboarding'
import type { Data } from './answers'

interface Step {
  data: { step_key: string }
}
interface StepOfUser {
  data: { user_id: Numeric; step_key: string }
}

interface ProgressListArgs {
  page: number
  per_page: number
  search?: string
  status: StepStatus | null
  step_key: string | null
}

export interface OnboardingMethods {
  getOnboardingStatus: () => Data<OnboardingStatus>
  getTodoList: () => Data<TodoList>
  markStepInitiated: (body: Step) => ActionAnswer
  markStepCompleted: (body: Step) => ActionAnswer
  /** This method and all below it are for staff. */
  getAdminSteps: () => Data<OnboardingStepDefinition[]>
  updateAdminStep: (body: { data: { step_id: number; updates: StepUpdates } }) => ActionAnswer
  getAdminStats: () => Data<OnboardingCounts>
  getUsersProgressList: (body: { data: ProgressListArgs }) => Data<{ data?: UserProgressRow[]; total?: Numeric }>
  getUserProgress: (body: { data: { user_id: Numeric } }) => Data<UserProgress>
  skipUserStep: (body: StepOfUser) => ActionAnswer
  resetUserStep: (body: StepOfUser) => ActionAnswer
}
