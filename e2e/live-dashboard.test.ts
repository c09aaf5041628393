import { expect, test } from './fixtures'

test('shows the result of live trades only, and leads to each of them', async ({ page, openAs, service }) => {
  await openAs('Trader', '/dashboard')
  await page.getByRole('link', { name: 'Live Trade Dashboard' }).click()
  const overall = page.locator('.panel').filter({ hasText: 'Net P&L overall' })
  const live = service.world.positionsOf(11).filter(({ isLive }) => isLive)
  await expect(overall).toContainText(new RegExp(`Trades\\s*${live.length}(?!\\d)`))
  await expect(page.getByRole('img', { name: 'Cumulative P&L' })).toBeVisible()

  const trade = page.locator('section', { hasText: 'Profit trades' }).last().getByRole('link').first()
  const address = (await trade.getAttribute('href')) ?? ''
  expect(live.map(({ id }) => `/trades/${id}`)).toContain(address)
  await trade.click()
  await expect(page).toHaveURL(address)
})

test('a live dashboard that could not be loaded says so, never that there were no trades, and keeps shown figures', async ({
  page,
  openAs,
  service,
  settled,
  problems,
}) => {
  await openAs('Trader', '/dashboard')
  service.behave({ fail: { '/v1/reports/brenlo-dashboard': { status: 500 } } })
  await page.getByRole('link', { name: 'Live Trade Dashboard' }).click()
  await expect(
    page.getByRole('alert').filter({ hasText: 'Failed to load live trade dashboard data' }).first(),
  ).toBeVisible()
  await expect(page.getByText('Net P&L today')).toHaveCount(0)

  service.behave()
  await page.getByRole('button', { name: 'Try again' }).click()
  const today = page.locator('.panel').filter({ hasText: 'Net P&L today' })
  await expect(today).toBeVisible()
  await settled()
  const figures = await today.innerText()

  service.behave({ fail: { '/v1/reports/brenlo-dashboard': { status: 500 } } })
  const refused = page.waitForResponse((response) => response.status() === 500)
  await page.getByRole('button', { name: 'Refresh dashboard' }).click()
  await (await refused).finished()
  await expect(page.getByRole('button', { name: 'Refresh dashboard' })).toBeEnabled()
  expect(await today.innerText()).toBe(figures)
  problems.length = 0
})
