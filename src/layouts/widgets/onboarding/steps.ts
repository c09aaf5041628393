import { onScopeDispose } from 'vue'
import { useRouter, type RouteLocationRaw } from 'vue-router'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { useOnboardingStore } from '@/stores/onboardingStore'
import type { OnboardingStep } from '@/types/onboarding'

export type StepLook = 'done' | 'automatic' | 'active' | 'locked'

/** Tells whether the service completes a step by itself, so that there is no screen to open. */
export const isAutomatic = (step: OnboardingStep) => Boolean(step.auto_complete_event) && !step.route

export function lookOf(step: OnboardingStep): StepLook {
  if (step.is_completed) return 'done'
  if (isAutomatic(step)) return 'automatic'
  return step.is_actionable ? 'active' : 'locked'
}

/** Writes how many steps are done. Without a total nothing has been loaded yet. */
export const countOf = (completed: number, total: number) => (total > 0 ? `${completed}/${total}` : '—')

/** Returns the screen where a step is carried out, or null. The query makes that screen point at what to do. */
export function destinationOf({ key, name, route }: OnboardingStep): RouteLocationRaw | null {
  if (!route) return null
  const activatesBot = key === 'bot.created' || name.toLowerCase().includes('activate first bot')
  if (activatesBot && route === '/bots') return { path: route, query: { onboarding: 'activate-first-bot' } }
  if (key === 'broker_selected') return { path: route, query: { onboarding: 'broker-selection' } }
  return route
}

/**
 * Returns a function that reports a step as begun and then opens its screen, even when the report failed. `go` may open
 * the screen in another way.
 */
export function useOpenStep() {
  const onboarding = useOnboardingStore()
  const router = useRouter()
  let gone = false
  onScopeDispose(() => {
    gone = true
  })

  return async (step: OnboardingStep, go: (destination: RouteLocationRaw) => unknown = router.push): Promise<void> => {
    const destination = destinationOf(step)
    if (!destination) return
    const sameSession = sessionGuard()
    await onboarding.markStepAsInitiated(step.key)
    if (!gone && sameSession()) await go(destination)
  }
}
