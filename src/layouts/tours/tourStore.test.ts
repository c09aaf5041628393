import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { useAuthStore } from '@/stores/authStore'
import { useOnboardingStore } from '@/stores/onboardingStore'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { tourForPath } from './tourCatalogue'
import { useTourStore } from './tourStore'

const KEY = 'orvixbot.ui_tours_seen'
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? 'null')
const record = (status: string) => ({ status, at: '2026-01-05T04:30:00.000Z' })

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  fakeService(() => ({}))
})

it.each([
  ['/', 'dashboard'],
  ['/dashboard', 'dashboard'],
  ['/dashboard/', null],
  ['/bots', 'bots_list'],
  ['/enterprise-bots', 'bots_list'],
  ['/bots/', null],
  ['/bots/create/', 'bot_create'],
  ['/enterprise-bots/create', 'bot_create'],
  ['/bots/12/', 'bot_detail'],
  ['/enterprise-bots/7', 'bot_detail'],
  ['/bots/12/edit', null],
  ['/trades', null],
])('shows on %s the tour %s', (path, tour) => {
  expect(tourForPath(path)).toBe(tour)
})

describe('the seen tours', () => {
  it('come from the browser and the service, and the browser’s own win', async () => {
    const answer = deferred<unknown>()
    const sent = fakeService(({ body }) =>
      (body as { method: string }).method === 'getUiTourState' ? answer.promise : {},
    )
    localStorage.setItem(KEY, JSON.stringify({ dashboard_v1: record('skipped') }))
    const tour = useTourStore()
    // The check for the user before has left this mark.
    tour.serverChecked = true
    tour.hydrate()
    tour.markSeen('bot_create', 'completed')
    expect(tour.serverChecked).toBe(false)

    answer.resolve({ data: { tours: { dashboard_v1: record('completed'), bots_list_v1: record('completed') } } })
    await expect.poll(() => tour.serverChecked).toBe(true)
    expect(stored()).toMatchObject({
      dashboard_v1: { status: 'skipped' },
      bots_list_v1: { status: 'completed' },
      bot_create_v1: { status: 'completed' },
    })
    expect(sent.map(({ body }) => body)).toContainEqual({
      method: 'markUiTourSeen',
      data: { tour_key: 'bot_create_v1', status: 'completed' },
    })
  })

  it.each([
    ['{broken', {}],
    ['[1]', { bots_list_v1: record('skipped') }],
    ['null', { bots_list_v1: record('skipped') }],
  ])('outlive the stored text %s', (text, expected) => {
    const tour = useTourStore()
    tour.seen = { bots_list_v1: { status: 'skipped', at: record('').at } }
    localStorage.setItem(KEY, text)
    tour.loadFromLocalStorage()
    expect(tour.seen).toEqual(expected)
  })

  it('count as known when the service fails', async () => {
    fakeService(() => new Refusal(500))
    const tour = useTourStore()
    await tour.fetchSeenFromServer()
    expect(tour.serverChecked).toBe(true)
  })
})

it('walks through a tour and records how it ended', () => {
  const tour = useTourStore()
  tour.start('bots_list')
  tour.prev()
  for (let step = 1; step < tour.stepCount; step++) tour.next()
  expect(tour.isLastStep).toBe(true)
  tour.next()
  expect(tour.isActive).toBe(false)
  expect(stored()).toMatchObject({ bots_list_v1: { status: 'completed' } })

  tour.start('bots_list')
  tour.skip()
  expect(stored()).toMatchObject({ bots_list_v1: { status: 'skipped' } })

  tour.start('dashboard')
  tour.stop()
  expect(tour.isSeen('dashboard')).toBe(false)
})

describe('starts by itself', () => {
  function newUser() {
    const auth = useAuthStore()
    const onboarding = useOnboardingStore()
    const tour = useTourStore()
    auth.accessToken = 'token'
    auth.user.role = 5
    onboarding.totalSteps = 6
    tour.serverChecked = true
    return { auth, onboarding, tour }
  }
  type Stores = ReturnType<typeof newUser>
  const place = (tag: string) => document.body.appendChild(document.createElement(tag))
  afterEach(() => void (document.body.innerHTML = ''))

  it.each<[string, (stores: Stores) => unknown, string | null]>([
    ['for a new user', () => undefined, 'bots_list'],
    ['not for staff', ({ auth }) => (auth.user.role = '1'), null],
    [
      'not for staff who act as a user',
      ({ auth }) => (auth.impersonation = { admin_id: 1, target_user_name: 'A', target_user_email: 'a@b.c' }),
      null,
    ],
    ['not before anybody has signed in', ({ auth }) => (auth.accessToken = ''), null],
    ['not once the setup is complete', ({ onboarding }) => (onboarding.isComplete = true), null],
    ['not while the setup is unknown', ({ onboarding }) => (onboarding.totalSteps = 0), null],
    ['not while the seen tours are unknown', ({ tour }) => (tour.serverChecked = false), null],
    ['not once seen', ({ tour }) => tour.markSeen('bots_list', 'skipped'), null],
    ['not over another tour', ({ tour }) => tour.start('dashboard'), 'dashboard'],
    ['not over an open dialog', () => place('div').classList.add('q-dialog'), null],
    ['not below a notice with buttons', () => place('div').classList.add('q-notification__actions'), null],
    ['not over a phone’s menu', () => place('div').classList.add('q-drawer__backdrop'), null],
    ['beside a menu that is closed', () => place('div').classList.add('q-drawer__backdrop', 'hidden'), 'bots_list'],
    ['not while a field has the focus', () => place('textarea').focus(), null],
  ])('%s', (_, change, expected) => {
    const stores = newUser()
    change(stores)
    stores.tour.autoStartIfEligible('/bots')
    expect(stores.tour.activeTourId).toBe(expected)
  })
})
