import type { OnboardingStep, StepStatus } from '@/types/onboarding'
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

export function stepsOf(world: World, userId: number): OnboardingStep[] {
  const marked = world.steps.get(userId)
  return STEPS.map(({ isDone, ...step }) => {
    const status = isDone(world, userId) ? 'completed' : (marked?.get(step.key) ?? 'pending')
    return {
      ...step,
      status,
      is_actionable: step.route !== null,
      is_pending: status === 'pending',
      is_initiated: status === 'initiated',
      is_completed: status === 'completed',
      auto_complete_event: step.route === null ? step.key : null,
    }
  })
}

export function markStep(world: World, userId: number, key: string | null, status: StepStatus): void {
  if (!STEPS.some((step) => step.key === key)) throw notFound('Step')
  const own = world.steps.get(userId) ?? new Map<string, StepStatus>()
  world.steps.set(userId, own.set(key ?? '', status))
}
