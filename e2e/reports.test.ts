import { expect, test } from './fixtures'

test('a trader reads the days, narrows them, and never sees figures under filters that are not theirs', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Trader', '/reports')
  await page.getByRole('link', { name: /^Daily P&L Day-wise/ }).click()
  const cards = page.getByRole('region', { name: 'Summary', exact: true })
  await expect(cards).toContainText('31 Days')
  const rows = page.getByRole('region', { name: 'Days' }).getByRole('row')
  await expect(rows).toHaveCount(11)
  await page.getByRole('switch', { name: 'Show all days' }).click()
  await expect(rows).toHaveCount(32)

  await page.getByRole('button', { name: 'TODAY' }).click()
  await expect(cards).toContainText(/(?<!\d)1 Days/)

  service.behave({ fail: { '/v1/reports/daily-pnl': { status: 500 } } })
  await page.getByRole('button', { name: 'ALL' }).click()
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible()
  await expect(cards).toBeHidden()
  expect(problems.splice(0).length).toBeGreaterThan(0)

  service.behave()
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect(cards).toContainText('31 Days')
})

test('a booked loss keeps its minus in the breakdown of the result', async ({ page, openAs }) => {
  await page.route('**/v1/reports/performance-overview*', (route) =>
    route.fulfill({
      json: {
        summary: { total_pnl: -30_000 },
        chartData: {
          pnlBreakdown: [
            { name: 'Booked P&L', value: -40_000 },
            { name: 'Unbooked P&L', value: 10_000 },
          ],
        },
      },
    }),
  )
  await openAs('Trader', '/reports/performance-overview')
  const donut = page.getByRole('img', { name: 'P&L breakdown' })
  await expect(donut.locator('canvas')).toBeVisible()
  const { width = 0, height = 0 } = (await donut.boundingBox()) ?? {}
  // The larger piece fills the right half of the ring.
  await donut.hover({ position: { x: width / 2 + height * 0.37, y: height / 2 } })
  await expect(donut.locator('..').getByRole('paragraph')).toHaveText(/Booked P&L\s*₹-40\.00K/)
})

test('a zoomed chart shows all of the next month, and keeps its zoom over a refresh', async ({ page, openAs }) => {
  await openAs('Trader', '/reports/calendar-stats')
  const chart = page.getByRole('img', { name: 'Daily P&L' })
  await chart.scrollIntoViewIfNeeded()
  await expect(chart.locator('canvas')).toBeVisible()
  const showAll = page.getByRole('button', { name: 'Show all' }).first()
  await page.getByRole('button', { name: 'Zoom in' }).first().click()
  await expect(showAll).toBeEnabled()
  const answered = page.waitForResponse('**/reports/calendar-stats*')
  await page.getByRole('button', { name: 'Refresh' }).click()
  await answered
  await expect(page.getByRole('button', { name: 'Refresh' })).toBeEnabled()
  await expect(showAll).toBeEnabled()
  await page.getByRole('button', { name: 'Previous month' }).click()
  await expect(showAll).toBeDisabled()
})

test('a year of days is printed to the last one', async ({ page, openAs }) => {
  const days = Array.from({ length: 250 }, (_, place) => ({
    date: new Date(Date.UTC(2025, 3, 1 + place)).toISOString().slice(0, 10),
    pnl: 100,
  }))
  await page.route('**/v1/reports/daily-pnl*', (route) => route.fulfill({ json: { chartData: { dailyPnl: days } } }))
  await openAs('Trader', '/reports/daily-pnl')
  await page.getByRole('switch', { name: 'Show all days' }).click()
  const rows = page.getByRole('region', { name: 'Days' }).getByRole('row')
  await expect(rows).toHaveCount(101)
  // The browser takes the page right after this event.
  const taken = await page.evaluateHandle(() => {
    const counts: number[] = []
    addEventListener('beforeprint', () => counts.push(document.querySelectorAll('[aria-label="Days"] tr').length))
    return counts
  })
  await page.pdf()
  expect(await taken.jsonValue()).toEqual([251])
  await expect(rows).toHaveCount(101)
})
