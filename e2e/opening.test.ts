import type { Page, Route } from '@playwright/test'
import { deferred } from '../src/testing/deferred'
import { expect, test } from './fixtures'
import { visit } from './moves'

/** Holds back the client's own code and counts the page's requests meanwhile. */
async function holdClient(page: Page) {
  const client = deferred<void>()
  await page.route(/assets\/start-.*\.js/, async (route) => {
    await client.promise
    await route.continue()
  })
  const asked: string[] = []
  page.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (/csrf-cookie|v1\/user$/.test(pathname)) asked.push(pathname)
    if (request.postData()?.includes('getDashboard')) asked.push('getDashboard')
  })
  return { release: () => client.resolve(), asked }
}

const figures = (page: Page) => page.locator('.info-strip section:has(> .edge) strong')
const client = (page: Page) => page.getByRole('button', { name: 'Today', exact: true })
const ONCE = ['/sanctum/csrf-cookie', '/api/v1/user', 'getDashboard']

test('tells the day’s result before the client is there, which takes over what is known', async ({ page, openAs }) => {
  const { release, asked } = await holdClient(page)
  const opening = openAs('Trader', '/dashboard')
  await expect(figures(page)).toContainText('₹')
  const result = await figures(page).textContent()
  const place = (await figures(page).boundingBox())?.y ?? NaN
  await expect(client(page)).toHaveCount(0)
  release()
  await opening
  await expect(client(page)).toBeVisible()
  await expect(figures(page)).toHaveText(result ?? '')
  expect(Math.abs(((await figures(page).boundingBox())?.y ?? NaN) - place)).toBeLessThan(1)
  expect(asked.sort()).toEqual([...ONCE].sort())
})

test('does not wait for a new key against forgery while the last one is still there', async ({ page, openAs }) => {
  await openAs('Trader', '/dashboard')
  await expect(client(page)).toBeVisible()
  const { release } = await holdClient(page)
  const answered = deferred<void>()
  await page.route('**/sanctum/csrf-cookie', async (route) => {
    await answered.promise
    await route.fallback()
  })
  await page.reload({ waitUntil: 'commit' })
  await expect(figures(page)).toContainText('₹')
  await expect(client(page)).toHaveCount(0)
  answered.resolve()
  release()
  await expect(client(page)).toBeVisible()
})

test('draws nothing into the client that has taken over meanwhile', async ({ page, openAs }) => {
  await page.addInitScript(() => (AbortSignal.timeout = () => new AbortController().signal))
  const late = deferred<void>()
  const holdBack = async (route: Route) => {
    await late.promise
    await route.fallback()
  }
  await page.route('**/api/v1/users', holdBack, { times: 1 })
  await openAs('Trader', '/dashboard')
  await expect(page.getByRole('navigation', { name: 'Main' })).toBeVisible()
  await visit(page, '/bots')
  await visit(page, '/dashboard')
  await expect(client(page)).toBeVisible()
  late.resolve()
  await page.evaluate(() => 'openingShown' in window && window.openingShown)
  await expect(page.locator('.info-strip .edge')).toHaveCount(1)
})

test('asks anew for what failed early', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { getDashboard: { status: 500 } } })
  const { release, asked } = await holdClient(page)
  const opening = openAs('Trader', '/dashboard')
  await expect.poll(() => asked).toHaveLength(3)
  await expect(page.getByRole('heading', { name: 'Dashboard' })).toBeVisible()
  service.behave()
  release()
  await opening
  await expect(client(page)).toBeVisible()
  problems.length = 0
})

test('shows no figure to a user whom the service refuses', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { '/v1/user': { status: 401 } } })
  const { release, asked } = await holdClient(page)
  const opening = openAs('Trader', '/dashboard')
  await expect.poll(() => asked).toHaveLength(3)
  await expect(page.getByRole('heading', { name: 'Dashboard' })).toBeVisible()
  await expect(page.getByText('₹')).toHaveCount(0)
  release()
  await opening
  await expect(page).toHaveURL('/login?redirect=/dashboard')
  problems.length = 0
})

test('asks for no account while the address holds a key to sign in with', async ({ page, openAs }) => {
  const { release, asked } = await holdClient(page)
  const opening = openAs('Trader', '/dashboard?google_exchange=KEY')
  await expect(page.getByRole('img', { name: 'Orvix Bot' })).toBeVisible()
  expect(asked).toEqual([])
  release()
  await opening
})

const failure = (page: Page) => page.getByText('Orvix Bot could not be loaded.')

test('says that files are late and then that they have failed, and opens the client all the same once they come', async ({
  page,
  openAs,
}) => {
  await page.clock.install()
  const { release } = await holdClient(page)
  const opening = openAs('Trader', '/dashboard')
  await expect(figures(page)).toContainText('₹')
  await page.clock.fastForward(5000)
  await expect(page.getByRole('status')).toHaveText('Still loading…')
  await expect(figures(page)).toContainText('₹')
  await page.clock.fastForward(35_000)
  await expect(failure(page)).toBeVisible()
  await expect(page.getByText('₹')).toHaveCount(0)
  release()
  await opening
  await expect(client(page)).toBeVisible()
  await expect(failure(page)).toHaveCount(0)
})

for (const [part, file] of [
  ['first file', /assets\/index-.*\.js/],
  ['start', /assets\/start-.*\.js/],
  ['look', /assets\/start-.*\.css/],
  ['first screen', /assets\/frame-.*\.js/],
] as const) {
  test(`says that the client’s ${part} is missing, without figures, and offers another try`, async ({
    page,
    openAs,
    problems,
  }) => {
    await page.clock.install()
    await page.route(file, (route) => route.fulfill({ status: 404 }))
    await openAs('Trader', '/dashboard')
    await expect(failure(page)).toBeVisible()
    await page.clock.fastForward(5000)
    await expect(failure(page)).toBeVisible()
    await expect(page.getByText('₹')).toHaveCount(0)
    await page.unroute(file)
    await page.getByRole('button', { name: 'Try again' }).click()
    await expect(client(page)).toBeVisible()
    problems.length = 0
  })
}

test('takes over the early requests to a slow service, and never calls it out of reach', async ({ page, openAs }) => {
  await page.clock.install()
  // The test's clock doesn't drive the browser's own timer of `AbortSignal`.
  await page.addInitScript(() => {
    AbortSignal.timeout = (time) => {
      const controller = new AbortController()
      setTimeout(() => controller.abort(), time)
      return controller.signal
    }
  })
  const { release, asked } = await holdClient(page)
  const user = deferred<void>()
  const account = deferred<void>()
  const holdBack = (address: string, answered: Promise<void>) =>
    page.route(address, async (route) => {
      if (/user$|getDashboard/.test(route.request().url() + (route.request().postData() ?? ''))) await answered
      await route.fallback()
    })
  await holdBack('**/api/v1/user', user.promise)
  await holdBack('**/api/v1/users', account.promise)
  const opening = openAs('Trader', '/dashboard')
  await expect.poll(() => asked).toHaveLength(3)
  release()
  await opening
  /** Waits until this many early requests are left for the client to take over. */
  const waiting = (count: number) =>
    page.waitForFunction(
      (left) =>
        'earlyRequests' in window && Array.isArray(window.earlyRequests) && window.earlyRequests.length === left,
      count,
    )
  await waiting(1)
  await page.clock.fastForward(4000)
  await expect(page.getByRole('heading', { name: "can't be reached" })).toHaveCount(0)
  user.resolve()
  await waiting(0)
  await page.clock.fastForward(4000)
  account.resolve()
  await expect(client(page)).toBeVisible()
  expect(asked.sort()).toEqual([...ONCE].sort())
})

test('asks a service that answers everything late for nothing twice', async ({ page, openAs }) => {
  await page.clock.install()
  await page.addInitScript(() => (AbortSignal.timeout = () => new AbortController().signal))
  const { release, asked } = await holdClient(page)
  const cookie = deferred<void>()
  const rest = deferred<void>()
  await page.route(/csrf-cookie|v1\/users?$/, async (route) => {
    const wanted = route.request().url() + (route.request().postData() ?? '')
    if (wanted.includes('csrf-cookie')) await cookie.promise
    else if (/user$|getDashboard/.test(wanted)) await rest.promise
    await route.fallback()
  })
  const opening = openAs('Trader', '/dashboard')
  await expect.poll(() => asked).toHaveLength(1)
  release()
  await opening
  await page.clock.runFor(7000)
  cookie.resolve()
  await expect.poll(() => asked).toHaveLength(3)
  await page.clock.runFor(9000)
  rest.resolve()
  await expect(client(page)).toBeVisible()
  expect(asked.sort()).toEqual([...ONCE].sort())
})

test('tells what is missing in a browser that forbids storage', async ({ page }) => {
  await page.addInitScript(() =>
    Object.defineProperty(window, 'localStorage', {
      get: () => {
        throw new DOMException('Forbidden', 'SecurityError')
      },
    }),
  )
  await page.goto('/faq')
  await expect(page.getByText('Orvix Bot can’t work without cookies and site data.')).toBeVisible()
})

test('opens on a plain http page, where browsers offer less, as on a phone in the developer’s network', async ({
  page,
  origin,
}) => {
  // Browsers trust this machine's own addresses without a certificate, so the page needs another.
  await page.route('http://client.test/**', async (route) => {
    const { pathname, search } = new URL(route.request().url())
    await route.fulfill({ response: await route.fetch({ url: origin + pathname + search }) })
  })
  await page.goto('http://client.test/login')
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  expect(await page.evaluate(() => isSecureContext)).toBe(false)
})

test('a sign-in link tells that the service is slow', async ({ page, problems }) => {
  await page.clock.install()
  const answered = deferred<void>()
  await page.route('**/telegram/login/validate', async (route) => {
    await answered.promise
    await route.fallback()
  })
  const asked = page.waitForRequest('**/telegram/login/validate')
  await page.goto('/login?telegram_token=unknown')
  await asked
  await page.clock.fastForward(5000)
  await expect(page.getByText('Still loading…')).toBeVisible()
  answered.resolve()
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  problems.length = 0
})

test('a screen that is late although the service is back says so, too', async ({ page, openAs, service, problems }) => {
  await page.clock.install()
  const frame = deferred<void>()
  await page.route(/assets\/frame-.*\.js/, async (route) => {
    await frame.promise
    await route.continue()
  })
  service.behave({ fail: { '/v1/user': { status: 502 } } })
  await openAs('Trader', '/bots')
  const silence = page.getByRole('heading', { name: "The service can't be reached" })
  await expect(silence).toBeVisible()
  service.behave()
  await expect(silence).toHaveCount(0)
  // An empty page shows the logo.
  await expect(page.locator('#app:empty')).toBeVisible()
  await page.clock.fastForward(5000)
  await expect(page.getByText('Still loading…')).toBeVisible()
  frame.resolve()
  await expect(page.getByRole('heading', { name: /^Bots\b/ })).toBeVisible()
  await expect(page.getByText('Still loading…')).toHaveCount(0)
  problems.length = 0
})
