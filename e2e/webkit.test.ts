import type { Plugin } from 'vite'
import { expect, personOf, serveClient, test as base } from './fixtures'
import { withRecord } from './records'
import { inWebkit, type WebkitPage } from './webkitPage'

/** Sends the client's styles after its code, as may happen on a slow line. */
const lateStyles: Plugin = {
  name: 'late-styles',
  configurePreviewServer: ({ middlewares }) =>
    void middlewares.use(({ url = '' }, _, next) => setTimeout(next, /\/start-.*\.css$/.test(url) ? 1000 : 0)),
}

const driver = process.env.WEBKIT_DRIVER ?? ''

/** Being fixtures, the server and the browser also end after a test that has run out of time. */
const test = base.extend<{ slowOrigin: string; webkit: WebkitPage }>({
  slowOrigin: async ({ service }, use) => {
    const { origin, close } = await serveClient(service, lateStyles)
    await use(origin)
    await close()
  },
  // eslint-disable-next-line no-empty-pattern -- Playwright reads the names of the fixtures from this pattern.
  webkit: ({}, use) => inWebkit(driver, use),
})
test.skip(!driver, 'There is no driver for WebKit.')

/** Runs in the page. Keeps the errors from now on, but not the browser's own remarks, which come without one. */
function watchProblems(): void {
  const problems: string[] = []
  Object.assign(window, { problems })
  window.addEventListener('error', ({ error }) => error && problems.push(String(error)))
  window.addEventListener('unhandledrejection', ({ reason }) => problems.push(String(reason)))
  console.error = (...parts: unknown[]) => problems.push(parts.join(' '))
}

async function signIn(page: WebkitPage, origin: string): Promise<void> {
  await page.goto(`${origin}/login`)
  await expect.poll(() => page.evaluate(() => document.querySelector('form') !== null)).toBe(true)
  await page.evaluate(watchProblems)
  await page.type('[type=email]', 'trader@orvixbot.example')
  await page.type('[type=password]', 'trader-demo')
  await page.click('[type=submit]')
  await expect.poll(() => page.evaluate(() => location.pathname)).toBe('/dashboard')
}

test('Safari’s engine starts the client, signs in and opens every screen of the menu', async ({
  slowOrigin,
  webkit: page,
}) => {
  await signIn(page, slowOrigin)

  const paths = await page.evaluate(() =>
    [...document.querySelectorAll<HTMLAnchorElement>('aside a[href^="/"]')].map(({ pathname }) => pathname),
  )
  expect(paths).toContain('/trades')
  for (const path of paths) {
    await page.evaluate((to) => document.querySelector<HTMLElement>(`aside a[href="${to}"]`)?.click(), path)
    await expect.poll(() => page.evaluate(() => document.querySelector('main h1') && location.pathname)).toBe(path)
  }
  expect(await page.evaluate(() => 'problems' in window && window.problems)).toEqual([])
})

test('Safari’s engine lets the last trade of a backtest be reached', async ({ service, slowOrigin, webkit: page }) => {
  await signIn(page, slowOrigin)
  const { path } = withRecord('/backtest/:id', service.world, personOf(service, 'Trader'))
  await page.goto(slowOrigin + path)
  const isLastInSight = () =>
    page.evaluate(() => {
      const last = [...document.querySelectorAll('[role="dialog"] tbody tr')].at(-1)
      last?.scrollIntoView({ block: 'center' })
      const { x = 0, y = 0 } = last?.getBoundingClientRect() ?? {}
      return last?.contains(document.elementFromPoint(x + 5, y + 5))
    })
  await expect.poll(isLastInSight).toBe(true)
})
