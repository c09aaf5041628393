import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { useInvestmentStore } from './investmentStore'
import { forgetUserData } from './userData'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error').mockReturnValue()
})

it('keeps what it holds when a load fails, and hands the failure on', async () => {
  const store = useInvestmentStore()
  let answer: unknown = { data: { seats: [{ id: 1 }], stats: { total_seats: 2 }, bot_pnls: { 7: '5.00' } } }
  fakeService(() => answer)
  expect(await store.fetchMyInvestments()).toEqual({ total_seats: 2 })

  answer = new Refusal(500, { message: 'Down' })
  await expect(store.fetchMyInvestments()).rejects.toThrow('Down')
  expect(store).toMatchObject({ stats: { total_seats: 2 }, botPnls: { 7: 5 }, loading: false })
  expect(store.error).toBe('Failed to load investments')

  answer = { data: {} }
  expect(await store.fetchMyInvestments()).toBeUndefined()
  expect(store).toMatchObject({ mySeats: [], stats: null, botPnls: {} })
})

it('keeps the totals of the user and of the service apart, and a busy mark for each load', async () => {
  const store = useInvestmentStore()
  const accounts = deferred<unknown>()
  fakeService(({ path }) => {
    if (path.endsWith('accounts')) return accounts.promise
    if (path.endsWith('stats')) return { data: { total_plans: 4 } }
    return { data: {} }
  })
  const loading = store.fetchAdminAccounts()
  await store.fetchAdminStats()
  expect(store).toMatchObject({ stats: null, adminStats: { total_plans: 4 }, loading: true })
  expect(store.busy).toMatchObject({ adminStats: false, adminAccounts: true })
  accounts.resolve({ data: null })
  await loading
  expect(store).toMatchObject({ adminAccounts: [], loading: false })

  forgetUserData('signed-out')
  expect(store.adminStats).not.toBeNull()
  forgetUserData('other-user')
  expect(store.adminStats).toBeNull()
})

it('shows the newer of the two lists of plans, whichever answers last', async () => {
  const store = useInvestmentStore()
  const late = deferred<unknown>()
  const plans = [
    { id: 1, status: 'open' },
    { id: 2, status: 'Open' },
  ]
  fakeService(({ path }) => (path.includes('admin') ? late.promise : { data: plans }))
  const overtaken = store.fetchAdminPlans({ is_paper: false })
  await store.fetchPlans()
  late.resolve({ data: { plans: [{ id: 9, status: 'draft' }] } })
  await overtaken
  expect(store.openPlans.map(({ id }) => id)).toEqual([1])
})

it.each([
  [{ success: true }, true],
  [{ success: true, data: { id: 3 } }, true],
  [{ data: {} }, false],
])('takes a withdrawal answered with %j as done: %s', async (answer, isDone) => {
  fakeService(() => answer)
  expect(await useInvestmentStore().withdrawPayout(3)).toBe(isDone)
})
