import type { Page, Route } from '@playwright/test'
import { deferred } from '../src/testing/deferred'
import { expect, test } from './fixtures'
import { visit } from './moves'

/** Holds back the client's own code, and counts what the page asks for meanwhile. */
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

const figures = (page: Page) => page.locator('.info-strip .edge strong').first()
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

test('doesn’t wait for another key against forgery while the last one is held', async ({ page, openAs }) => {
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

test('shows no figure to whom the service refuses', async ({ page, openAs, service, problems }) => {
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

test('asks for nobody while the address holds a key to sign in by', async ({ page, openAs }) => {
  const { release, asked } = await holdClient(page)
  const opening = openAs('Trader', '/dashboard?google_exchange=KEY')
  await expect(page.getByRole('img', { name: 'Orvix Bot' })).toBeVisible()
  expect(asked).toEqual([])
  release()
  await opening
})
