import type { Page, Route } from '@playwright/test'
import { holdAnswersTo } from './answers'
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

/**
 * Presses the link to a screen that the new release has taken away. The page then asks whether the server is there, and
 * gets its answer once the returned function is called.
 */
async function openMissingScreen(page: Page): Promise<() => void> {
  let answer = () => {}
  const answered = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/app/*', (route) => answered.then(() => route.fallback()))
  const asked = page.waitForRequest('**/app/*')
  await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Documentation' }).click()
  await asked
  return answer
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

test('a confirmed step is carried out before a new release loads the page anew', async ({
  page,
  openAs,
  service,
  settled,
  problems,
}) => {
  await openAs('Trader', '/bots')
  await settled()
  await replaceRelease(page)
  const send = await holdAnswersTo(page, 'saveBot')
  await page.getByRole('button', { name: 'To Paper' }).first().click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Documentation' }).click()
  await expect(page.getByText('This screen opens once your last step is done.')).toBeVisible()
  send()
  await expect(page.getByText('Bot switched to paper trading successfully')).toBeVisible()
  await expect(page).toHaveURL('/documentation')
  expect(service.world.bots.find(({ name }) => name === 'Morning Momentum')?.isLive).toBe(false)
  problems.length = 0
})

test('a question that comes up before a missing screen opens is answered first', async ({
  page,
  openAs,
  settled,
  problems,
}) => {
  await openAs('Trader', '/bots')
  await settled()
  await replaceRelease(page)
  const answer = await openMissingScreen(page)
  await page.getByRole('button', { name: 'To Paper' }).first().click()
  answer()
  await settled()
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await expect(page).toHaveURL('/documentation')
  problems.length = 0
})

test('whoever has gone to another screen before a missing one opens is not led away from it', async ({
  page,
  openAs,
  settled,
  problems,
}) => {
  await openAs('Trader', '/support')
  await settled()
  await page.getByRole('navigation', { name: 'Main' }).getByRole('link', { name: 'Bots' }).click()
  await settled()
  await replaceRelease(page)
  const answer = await openMissingScreen(page)
  await page.goBack()
  const search = page.getByPlaceholder('Search pages...')
  await search.fill('My order')
  answer()
  await settled()
  await expect(page).toHaveURL('/support')
  await expect(search).toHaveValue('My order')
  problems.length = 0
})

test('a missing part waits for unsaved changes, and says so', async ({ page, openAs, settled, problems }) => {
  await openAs('Trader', '/profile?tab=preferences')
  await settled()
  const choice = page.getByRole('switch', { name: 'Telegram Notifications' })
  await expect(choice).toBeChecked()
  await choice.click()
  await replaceRelease(page)
  await page.getByRole('button', { name: 'User details' }).click()
  await expect(page.getByText('The page loads anew once your changes are saved.')).toBeVisible()
  await settled()
  await expect(choice).not.toBeChecked()
  problems.length = 0
})

test('a part that a change of networks has broken off reloads no page on which somebody is paying', async ({
  page,
  openAs,
  problems,
}) => {
  let breakOff = () => {}
  const broken = new Promise<void>((resolve) => (breakOff = resolve))
  await page.route('**/AppTour*.js', (route) => broken.then(() => route.abort()), { times: 1 })
  await openAs('New user', '/account/plan-upgrade')
  await page.locator('#plan-3').getByRole('button', { name: 'Upgrade Now' }).click()
  await page.getByRole('button', { name: 'Card / UPI — ₹ INR' }).click()
  await page.getByLabel('Card number').fill('4242 4242 4242 4242')
  const reloaded = page.waitForEvent('domcontentloaded')
  const failed = page.waitForEvent('requestfailed')
  breakOff()
  await failed
  await page.getByLabel('CVC').pressSequentially('123', { delay: 300 })
  await expect(page.getByLabel('Card number')).toHaveValue('4242 4242 4242 4242')
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await reloaded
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
