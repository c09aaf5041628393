import type { OnboardingStep, OnboardingStepDefinition, StepStatus, UserProgress } from '@/types/onboarding'
import { notFound } from '../http/refusal'
import { isoText } from './calendar'
import type { BotRecord } from './bots'
import { hasBroker, isOfCrowd } from './crowd'
import type { Person } from './people'
import { chance } from './random'
import type { World } from './world'

interface StepDefinition {
  key: string
  name: string
  description: string
  icon: string
  route: string | null
  /** Whether the user has done the step, in whatever way. */
  isDone: (world: World, userId: number, bots: readonly BotRecord[]) => boolean
}

const HOURS_PER_STEP = 30 * 3_600_000

const STEPS: readonly StepDefinition[] = [
  {
    key: 'broker_selected',
    name: 'Tell us your broker',
    description: 'Choose those at which you have an account.',
    icon: 'account_balance',
    route: '/account/broker-selection',
    isDone: (world, userId) =>
      isOfCrowd(userId) ? hasBroker(world.seed, userId) : world.accountsAtBrokersOf(userId).length > 0,
  },
  {
    key: 'bot.created',
    name: 'Create your first bot',
    description: 'Choose its markets and its budget.',
    icon: 'precision_manufacturing',
    route: '/bots/create',
    isDone: (_world, _userId, bots) => bots.length > 0,
  },
  {
    key: 'bot.activated',
    name: 'Switch it on',
    description: 'A running bot trades as soon as the market opens.',
    icon: 'play_circle',
    route: '/bots',
    // A bot that has traded was on: switching it off again undoes nothing.
    isDone: (world, userId, bots) => bots.some((bot) => bot.status) || world.positionsOf(userId).length > 0,
  },
  {
    key: 'trade.opened',
    name: 'See your first trade',
    description: 'Your bot opens it by itself.',
    icon: 'candlestick_chart',
    route: null,
    isDone: (world, userId, bots) => bots.length > 0 && world.positionsOf(userId).length > 0,
  },
]

/** The steps before staff change any. */
export const usualSteps = (): OnboardingStepDefinition[] =>
  STEPS.map(({ key, name, description, icon, route }, place) => ({
    id: place + 1,
    order: place + 1,
    key,
    name,
    description,
    icon,
    route,
    is_active: true,
    is_required: true,
    auto_complete_event: route === null ? key : null,
  }))

/** A status that the user or the staff have given a step. */
export interface StepMark {
  status: StepStatus
  at: number
  /** The member of the staff who gave it, if it was one. */
  by?: string
}

function statusOf(world: World, userId: number, key: string, bots: readonly BotRecord[]): StepStatus {
  const marked = world.steps.get(userId)?.get(key)?.status
  // A step that staff have reset is to be done again, whatever the user has done before.
  if (marked === 'pending') return marked
  const place = STEPS.findIndex((step) => step.key === key)
  const isDone = (step?: StepDefinition) => step?.isDone(world, userId, bots) ?? true
  if (isDone(STEPS[place])) return 'completed'
  if (marked) return marked
  // Some users of the crowd have begun the step that comes next.
  const hasBegun = isOfCrowd(userId) && chance(world.seed, userId, 150) < 0.4 && isDone(STEPS[place - 1])
  return hasBegun ? 'initiated' : 'pending'
}

const activeSteps = (world: World) => world.stepDefinitions.filter(({ is_active }) => is_active)

/** Whether the step still has to be done. A skipped one doesn't. */
export const isLeft = (status: StepStatus) => status === 'pending' || status === 'initiated'

/** A user's status in each step that is in use. */
export function standingOf(world: World, userId: number, bots: readonly BotRecord[] = world.botsOf(userId)) {
  const steps = activeSteps(world).map((step) => ({ step, status: statusOf(world, userId, step.key, bots) }))
  const left = steps.filter(({ status }) => isLeft(status))
  const percent = steps.length ? Math.round(((steps.length - left.length) / steps.length) * 100) : 100
  return { steps, left, percent }
}

export function stepsOf(world: World, userId: number): OnboardingStep[] {
  return standingOf(world, userId).steps.map(({ step, status }) => ({
    key: step.key,
    name: step.name,
    description: step.description ?? '',
    icon: step.icon ?? undefined,
    route: step.route || null,
    status,
    is_actionable: Boolean(step.route),
    is_pending: status === 'pending',
    is_initiated: status === 'initiated',
    is_completed: status === 'completed',
    auto_complete_event: step.auto_complete_event ?? null,
  }))
}

/** A user's status in each step and its date, as the staff see them. */
export function progressOf(world: World, person: Person): UserProgress {
  const { steps, percent } = standingOf(world, person.id)
  const since = Date.parse(person.created_at)
  return {
    user_id: person.id,
    user_name: person.name,
    progress_percentage: percent,
    progress: steps.map(({ step: { id, key, name }, status }, place) => {
      const mark = world.steps.get(person.id)?.get(key)
      const usualTime = Math.min(world.now(), since + (place + chance(person.id, id)) * HOURS_PER_STEP)
      const at = isoText(mark?.at ?? usualTime)
      return {
        id,
        status,
        step: { key, name },
        started_at: status === 'pending' ? null : at,
        completed_at: status === 'completed' ? at : null,
        skipped_at: status === 'skipped' ? at : null,
        completed_by: status === 'skipped' ? mark?.by : null,
      }
    }),
  }
}

export function markStep(world: World, userId: number, key: string | null, mark: Omit<StepMark, 'at'>): void {
  if (!STEPS.some((step) => step.key === key)) throw notFound('Step')
  const own = world.steps.get(userId) ?? new Map<string, StepMark>()
  world.steps.set(userId, own.set(key ?? '', { ...mark, at: world.now() }))
}
