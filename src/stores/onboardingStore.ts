import { defineStore } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { logFailure } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { percentOf, toNumber } from '@/shared/formats/formatters'
import { newestOnly, sessionGuard } from '@/shared/loads/sessionGuard'
import { sharedAnswers } from '@/shared/loads/sharedAnswers'
import type { Numeric } from '@/types/api'
import type { OnboardingCounts, OnboardingStatus, OnboardingStep, UserProgress } from '@/types/onboarding'
import type { Data } from '@/types/remote/answers'
import { busyFlag } from './busyFlag'
import { holdsUserData } from './userData'

/** Returns the data of an answer, or undefined when the call failed. */
async function ask<T>(request: Promise<Data<T> | null>, failure: string): Promise<T | undefined> {
  try {
    return (await request)?.data ?? undefined
  } catch (error) {
    logFailure(error, failure)
    return undefined
  }
}

async function act(request: Promise<unknown>, failure: string): Promise<boolean> {
  try {
    await request
    return true
  } catch (error) {
    logFailure(error, failure)
    return false
  }
}

/** Returns the figures of an answer. Those that it leaves out are worked out from its steps. */
function figuresIn(answer: Partial<OnboardingStatus>, steps: OnboardingStep[]) {
  const total = toNumber(answer.total_steps, steps.length)
  const completed = toNumber(answer.completed_steps, steps.filter((step) => step.is_completed).length)
  return { total, completed, percentage: toNumber(answer.progress_percentage, Math.round(percentOf(completed, total))) }
}

export const useOnboardingStore = defineStore('onboardingStore', () => {
  const steps = ref<OnboardingStep[]>([])
  /** The step that the service proposes next. */
  const currentStep = ref<OnboardingStep | null>(null)
  const progressPercentage = ref(0)
  const isComplete = ref(false)
  const totalSteps = ref(0)
  const completedSteps = ref(0)
  const loading = ref(false)
  const hasFailed = ref(false)
  const modalOpen = ref(false)
  /** `adminStats` and `userProgress` are for staff, and held as the service sends them. */
  const adminStats = shallowRef<OnboardingCounts | null>(null)
  const userProgress = shallowRef<UserProgress | null>(null)

  const whileLoading = busyFlag(loading)
  /**
   * The status and the to-do list both bring the steps, but only the status brings the counts. So a newer to-do list
   * outdates the steps of a status, and not its counts.
   */
  const newestSteps = newestOnly()
  const newestStatus = newestOnly()
  const newestStats = newestOnly()
  const newestProgress = newestOnly()

  const pendingSteps = computed(() => steps.value.filter((step) => step.status === 'pending'))
  const completedStepsList = computed(() => steps.value.filter((step) => step.status === 'completed'))
  const nextActionableStep = computed(() => {
    const first = (status: string) => steps.value.find((step) => step.status === status && step.is_actionable)
    return first('initiated') ?? first('pending') ?? null
  })
  const hasIncompleteSteps = computed(() => completedSteps.value < totalSteps.value)
  /** Whether nothing is known of the steps because they could not be loaded. */
  const isMissing = computed(() => hasFailed.value && !steps.value.length)
  const widgetData = computed(() => ({
    currentStep: currentStep.value,
    progressPercentage: progressPercentage.value,
    completedSteps: completedSteps.value,
    totalSteps: totalSteps.value,
    isComplete: isComplete.value,
  }))

  const askStatus = sharedAnswers(() => remoteCall('onboarding', 'getOnboardingStatus'))

  async function fetchOnboardingStatus(): Promise<void> {
    const isNewest = newestStatus()
    const areNewestSteps = newestSteps()
    const failure = 'Error fetching onboarding status:'
    const status = await whileLoading(() => ask(askStatus(), failure))
    if (!isNewest()) return
    hasFailed.value = !status
    if (!status) return
    const told = recordsOf(status.steps)
    const { total, completed, percentage } = figuresIn(status, told)
    isComplete.value = status.is_complete
    totalSteps.value = total
    completedSteps.value = completed
    if (!areNewestSteps()) return
    steps.value = told
    currentStep.value = status.current_step
    progressPercentage.value = percentage
  }

  async function fetchTodoList(): Promise<void> {
    const isNewest = newestSteps()
    const list = await whileLoading(() => ask(remoteCall('onboarding', 'getTodoList'), 'Error fetching todo list:'))
    if (!list || !isNewest()) return
    steps.value = recordsOf(list.todo_list)
    currentStep.value = list.current_step
    progressPercentage.value = figuresIn(list, steps.value).percentage
  }

  function changeStep(key: string, change: Partial<OnboardingStep>): void {
    const step = steps.value.find((held) => held.key === key)
    if (step) Object.assign(step, change)
  }

  async function markStepAsInitiated(stepKey: string): Promise<boolean> {
    const sameSession = sessionGuard()
    const done = await act(
      remoteCall('onboarding', 'markStepInitiated', { data: { step_key: stepKey } }),
      'Error marking step as initiated:',
    )
    if (done && sameSession()) changeStep(stepKey, { status: 'initiated', is_initiated: true, is_pending: false })
    return done
  }

  async function markStepAsCompleted(stepKey: string): Promise<boolean> {
    const sameSession = sessionGuard()
    const done = await act(
      remoteCall('onboarding', 'markStepCompleted', { data: { step_key: stepKey } }),
      'Error marking step as completed:',
    )
    if (!done || !sameSession()) return done
    changeStep(stepKey, { status: 'completed', is_completed: true, is_initiated: false, is_pending: false })
    completedSteps.value = steps.value.filter((step) => step.is_completed).length
    // Without a loaded status the total is unknown, and the progress stays as the to-do list told it.
    if (totalSteps.value > 0) {
      progressPercentage.value = Math.round(percentOf(completedSteps.value, totalSteps.value))
      isComplete.value = completedSteps.value >= totalSteps.value
    }
    return true
  }

  async function fetchAdminStats(): Promise<void> {
    const isNewest = newestStats()
    const stats = await ask(remoteCall('onboarding', 'getAdminStats'), 'Error fetching admin stats:')
    if (stats !== undefined && isNewest()) adminStats.value = stats
  }

  async function fetchUserProgress(userId: Numeric): Promise<void> {
    const isNewest = newestProgress()
    const request = remoteCall('onboarding', 'getUserProgress', { data: { user_id: userId } })
    const progress = await ask(request, 'Error fetching user progress:')
    if (progress !== undefined && isNewest()) userProgress.value = progress
  }

  const skipUserStep = (userId: Numeric, stepKey: string) =>
    act(
      remoteCall('onboarding', 'skipUserStep', { data: { user_id: userId, step_key: stepKey } }),
      'Error skipping user step:',
    )

  const resetUserStep = (userId: Numeric, stepKey: string) =>
    act(
      remoteCall('onboarding', 'resetUserStep', { data: { user_id: userId, step_key: stepKey } }),
      'Error resetting user step:',
    )

  function openModal(): void {
    modalOpen.value = true
  }

  function closeModal(): void {
    modalOpen.value = false
  }

  holdsUserData(
    () => {
      steps.value = []
      currentStep.value = null
      progressPercentage.value = 0
      isComplete.value = false
      totalSteps.value = 0
      completedSteps.value = 0
      loading.value = false
      hasFailed.value = false
      modalOpen.value = false
      adminStats.value = null
      userProgress.value = null
    },
    { outlivesSignOut: true },
  )

  return {
    steps,
    currentStep,
    progressPercentage,
    isComplete,
    totalSteps,
    completedSteps,
    loading,
    modalOpen,
    adminStats,
    userProgress,
    pendingSteps,
    completedStepsList,
    nextActionableStep,
    hasIncompleteSteps,
    isMissing,
    widgetData,
    fetchOnboardingStatus,
    fetchTodoList,
    markStepAsInitiated,
    markStepAsCompleted,
    fetchAdminStats,
    fetchUserProgress,
    skipUserStep,
    resetUserStep,
    openModal,
    closeModal,
  }
})
