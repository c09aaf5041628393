import { expect, test } from './fixtures'

test('the contracts come into view once their filters are closed, and going back finds filters and page as they were', async ({
  page,
  openAs,
}) => {
  await openAs('Trader', '/market/nifty_50')
  const contracts = page.getByRole('region', { name: 'Contracts' })
  await page.getByRole('button', { name: /^FILTERS/ }).tap()
  const sheet = page.getByRole('dialog', { name: 'Filters' })
  await sheet.getByRole('combobox', { name: 'Type' }).tap()
  await page.getByRole('option', { name: 'PE' }).tap()
  await sheet.getByRole('button', { name: 'CLOSE' }).tap()
  const first = contracts.getByRole('link').first()
  await expect(first).toBeInViewport()
  await expect(first).toContainText('PE')

  const former = await first.innerText()
  await contracts.getByRole('button', { name: 'Next page' }).tap()
  await expect(first).not.toHaveText(former)
  const name = await first.innerText()
  await first.tap()
  await expect(page.getByRole('heading', { level: 1, name })).toBeVisible()
  await page.getByRole('button', { name: 'Back' }).tap()
  await expect(first).toHaveText(name)
})

test('a tap on the arrow of a trade shows the trade, and a tap beside it shows the price', async ({
  page,
  openAs,
  service,
}) => {
  await page.route('**/api/**', (route) => {
    if (!route.request().postData()?.includes('getMarketTradesForChart')) return route.fallback()
    const now = service.world.time() / 1000
    const data = Array.from({ length: 15 }, (_, minute) => ({
      id: minute,
      time: now - minute * 60,
      contractName: 'NIFTY 24500 CE',
      optionType: 'CE',
      type: 'BUY',
    }))
    return route.fulfill({ json: { success: true, data } })
  })
  await openAs('Trader', '/market/nifty_50')
  const chart = page.getByRole('group', { name: 'Index price' })
  await expect(chart.locator('canvas').first()).toBeVisible()
  await chart.scrollIntoViewIfNeeded()
  const { x = 0, y = 0, width = 0, height = 0 } = (await chart.boundingBox()) ?? {}
  const told = new Set<string>()
  for (let down = 10; down < height - 30; down += 12) {
    await page.touchscreen.tap(x + width / 3, y + down)
    told.add(await chart.locator('.tooltip dt').first().innerText())
  }
  expect([...told].sort()).toEqual(['Contract', 'Price'])
})
