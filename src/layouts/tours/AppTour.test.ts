import { enableAutoUnmount, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { useAuthStore } from '@/stores/authStore'
import { useOnboardingStore } from '@/stores/onboardingStore'
import { fakeService } from '@/testing/fakeService'
import AppTour from './AppTour.vue'
import { useTourStore } from './tourStore'

const Empty = { render: () => null }

function showElements(...targets: string[]): void {
  document.body.innerHTML = ''
  for (const target of targets) {
    const element = document.createElement('div')
    element.dataset.tour = target
    element.getBoundingClientRect = () => new DOMRect(100, 100, 200, 50)
    document.body.append(element)
  }
}

async function mountTour() {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:any(.*)*', component: Empty }] })
  await router.push('/trades')
  mount(AppTour, { global: { plugins: [router] } })
  return { router, tour: useTourStore() }
}

/** Signs in somebody to whom tours are offered. */
function signInNewUser(): void {
  useAuthStore().accessToken = 'T'
  useOnboardingStore().totalSteps = 6
  useTourStore().serverChecked = true
}

const press = (key: string, target: EventTarget = window) => {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
  target.dispatchEvent(event)
  return event
}
const title = () => document.querySelector('.app-tour h2')?.textContent
const settle = () => vi.advanceTimersByTimeAsync(100)
/** Lets more time pass than a step waits for its element. */
const giveUp = () => vi.advanceTimersByTimeAsync(5000)

enableAutoUnmount(afterEach)
beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  fakeService(() => ({}))
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

it('ends without a record when its first element does not show up', async () => {
  showElements()
  const { tour } = await mountTour()
  tour.start('bot_detail')
  await vi.advanceTimersByTimeAsync(3900)
  expect(tour.isActive).toBe(true)
  await giveUp()
  expect(tour.isActive).toBe(false)
  expect(tour.seen).toEqual({})
})

it('passes over later elements that are missing, and is complete when the last one is', async () => {
  showElements('bots-header', 'bots-filters')
  const { tour } = await mountTour()
  tour.start('bots_list')
  await settle()
  tour.next()
  await giveUp()
  expect(title()).toBe('Filter your bots')
  tour.next()
  await giveUp()
  expect(tour.isActive).toBe(false)
  expect(tour.seen.bots_list_v1?.status).toBe('completed')
})

it('is led by the keyboard, while Enter on one of its own buttons presses that button', async () => {
  showElements('bots-header', 'bots-new', 'bots-filters')
  const { tour } = await mountTour()
  expect(press('Enter').defaultPrevented).toBe(false)
  tour.start('bots_list')
  await settle()
  expect(press('Enter').defaultPrevented).toBe(true)
  press('ArrowRight')
  press('ArrowLeft')
  await settle()
  expect(title()).toBe('Create a bot')

  const back = [...document.querySelectorAll('.app-tour button')].find(({ textContent }) => textContent === 'Back')
  expect(press('Enter', back).defaultPrevented).toBe(false)
  expect(tour.currentStepNumber).toBe(2)
  press('Escape')
  expect(tour.seen.bots_list_v1?.status).toBe('skipped')
})

it('ends without a record when the user goes elsewhere', async () => {
  showElements('bots-header')
  const { tour, router } = await mountTour()
  tour.start('bots_list')
  await settle()
  await router.push('/profile')
  await settle()
  expect(tour.isActive).toBe(false)
  expect(tour.seen).toEqual({})
})

it('leaves the page where it began, unless it has shown nothing', async () => {
  showElements('bots-header', 'bots-new')
  const { tour } = await mountTour()
  window.scrollTo(0, 300)
  tour.start('bots_list')
  await settle()
  window.scrollTo(0, 900)
  tour.skip()
  await settle()
  expect(window.scrollY).toBe(300)

  tour.start('bot_detail')
  await settle()
  window.scrollTo(0, 900)
  await giveUp()
  expect(tour.isActive).toBe(false)
  expect(window.scrollY).toBe(900)
})

it('gives the focus back to what had it', async () => {
  showElements('bots-header', 'bots-new')
  const help = document.body.appendChild(document.createElement('button'))
  const { tour } = await mountTour()
  help.focus()
  tour.start('bots_list')
  await settle()
  tour.next()
  await settle()
  expect(document.activeElement?.className).toContain('card')
  press('Escape')
  await settle()
  expect(document.activeElement).toBe(help)
})

it('gives way to a field that somebody turns to before it shows anything, unless it was asked for', async () => {
  showElements()
  const field = document.body.appendChild(document.createElement('input'))
  const { tour, router } = await mountTour()
  signInNewUser()
  await router.push('/bots')
  await vi.advanceTimersByTimeAsync(500)
  expect(tour.activeTourId).toBe('bots_list')
  field.focus()
  expect(tour.isActive).toBe(false)

  field.blur()
  tour.start('bots_list')
  field.focus()
  expect(tour.isActive).toBe(true)
})

it('is not offered over the checklist, but once that is closed', async () => {
  showElements()
  const { tour, router } = await mountTour()
  signInNewUser()
  await router.push('/bots#getting-started')
  await vi.advanceTimersByTimeAsync(500)
  expect(tour.isActive).toBe(false)
  await router.push('/bots')
  await vi.advanceTimersByTimeAsync(500)
  expect(tour.activeTourId).toBe('bots_list')
})
