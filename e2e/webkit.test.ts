import type { Plugin } from 'vite'
import { expect, serveClient, test } from './fixtures'
import { inWebkit } from './webkitPage'

/** Sends the client's styles after its code, as may happen on a slow line. */
const lateStyles: Plugin = {
  name: 'late-styles',
  configurePreviewServer: ({ middlewares }) =>
    void middlewares.use(({ url = '' }, _, next) => setTimeout(next, /\/start-.*\.css$/.test(url) ? 1000 : 0)),
}

/** Runs in the page. Keeps the errors from now on, but not the browser's own remarks, which come without one. */
function watchProblems(): void {
  const problems: string[] = []
  Object.assign(window, { problems })
  window.addEventListener('error', ({ error }) => error && problems.push(String(error)))
  window.addEventListener('unhandledrejection', ({ reason }) => problems.push(String(reason)))
  console.error = (...parts: unknown[]) => problems.push(parts.join(' '))
}

test('Safari’s engine starts the client, signs in and opens every screen of the menu', async ({ service }) => {
  const driver = process.env.WEBKIT_DRIVER ?? ''
  test.skip(!driver, 'There is no driver for WebKit.')
  const { origin, close } = await serveClient(service, lateStyles)
  await inWebkit(driver, async (page) => {
    await page.goto(`${origin}/login`)
    await expect.poll(() => page.evaluate(() => document.querySelector('form') !== null)).toBe(true)
    await page.evaluate(watchProblems)
    await page.type('[type=email]', 'trader@orvixbot.example')
    await page.type('[type=password]', 'trader-demo')
    await page.click('[type=submit]')
    await expect.poll(() => page.evaluate(() => location.pathname)).toBe('/dashboard')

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
  await close()
})
