import { describe, expect, it } from 'vitest'
import type { OnboardingStep } from '@/types/onboarding'
import { destinationOf, lookOf } from './steps'

const step = (given: Partial<OnboardingStep>): OnboardingStep => ({
  key: 'profile',
  name: 'Fill in your profile',
  description: '',
  route: '/profile',
  status: 'pending',
  is_actionable: true,
  is_pending: true,
  is_initiated: false,
  is_completed: false,
  auto_complete_event: null,
  ...given,
})

describe('an onboarding step', () => {
  it.each([
    [
      { key: 'bot.created', route: '/bots' },
      { path: '/bots', query: { onboarding: 'activate-first-bot' } },
    ],
    [{ key: 'bot.created', route: '/bots/create' }, '/bots/create'],
    [
      { name: 'Now activate First Bot', route: '/bots' },
      { path: '/bots', query: { onboarding: 'activate-first-bot' } },
    ],
    [
      { key: 'broker_selected', route: '/account/broker-selection' },
      { path: '/account/broker-selection', query: { onboarding: 'broker-selection' } },
    ],
    [{}, '/profile'],
    [{ key: 'broker_selected', route: null }, null],
  ])('%o leads to %o', (given, destination) => {
    expect(destinationOf(step(given))).toEqual(destination)
  })

  it.each([
    [{ is_completed: true, auto_complete_event: 'signed-up', route: null }, 'done'],
    [{ auto_complete_event: 'signed-up', route: null }, 'automatic'],
    [{ auto_complete_event: 'bot.created' }, 'active'],
    [{ is_actionable: false }, 'locked'],
  ])('%o looks %s', (given, look) => {
    expect(lookOf(step(given))).toBe(look)
  })
})
