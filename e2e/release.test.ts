import type { Page, Route } from '@playwright/test'
import { expect, serveClient, test } from './fixtures'

/**
 * Takes away the files of the release that the page came from. Their addresses answer with the client's page, as on the
 * real server.
 */
async function replaceRelease(page: Page): Promise<void> {
  const sendPage = (route: Route) => route.fulfill({ contentType: 'text/html', body: '<!doctype html>' })
  await page.route('**/assets/*.js', sendPage)
  page.on('request', (request) => {
    if (request.isNavigationRequest()) void page.unroute('**/assets/*.js', sendPage)
  })
}

test('a new release in the middle of a step leads on to the screen that the step opens', async ({
  page,
  openAs,
  service,
  settled,
  problems,
}) => {
  // Older phones lack this.
  await page.addInitScript(() => Reflect.deleteProperty(AbortSignal, 'timeout'))
  await openAs('Trader', '/bots/create')
  await page.getByLabel('Bot name').fill('Calm Morning 1')
  await page.getByRole('button', { name: 'Continue' }).click()
  await page.getByRole('button', { name: 'Continue' }).click()
  await settled()
  await replaceRelease(page)
  await page.getByRole('button', { name: 'Create Bot' }).click()

  await expect(page.getByRole('heading', { name: 'Calm Morning 1' })).toBeVisible()
  const made = service.world.bots.filter(({ name }) => name === 'Calm Morning 1')
  expect(made).toHaveLength(1)
  await expect(page).toHaveURL(`/bots/${made[0]?.id}`)
  problems.length = 0
})

test('a screen that can not be loaded says so, and opens once the service is back', async ({
  page,
  openAs,
  settled,
  problems,
}) => {
  await openAs('Trader', '/bots')
  await settled()
  await page.context().setOffline(true)
  const entry = page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Documentation' })
  await entry.click()
  await expect(page.getByText('This screen could not be loaded. Please try again.')).toBeVisible()
  await expect(page).toHaveURL('/bots')

  await page.context().setOffline(false)
  await entry.click()
  await expect(page).toHaveURL('/documentation')
  await expect(page.getByRole('heading', { name: 'Documentation' })).toBeVisible()
  problems.length = 0
})

test('files that were answered with the page, which the browser keeps, are asked for again', async ({
  page,
  service,
  problems,
}) => {
  const answered = new Set<string>()
  const { origin, close } = await serveClient(service, {
    name: 'former-release',
    configurePreviewServer: ({ middlewares }) =>
      void middlewares.use(({ url = '' }, response, next) => {
        if (!/\/(start|FAQPage)-.*\.js$/.test(url) || answered.has(url)) return next()
        answered.add(url)
        response.writeHead(200, { 'content-type': 'text/html', 'cache-control': 'max-age=9999' })
        response.end('<!doctype html>')
      }),
  })
  await page.goto(`${origin}/faq`)
  await expect(page.getByText('Orvix Bot could not be loaded.')).toBeVisible()
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(page.getByRole('heading', { name: 'Frequently Asked Questions' })).toBeVisible()
  expect(answered.size).toBe(2)
  await close()
  problems.length = 0
})
