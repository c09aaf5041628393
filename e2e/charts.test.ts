import type { Page } from '@playwright/test'
import { expect, test, type Account } from './fixtures'

test('a chart is drawn when it comes near the view, and every chart for the printer', async ({
  page,
  openAs,
  settled,
}) => {
  await openAs('Administrator', '/admin/ui-dashboard')
  await settled()
  const drawing = (name: string) => page.getByRole('img', { name }).locator('canvas')
  await expect(drawing('Activity Type Distribution')).toBeVisible()
  const below = page.getByRole('img', { name: 'Most Changed Fields' })
  const { y, height } = (await below.boundingBox()) ?? {}
  await expect(drawing('Most Changed Fields')).toHaveCount(0)
  await below.scrollIntoViewIfNeeded()
  await expect(drawing('Most Changed Fields')).toBeVisible()
  await page.evaluate(() => scrollTo(0, 0))
  expect(await below.boundingBox()).toMatchObject({ y, height })

  await expect(drawing('Daily Trend (30d)')).toHaveCount(0)
  await page.pdf()
  await expect(drawing('Daily Trend (30d)')).toHaveCount(1)
})

test('a chart that is too small for its tooltip has it beside, with the whole amount', async ({ page, openAs }) => {
  await openAs('Trader', '/trades/open')
  const chart = page.getByRole('img', { name: 'BSE SENSEX today' })
  await expect(chart.locator('canvas')).toBeVisible()
  await chart.hover()
  const tooltip = page.getByText(/^13 Mar, .* am$/).locator('..')
  await expect(tooltip.getByText(/^₹81,\d{3}\.\d\d$/)).toBeInViewport({ ratio: 1 })
})

const CHARTS: [account: Account, path: string, chart: string, change: (page: Page) => Promise<void>][] = [
  [
    'Administrator',
    '/admin/queue-monitor',
    'Queue Metrics Over Time',
    (page) => page.getByRole('button', { name: '7D' }).click(),
  ],
  [
    'Trader',
    '/bots/report-snapshots',
    'Bot Profit & Loss vs Date (Line)',
    async (page) => {
      await page.getByRole('combobox', { name: 'Type' }).click()
      await page.getByRole('option', { name: 'Daily' }).click()
    },
  ],
]
for (const [account, path, name, change] of CHARTS) {
  test(`another choice is charted whole, whatever part was zoomed to: ${name}`, async ({ page, openAs }) => {
    await openAs(account, path)
    const chart = page.locator('.chart-canvas').filter({ has: page.getByRole('img', { name }) })
    const showAll = chart.getByRole('button', { name: 'Show all' })
    await chart.scrollIntoViewIfNeeded()
    await expect(chart.locator('canvas')).toBeVisible()
    await chart.getByRole('button', { name: 'Zoom in' }).click()
    await expect(showAll).toBeEnabled()
    await change(page)
    await expect(showAll).toBeDisabled()
  })
}

/** Runs in the page. Tells of a pinch on a pad as Safari does on a Mac. */
function pinch(chart: Element): void {
  const { x, y, width, height } = chart.getBoundingClientRect()
  const place = { clientX: x + width / 2, clientY: y + height / 2 }
  const tell = (type: string, scale: number) =>
    chart
      .querySelector('canvas')
      ?.dispatchEvent(Object.assign(new Event(type, { bubbles: true, cancelable: true }), { ...place, scale }))
  tell('gesturestart', 1)
  if (tell('gesturechange', 1.5)) throw new Error('The page is zoomed as well')
}

const WHEELED: [account: Account, path: string, chart: string][] = [
  ['Trader', '/market/nifty_50', '.series-canvas'],
  ['Administrator', '/admin/queue-monitor', '.plot > [role=img]'],
]
for (const [account, path, selector] of WHEELED) {
  test(`the wheel scrolls the page over a chart, and zooms the chart with Ctrl, as a pinch does: ${path}`, async ({
    page,
    openAs,
    settled,
  }) => {
    await openAs(account, path)
    const chart = page
      .locator(selector)
      .filter({ has: page.locator('canvas') })
      .first()
    await chart.scrollIntoViewIfNeeded()
    await settled()
    await chart.hover()
    const scrolled = () => page.evaluate(() => scrollY)
    const before = await scrolled()
    await page.mouse.wheel(0, 40)
    await expect.poll(scrolled).toBe(before + 40)

    await chart.hover()
    const top = await scrolled()
    const whole = await chart.screenshot()
    await page.keyboard.down('Control')
    await page.mouse.wheel(0, -100)
    await page.keyboard.up('Control')
    await expect.poll(async () => whole.equals(await chart.screenshot())).toBe(false)
    expect(await scrolled()).toBe(top)

    const part = await chart.screenshot()
    await chart.evaluate(pinch)
    await expect.poll(async () => part.equals(await chart.screenshot())).toBe(false)
  })
}
