import { expect, test } from './fixtures'

test('a phone shows total, profits and losses, and each position', async ({ page, openAs }) => {
  await openAs('Trader', '/trades/open')
  const first = page.locator('[data-trade]').first()
  await expect(first).toContainText(/₹-?[\d,]+\.\d\d/)
  await expect(page.getByTitle('Open P&L')).toBeVisible()
  const width = await page.evaluate(() => document.documentElement.scrollWidth)
  expect(width).toBeLessThanOrEqual(390)
  const markets = page.getByTitle('Open positions by market').locator('strong')
  await expect(markets.first()).toBeVisible()
  const cut = await markets.evaluateAll((names) => names.filter((name) => name.scrollWidth > name.clientWidth).length)
  expect(cut).toBe(0)

  // The head stays in view while the list scrolls under it.
  await page.mouse.wheel(0, 600)
  await expect(page.getByRole('heading', { name: 'Open Trades' })).toBeInViewport()

  const place = await first.getByRole('button').boundingBox()
  expect(place?.width).toBeGreaterThanOrEqual(44)
  expect(place?.height).toBeGreaterThanOrEqual(44)
})
