/*
 * Covers three screens that inform the user: the guide, the questions and the status of the
 * service. The first two tests work on the page alone, through scrolling, typing and the keyboard.
 * The third decides through the service fixture what the status request is answered with, and
 * changes that between clicks, so one open page goes from failure to success and back to failure.
 */
import { expect, test } from './fixtures'

test('the guide brings each section to the top, and leads to its screen', async ({ page, openAs }) => {
  await openAs('Trader', '/documentation')
  await expect(page.getByText('v2.8.1')).toBeVisible()
  const jumps = page.getByRole('navigation', { name: 'Sections' }).getByRole('button')
  await expect(jumps).toHaveCount(13)
  // The header covers the top of the window, so a section counts as brought to the top when it
  // begins at the header's lower edge. With a header of 50 pixels, its top has to be between 48
  // and 52.
  const header = (await page.locator('.q-header').boundingBox())?.height ?? 0
  for (const [label, section] of [
    ['Service', 'Service Status'],
    ['Reports', 'Reports'],
  ] as const) {
    await jumps.filter({ hasText: label }).click()
    const top = async () => (await page.getByRole('region', { name: section, exact: true }).boundingBox())?.y
    // Polls because the scrolling may still be under way after the click; the position is measured
    // anew at every try.
    await expect.poll(async () => Math.abs(((await top()) ?? 0) - header)).toBeLessThan(2)
  }
  await page.getByRole('button', { name: 'Back to top' }).click()
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(0)
  await page.getByRole('link', { name: 'Open Reports' }).click()
  await expect(page).toHaveURL(/\/reports$/)
})

test('a search narrows the questions and leaves open what was open', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  const questions = page.locator('.fold-panel').getByRole('button')
  await expect(questions).toHaveCount(34)
  const first = page.getByRole('button', { name: 'What is Orvix Bot?' })
  await first.focus()
  await page.keyboard.press('Enter')
  await expect(page.getByText('Your money stays with your broker.')).toBeVisible()

  const search = page.getByRole('searchbox', { name: 'Search questions' })
  // The question expected below doesn't have these words in its title, so a search through titles
  // alone would not find it. The capitals must not matter either.
  await search.fill('STATIC IP')
  await expect(first).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'What do I need for live trading?' })).toBeVisible()
  await expect(page.locator('.fold-panel [aria-expanded=true]')).toHaveCount(0)

  await search.fill('no such thing')
  await expect(page.getByText('No matching questions found')).toBeVisible()
  await expect(page.getByText('Still have questions?')).toHaveCount(0)
  await expect(page.getByText('Join our community')).toBeVisible()

  // Blanks alone count as no search: all 34 questions return, and the one opened before the search
  // is still open.
  await search.fill('  ')
  await expect(questions).toHaveCount(34)
  await expect(first).toHaveAttribute('aria-expanded', 'true')
  await page.getByRole('link', { name: 'Start Chat' }).click()
  await expect(page).toHaveURL(/\/support$/)
})

test('the status of the service stays in sight when a later check fails', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const path = '/v1/service-status'
  const part = { key: 'feed', name: 'Market Feed', status: true, lastChecked: '11:55 am', lastCheckedHuman: 'Just now' }
  const engine = { ...part, key: 'engine', name: 'Engine', status: false, lastCheckedHuman: '5 minutes ago' }
  // Sets the status and body for the path, and also serves for good answers with status 200. It
  // has to be called before the click or the visit that sends the request.
  const answer = (status: number, body: unknown) => service.behave({ fail: { [path]: { status, body } } })

  answer(500, {})
  await openAs('Trader', '/service-status')
  await expect(page.getByText('Failed to load service status')).toBeVisible()

  answer(200, { services: [part, engine], checkedAt: '11:56 am' })
  await page.getByRole('button', { name: 'Try again' }).click()
  const cards = page.getByRole('main').getByRole('listitem')
  await expect(cards).toContainText(['Online', 'Offline'])
  // The age is added for the engine, checked 5 minutes ago, but not for the feed, whose age is
  // "Just now". One of the two parts is online, which makes the 50% below.
  await expect(cards.getByRole('paragraph')).toHaveText(['11:55 am', '11:55 am · 5 minutes ago'])
  await expect(page.getByText('50%')).toBeVisible()

  // A body of the wrong shape is a failure even with status 200, and a 503 shows the message it
  // brings. Both cards have to outlast either one.
  for (const [status, body, notice] of [
    [200, { status: 'fine' }, 'Invalid response format'],
    [503, { message: 'Closed for maintenance' }, 'Closed for maintenance'],
  ] as const) {
    answer(status, body)
    await page.getByRole('button', { name: 'Refresh' }).click()
    await expect(page.getByText(notice)).toBeVisible()
    await expect(cards).toHaveCount(2)
  }
  problems.length = 0
})
