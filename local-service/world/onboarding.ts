import type { OnboardingStep, OnboardingStepDefinition, StepStatus } from '@/types/onboarding'
import { notFound } from '../http/refusal'
import type { World } from './world'

interface StepDefinition {
  key: string
  name: string
  description: string
  icon: string
  route: string | null
  /** Whether what the step asks for is there, whoever or whatever brought it about. */
  isDone: (world: World, userId: number) => boolean
}

const STEPS: readonly StepDefinition[] = [
  {
    key: 'broker_selected',
    name: 'Tell us your broker',
    description: 'Choose those at which you have an account.',
    icon: 'account_balance',
    route: '/account/broker-selection',
    isDone: (world, userId) => world.brokerAccountsOf(userId).length > 0,
  },
  {
    key: 'bot.created',
    name: 'Create your first bot',
    description: 'Choose its markets and its budget.',
    icon: 'precision_manufacturing',
    route: '/bots/create',
    isDone: (world, userId) => world.botsOf(userId).length > 0,
  },
  {
    key: 'bot.activated',
    name: 'Switch it on',
    description: 'A running bot trades as soon as the market opens.',
    icon: 'play_circle',
    route: '/bots',
    isDone: (world, userId) => world.botsOf(userId).some((bot) => bot.status),
  },
  {
    key: 'trade.opened',
    name: 'See your first trade',
    description: 'Your bot opens it by itself.',
    icon: 'candlestick_chart',
    route: null,
    isDone: (world, userId) => world.positionsOf(userId).length > 0,
  },
]

/** The steps as they are set up before staff change any. */
export const usualSteps = (): OnboardingStepDefinition[] =>
  STEPS.map(({ key, name, description, icon, route }, place) => ({
    id: place + 1,
    order: place + 1,
    ...{ key, name, description, icon, route },
    is_active: true,
    is_required: true,
    auto_complete_event: route === null ? key : null,
  }))

export function stepsOf(world: World, userId: number): OnboardingStep[] {
  const marked = world.steps.get(userId)
  const isDone = (key: string) => STEPS.some((step) => step.key === key && step.isDone(world, userId))
  return world.stepDefinitions
    .filter(({ is_active }) => is_active)
    .map(({ key, name, description, icon, route, auto_complete_event }) => {
      const status = isDone(key) ? 'completed' : (marked?.get(key) ?? 'pending')
      return {
        key,
        name,
        description: description ?? '',
        icon: icon ?? undefined,
        route: route || null,
        status,
        is_actionable: Boolean(route),
        is_pending: status === 'pending',
        is_initiated: status === 'initiated',
        is_completed: status === 'completed',
        auto_complete_event: auto_complete_event ?? null,
      }
    })
}

export function markStep(world: World, userId: number, key: string | null, status: StepStatus): void {
  if (!STEPS.some((step) => step.key === key)) throw notFound('Step')
  const own = world.steps.get(userId) ?? new Map<string, StepStatus>()
  world.steps.set(userId, own.set(key ?? '', status))
}
