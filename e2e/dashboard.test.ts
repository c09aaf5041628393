import type { Page, Request } from '@playwright/test'
import { expect, passTime, test } from './fixtures'

const tile = (page: Page, name: string) =>
  page.locator('.info-strip section').filter({ has: page.getByRole('button', { name, exact: true }) })
const methodOf = (request: Request) => (request.postDataJSON() as { method?: string } | null)?.method

async function countIn(page: Page, name: string): Promise<number> {
  return Number(/(\d+) tr/.exec(await page.getByRole('button', { name: new RegExp(`^${name}`) }).innerText())?.[1])
}

test('the figures are those of the lists behind them', async ({ page, openAs, settled }) => {
  const listed = async (mode: 'live' | 'paper') => {
    await page.getByRole('button', { name: `Show ${mode} trades only` }).click()
    await settled()
    return Number(/of (\d+) trades/.exec(await page.getByText(/^Showing/).innerText())?.[1])
  }
  await openAs('Trader', '/dashboard')
  for (const name of ['Top Performing Bots', 'Recent Top Trades'])
    await expect(page.getByRole('heading', { name })).toBeVisible()
  await settled()
  const open = await tile(page, 'Open').locator('strong').first().innerText()
  const booked = await countIn(page, 'Booked')
  const unbooked = await countIn(page, 'Unbooked')
  expect(unbooked).toBe(Number(open))
  await page.getByRole('button', { name: 'Open', exact: true }).click()
  await expect(page.getByRole('heading', { name: `Open Trades ${open}` })).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: /^Booked/ }).click()
  expect((await listed('live')) + (await listed('paper'))).toBe(booked)

  await page.goBack()
  const bots = await tile(page, 'Bots').locator('.count').first().innerText()
  await page.getByRole('button', { name: 'Bots', exact: true }).click()
  await expect(page.getByRole('article')).toHaveCount(Number(bots.split('/')[1]))
})

test('once all open trades are picked for closing, nothing stays invested, however old the dashboard is', async ({
  page,
  openAs,
  settled,
}) => {
  await openAs('Trader', '/dashboard')
  const closeAll = page.getByRole('button', { name: 'Close All' })
  await closeAll.waitFor()
  await settled()
  passTime(1800)
  await closeAll.click()
  await page.getByRole('checkbox', { name: 'Select All' }).click()
  const amount = (label: string) => page.getByRole('term').filter({ hasText: label }).locator('+ dd')
  await expect(amount('Capital Invested')).toHaveText(await amount('Selected Capital').innerText())
})

test('a list of today’s trades that failed does not pass for none', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { tradeList: { status: 503 } } })
  await openAs('Trader', '/dashboard')
  const card = page.locator('section').filter({ has: page.getByRole('heading', { name: 'Recent Top Trades' }) })
  await expect(card).toContainText('Failed to load top trades')
  await expect(page.getByRole('button', { name: 'Close All' })).toBeVisible()
  service.behave()
  await card.getByRole('button', { name: 'Try again' }).click()
  await expect(card).toContainText('₹')
  problems.length = 0
})

test('the cards show the part of the day that was chosen last', async ({ page, openAs }) => {
  const levels: Record<string, number> = { '15min': 115, '1hr': 160, '3hr': 180 }
  let answerFirst = () => {}
  const slow = new Promise<void>((resolve) => (answerFirst = resolve))
  await page.route('**/api/v1/users', async (route) => {
    if (methodOf(route.request()) !== 'getMarketIndexTimeLogs') return route.fallback()
    const { data } = route.request().postDataJSON() as { data: { timeRange: string } }
    if (data.timeRange === '1hr') await slow
    const timeLogs = [{ ltp: levels[data.timeRange], time: '10:00' }]
    return route.fulfill({ json: { data: { nifty: { label: 'NIFTY', timeLogs } } } })
  })
  await openAs('Trader', '/dashboard')
  const card = page.getByRole('article').filter({ has: page.getByRole('link', { name: 'NIFTY', exact: true }) })
  await expect(card).toContainText('115.00')
  await page.getByRole('button', { name: '1h', exact: true }).click()
  await page.getByRole('button', { name: '3h', exact: true }).click()
  await expect(card).toContainText('180.00')
  const late = page.waitForResponse((response) => response.request().postData()?.includes('1hr') ?? false)
  answerFirst()
  await (await late).finished()
  await expect(card).toContainText('180.00')
})

test('the figures stay while the service fails, and follow the market again after it', async ({
  page,
  openAs,
  service,
  problems,
  settled,
}) => {
  await page.clock.install()
  await page.addInitScript(() =>
    localStorage.setItem('app_settings', '{"autoRefreshEnabled":true,"autoRefreshInterval":5}'),
  )
  await openAs('Trader', '/dashboard')
  const chart = page.getByRole('img', { name: 'Daily P&L' })
  const updated = page.locator('.index-card .updated').first()
  await expect(chart).toBeVisible()
  await settled()
  const figures = await page.locator('.info-strip').innerText()
  const time = await updated.innerText()

  const failure = { status: 500 }
  const calls = ['getDashboard', 'tradeList', 'getMarketIndexTimeLogs', '/v1/reports/daily-pnl']
  service.behave({ fail: Object.fromEntries(calls.map((call) => [call, failure])) })
  const refused = page.waitForResponse((response) => response.url().includes('daily-pnl') && response.status() === 500)
  await page.clock.runFor(5000)
  await (await refused).finished()
  await expect.poll(() => problems.length).toBeGreaterThanOrEqual(calls.length)
  expect(await page.locator('.info-strip').innerText()).toBe(figures)
  await expect(chart).toBeVisible()
  problems.length = 0

  service.behave()
  passTime(5)
  await page.clock.runFor(5000)
  await expect(updated).not.toHaveText(time)
  await expect(page.getByRole('button', { name: 'Refresh', exact: true })).toHaveCount(0)
  problems.length = 0
})

test('the dashboard says that the service does not answer, and asks it again', async ({ page, openAs }) => {
  await page.clock.install()
  let answer = () => {}
  const silence = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/v1/users', async (route) => {
    if (methodOf(route.request()) === 'getDashboard') await silence
    await route.fallback()
  })
  const asked = page.waitForRequest((request) => methodOf(request) === 'getDashboard')
  await openAs('Trader', '/dashboard')
  await asked
  const note = page.getByText('The service does not answer')
  await expect(page.getByRole('main', { name: 'Dashboard' })).toBeVisible()
  await expect(note).toBeHidden()
  await page.clock.runFor(5000)
  const askedAgain = page.waitForRequest((request) => methodOf(request) === 'getDashboard')
  await page.clock.runFor(10_000)
  await askedAgain
  await expect(note).toBeVisible()
  answer()
  await expect(tile(page, 'Today')).toContainText('₹')
  await expect(note).toBeHidden()
})

test('the figures are there before the charts, which then move nothing', async ({ page, openAs }) => {
  let deliver = () => {}
  const chartCode = new Promise<void>((resolve) => (deliver = resolve))
  await page.route(/ChartCanvas.*\.js/, async (route) => {
    await chartCode
    await route.continue()
  })
  await openAs('Trader', '/dashboard')
  await expect(tile(page, 'Today')).toContainText('₹')
  await expect(page.getByText(/loss days$/)).toBeVisible()
  // These come with answers of their own, which may be later than the figures.
  await expect(page.getByRole('heading', { name: 'Open Trades P&L' })).toBeVisible()
  await expect(page.locator('.onboarding-widget:not(.awaited)')).toBeVisible()
  const next = page.getByRole('heading', { name: 'Upcoming Market Holidays' }).or(page.locator('.next-steps'))
  const before = await next.first().boundingBox()
  deliver()
  await expect(page.getByRole('img', { name: 'Daily P&L' }).locator('canvas')).toBeVisible()
  expect(await next.first().boundingBox()).toEqual(before)
})

test("on a laptop, the day's result and the way out of all trades stay in view", async ({ page, openAs }) => {
  await page.setViewportSize({ width: 1366, height: 650 })
  await openAs('Trader', '/dashboard')
  await page.getByRole('heading', { name: 'Quick Actions' }).scrollIntoViewIfNeeded()
  await expect(page.getByRole('button', { name: 'Today', exact: true })).toBeInViewport()
  const closeAll = page.getByRole('button', { name: 'Close All' })
  await expect(closeAll).toBeInViewport()

  // What the keyboard reaches is not hidden behind them.
  const range = page.getByRole('button', { name: '15m' })
  await range.evaluate((button) => window.scrollBy(0, button.getBoundingClientRect().top - 100))
  await range.focus()
  const isOnTop = (button: Element) => {
    const { x, y } = button.getBoundingClientRect()
    return button.contains(document.elementFromPoint(x + 5, y + 5))
  }
  await expect.poll(() => range.evaluate(isOnTop)).toBe(true)
  await expect(closeAll).toBeInViewport()
})
