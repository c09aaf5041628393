import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { createMemoryHistory } from 'vue-router'
import { noteVisit } from '@/shared/outside/ownVisits'
import { notify } from '@/shared/steps/notify'
import { useActivityStore } from '@/stores/activityStore'
import { useAuthStore } from '@/stores/authStore'
import { usePlanStore } from '@/stores/planStore'
import { holdsUserData } from '@/stores/userData'
import { fakeService } from '@/testing/fakeService'
import type { SessionUser } from '@/types/session'
import { createAppRouter } from './router'
import { routes } from './routes'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn(), passingNotice: () => () => undefined }))

/** Replaces the screens by empty ones: they don't matter here, and take long to load. */
function withoutScreens(records = routes): void {
  for (const record of records) {
    if (record.component) record.component = { render: () => null }
    withoutScreens(record.children ?? [])
  }
}
withoutScreens()
vi.mock('./staffScreens', async (original) => {
  const { staffScreens } = await original<typeof import('./staffScreens')>()
  const load = () => Promise.resolve({ render: () => null })
  return { staffScreens: staffScreens.map((screen) => ({ ...screen, load })) }
})

const person = (role: number) => ({ id: 10 + role, name: 'A', role }) as SessionUser

async function open(path: string, role?: number) {
  const auth = useAuthStore()
  if (role) auth.storeToken('T', person(role))
  const router = createAppRouter(createMemoryHistory())
  await router.push(path)
  return router.currentRoute.value
}

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  vi.stubGlobal('fetch', () => Promise.resolve(new Response()))
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  fakeService(({ path, body }) => {
    const { token } = (body ?? {}) as { token?: string }
    if (path.startsWith('/v1/telegram') && token === 'good') return { data: { token: 'T', user: person(5) } }
    return {}
  })
})

describe('signed out', () => {
  test.each([
    ['/', '/login'],
    ['/bots/12?tab=logs', '/login?redirect=/bots/12?tab%3Dlogs'],
    ['/trades/views/reel', '/login?redirect=/trades/views/reel'],
    ['/botsy', '/botsy'],
    ['/Bots/Abc/?a=1', '/login?redirect=/bots/Abc?a%3D1'],
    ['/Login/?redirect=/bots#top', '/login?redirect=/bots#top'],
    ['/nowhere/At/all/', '/nowhere/At/all'],
    ['/reports', '/reports'],
    ['/app/signup?ref=A1', '/signup?ref=A1'],
    ['/logout', '/login'],
    ['/bots?google_exchange=E&a=1', '/google/complete?google_exchange=E&a=1'],
    ['/google/complete?google_error=x', '/google/complete?google_error=x'],
    ['/login?telegram_token=bad', '/login?telegram_token=bad'],
    ['/login?telegram_token=good&redirect=/trades?x%3D1', '/trades?x=1'],
    ['/login?telegram_token=good&redirect=//evil.example', '/dashboard'],
  ])('%s opens %s', async (path, shown) => {
    const route = await open(path)
    expect(decodeURIComponent(route.fullPath)).toBe(decodeURIComponent(shown))
  })
})

test('a screen that visitors may open shows nothing of who has signed out', async () => {
  const forget = vi.fn()
  holdsUserData(forget, { outlivesSignOut: true })
  await open('/login')
  expect(forget).not.toHaveBeenCalled()
  await open('/support')
  expect(forget).toHaveBeenCalledOnce()
})

test('an address that is still being typed signs nobody out', async () => {
  Object.assign(document, { prerendering: true })
  const auth = useAuthStore()
  const opening = open('/logout', 5)
  await flushPromises()
  expect(auth.isUserLoggedIn).toBe(true)
  document.dispatchEvent(new Event('prerenderingchange'))
  await opening
  expect(auth.isUserLoggedIn).toBe(false)
  Object.assign(document, { prerendering: false })
})

describe('signed in', () => {
  test.each([
    ['/login?redirect=/bots', 5, '/dashboard'],
    ['/Login/', 5, '/dashboard'],
    ['/Logout/', 5, '/login'],
    ['/dashboard/new', 5, '/dashboard'],
    ['/profile?upstox_success=1', 5, '/dashboard'],
    ['/profile?upstox_success=0', 5, '/profile?upstox_success=0'],
    ['/admin/users', 5, '/access-denied'],
    ['/admin/users', 1, '/admin/users'],
    ['/dashboard/live', 5, '/dashboard'],
  ])('%s opens for role %s as %s', async (path, role, shown) => {
    expect((await open(path, role)).fullPath).toBe(shown)
  })

  test.each([
    ['/profile?upstox_error=Refused', 'negative', 'Authorisation failed: Refused'],
    ['/dashboard?upstox_error=Refused', 'negative', 'Authorisation failed: Refused'],
    ['/dashboard?upstox_success=1', 'positive', 'Account authorised successfully'],
  ])('%s tells what became of a visit to the broker that began here, once', async (path, kind, text) => {
    vi.mocked(notify).mockClear()
    noteVisit('broker')
    expect((await open(path, 5)).fullPath).toBe('/dashboard')
    expect(notify).toHaveBeenCalledExactlyOnceWith(kind, text)
    // Without a visit that began here, the same address is only somebody's link, and tells nothing.
    expect((await open(path, 5)).fullPath).toBe('/dashboard')
    noteVisit('broker')
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000)
    expect((await open(path, 5)).fullPath).toBe('/dashboard')
    expect(notify).toHaveBeenCalledOnce()
  })

  test('an administrator who acts as a user keeps the staff area', async () => {
    const grant = { admin_id: 2, target_user_name: 'A', target_user_email: '' }
    useAuthStore().storeToken('T', person(5), grant)
    expect((await open('/admin/users')).path).toBe('/admin/users')
  })

  test('live trading opens with a plan that allows it', async () => {
    useAuthStore().storeToken('T', person(5))
    usePlanStore().setFromDashboard({ isLiveAllowed: true })
    expect((await open('/trading/live-test')).path).toBe('/trading/live-test')
  })
})

test.each([
  ['/bots/report-snapshots', 'Bot Report Snapshots'],
  ['/bots/12', 'Bot #12'],
  ['/market/sensex', 'Market • SENSEX'],
  ['/admin/campaigns/3/logs', 'Admin • Campaign #3 Logs'],
  ['/faq', 'FAQ'],
  ['/nowhere/at/all', 'Not Found'],
])('%s is titled "%s"', async (path, title) => {
  await open(path, 1)
  expect(useAuthStore().breadcrumb).toEqual([{ title }])
})

test('an investment’s bot is shown read-only, by its number', async () => {
  const { matched } = await open('/my-investments/bots/7', 5)
  const props = matched.at(-1)?.props.default
  expect(typeof props === 'function' && props(await open('/my-investments/bots/7'))).toEqual({ id: 7, readonly: true })
})

test('going back to the staff area after a reload adds no history entry', async () => {
  useAuthStore().storeToken('T', person(1))
  const history = createMemoryHistory()
  for (const path of ['/admin/users?page=2#top', '/dashboard']) history.push(path)
  const router = createAppRouter(history)
  await router.push('/dashboard')
  const added = vi.spyOn(history, 'push')
  const arrival = new Promise((resolve) => router.afterEach(({ fullPath }) => resolve(fullPath)))
  router.back()
  expect(await arrival).toBe('/admin/users?page=2#top')
  expect(added).not.toHaveBeenCalled()
})

test('page views tell where somebody came from, and no one-time token', async () => {
  const router = createAppRouter(createMemoryHistory())
  useAuthStore().storeToken('T', person(5))
  await router.push('/bots')
  await router.push('/reset-password?email=a&token=SECRET')
  await router.push('/trades?botId=5&redirect=/x?token%3DSECRET&redirect=/y')
  const views = useActivityStore().activities.map(({ path, data }) => ({ path, ...data }))
  expect(views).toEqual([
    { path: '/bots', referrer: null, query: null },
    { path: '/reset-password?email=a&token=', referrer: '/bots', query: { email: 'a', token: '' } },
    {
      path: '/trades?botId=5&redirect=/x?token%3D&redirect=/y',
      referrer: '/reset-password?email=a&token=',
      query: { botId: '5', redirect: ['/x?token=', '/y'] },
    },
  ])
})
