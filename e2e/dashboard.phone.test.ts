import { expect, test } from './fixtures'

test('one screen tells the result, what is open, how the market stands and what to do next', async ({
  page,
  openAs,
}) => {
  await openAs('Trader', '/dashboard')
  for (const name of ['Today', 'Open', /^Unbooked/]) {
    await expect(page.getByRole('button', { name, exact: true })).toBeInViewport({ ratio: 1 })
  }
  await expect(page.getByRole('link', { name: 'NIFTY', exact: true })).toBeInViewport()
  await expect(page.getByRole('heading', { name: 'Getting Started' })).toBeInViewport()
  await expect(page.getByRole('link', { name: /^Create Bot/ })).toBeInViewport({ ratio: 1 })
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(390)

  await page.getByRole('button', { name: 'Close All' }).tap()
  await expect(page.getByRole('dialog')).toContainText('Capital Invested')
})

test('what stays in view while the page scrolls leaves three quarters of the screen', async ({ page, openAs }) => {
  await openAs('Trader', '/dashboard')
  await page.getByRole('heading', { name: 'Daily P&L' }).scrollIntoViewIfNeeded()
  await expect(page.getByRole('button', { name: 'Today', exact: true })).toBeInViewport()
  await expect(page.getByRole('button', { name: 'Open', exact: true })).not.toBeInViewport()
  const overall = await page.locator('section', { has: page.getByRole('button', { name: 'Overall' }) }).boundingBox()
  expect((overall?.y ?? NaN) + (overall?.height ?? NaN)).toBeLessThan(844 / 4)
})
