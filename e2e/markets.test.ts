import type { Page, Request } from '@playwright/test'
import { holdAnswersTo } from './answers'
import { expect, passTime, test } from './fixtures'

const methodOf = (request: Request) => (request.postDataJSON() as { method?: string } | null)?.method
const figure = (page: Page, label: string) =>
  page
    .locator('.key-value-rows > div')
    .filter({ hasText: new RegExp(`^${label}`) })
    .locator('dd')

test('a falling index leads to the contract that moves most, to the trades on it, and back', async ({
  page,
  openAs,
}) => {
  await openAs('Trader', '/dashboard')
  const falling = page.locator('.index-card:has(> .edge.loss)').first()
  await falling.getByRole('link').click()
  await expect(page.getByText('OPEN', { exact: true })).toBeVisible()
  await expect(page.getByRole('group', { name: 'Index price' }).locator('canvas').first()).toBeVisible()
  const market = new URL(page.url()).pathname

  const busiest = page.locator('.panel').filter({ hasText: 'Most traded' }).getByRole('link').first()
  const contract = await busiest.locator('strong').first().innerText()
  const gainers = page.locator('.panel').filter({ hasText: 'Top gainers' }).getByRole('link')
  await expect(gainers).toHaveCount(5)
  await busiest.click()
  await expect(page.getByRole('heading', { name: contract })).toBeVisible()
  await expect(figure(page, 'Total Trades')).toHaveText(/^[1-9]/)
  await page.getByRole('link', { name: 'View Your Trades for this Derivative' }).click()
  await expect(page.locator('.trade-card').first()).toContainText(contract)

  await page.goBack()
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page).toHaveURL(market)
  await expect(gainers).toHaveCount(5)
})

test('nothing moves while the market does, and the chosen filters hold', async ({ page, openAs, settled }) => {
  await page.clock.install()
  await openAs('Trader', '/market/bank_nifty')
  const chart = page.getByRole('group', { name: 'Index price' })
  const rows = page.getByRole('region', { name: 'contracts' }).locator('tbody tr')
  await expect(chart.locator('canvas').first()).toBeVisible()
  await expect(rows).toHaveCount(25)
  await page.getByPlaceholder('Contract name or script').fill('pe')
  await page.clock.runFor(400)
  await expect(rows.getByText('CE', { exact: true })).toHaveCount(0)
  await expect(page.getByText('of 50 contracts')).toBeVisible()

  // The clock runs ahead later, and with it the time that a request may take.
  await settled()
  const places = () => Promise.all([chart, rows.last()].map((part) => part.boundingBox()))
  const before = await places()
  const level = page.locator('.figure-line strong').first()
  const former = await level.innerText()
  const refreshed = page.waitForResponse((response) => methodOf(response.request()) === 'getMarketDerivativesList')
  passTime(30)
  await page.clock.runFor(30_000)
  expect((await refreshed).request().postDataJSON()).toMatchObject({ data: { search: 'pe' } })
  await expect(level).not.toHaveText(former)
  expect(await places()).toEqual(before)
})

test('a part of the day that fails to load leaves no other prices in its place', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/market/nifty_50')
  const chart = page.getByRole('group', { name: 'Index price' })
  await expect(chart).toBeVisible()
  service.behave({ fail: { getMarketIndexTimeLogs: { status: 500 } } })
  await page.getByRole('button', { name: '2h', exact: true }).click()
  const retry = page.getByRole('button', { name: 'Try again' })
  await expect(retry).toBeVisible()
  await expect(chart).toHaveCount(0)
  service.behave()
  await retry.click()
  await expect(chart).toBeVisible()
  problems.length = 0
})

test('whether a market is open is told once the account has loaded', async ({ page, openAs }) => {
  const release = await holdAnswersTo(page, 'getDashboard')
  await openAs('Trader', '/market/nifty_50')
  const head = page.locator('.page-header')
  await expect(page.getByRole('heading', { level: 1, name: 'Nifty 50' })).toBeVisible()
  await expect(head).not.toContainText('CLOSED')
  release()
  await expect(head).toContainText('OPEN')
})
