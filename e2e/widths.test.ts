import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'
import { visit } from './moves'

/**
 * How many pixels the last button of the first row reaches beyond the visible part of each table: below 0 if inside.
 */
const hiddenButtons = (page: Page) =>
  page.locator('table').evaluateAll((tables) =>
    tables.flatMap((table) => {
      const end = [...table.querySelectorAll('tbody tr:first-child td:last-child :is(a, button)')].at(-1)
      if (!end || !table.parentElement) return []
      return end.getBoundingClientRect().right - table.parentElement.getBoundingClientRect().right
    }),
  )

/** How many pixels the last row of each group of tiles leaves free at its side. */
const holes = (page: Page) =>
  page
    .locator('.stat-grid')
    .evaluateAll((grids) =>
      grids.map(
        (grid) =>
          grid.getBoundingClientRect().right - (grid.lastElementChild?.getBoundingClientRect().right ?? Infinity),
      ),
    )

test('a table that is too wide keeps the buttons of its rows in sight, and tiles leave no holes', async ({
  page,
  openAs,
  settled,
}) => {
  await page.setViewportSize({ width: 1024, height: 768 })
  await openAs('Administrator', '/faq')
  for (const path of [
    '/admin/users',
    '/admin/user-approvals',
    '/admin/user-dashboard',
    '/admin/feature-requests',
    '/admin/support-dashboard',
    '/admin/machine-dashboard',
    '/admin/queue-manager',
    '/admin/market-feed-manager',
    '/admin/log-errors',
  ]) {
    await visit(page, path)
    await settled()
    const hidden = await hiddenButtons(page)
    expect(hidden.length, path).toBeGreaterThan(0)
    expect(Math.max(...hidden), path).toBeLessThan(0)
    expect(Math.max(0, ...(await holes(page))), path).toBeLessThan(2)
  }
})

/** Runs in the page. Adds up how far parts of the page move by themselves, as a share of the screen. */
function watchShifts(): void {
  Object.assign(globalThis, { shift: 0 })
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries())
      Object.assign(globalThis, { shift: Reflect.get(globalThis, 'shift') + Reflect.get(entry, 'value') })
  }).observe({ type: 'layout-shift', buffered: true })
}

for (const { name, account, viewport, paths } of [
  {
    name: 'a phone',
    account: 'Trader',
    viewport: { width: 390, height: 844 },
    paths: ['/market/nifty_50', '/trades/open', '/reports', '/reports/bot-performance'],
  },
  {
    name: 'a desktop',
    account: 'Administrator',
    viewport: { width: 1366, height: 768 },
    paths: ['/admin/queue-manager', '/admin/trades/open'],
  },
] as const) {
  test(`nothing jumps on ${name} while answers arrive late`, async ({ page, service, openAs, settled }) => {
    await page.setViewportSize(viewport)
    await page.emulateMedia({ reducedMotion: 'reduce' })
    await openAs(account, '/faq')
    await settled()
    await page.addInitScript(watchShifts)
    service.behave({ delay: 300 })
    for (const path of paths) {
      await page.goto(path)
      await settled()
      const shift = await page.evaluate(() => Number(Reflect.get(globalThis, 'shift')))
      expect(shift, path).toBeLessThan(0.1)
    }
  })
}

/** Runs in the page. Finds the amounts that are broken into several lines. */
function brokenAmounts(): string[] {
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
  const broken: string[] = []
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    for (const { 0: amount, index } of (text.textContent ?? '').matchAll(/[-+]?₹[-+]?[\d,.]+/g)) {
      const range = document.createRange()
      range.setStart(text, index)
      range.setEnd(text, index + amount.length)
      const lines = [...range.getClientRects()].filter(({ width }) => width > 1).map(({ top }) => Math.round(top / 6))
      if (new Set(lines).size > 1) broken.push(amount)
    }
  }
  return broken
}

test('no amount is broken into several lines, however narrow the screen', async ({
  page,
  openAs,
  service,
  settled,
}) => {
  const bot = service.world.botsOf(11)[0]
  await openAs('Trader', '/faq')
  for (const width of [390, 1024, 1366]) {
    await page.setViewportSize({ width, height: 900 })
    for (const path of [`/bots/${bot?.id}`, '/bots', '/trades', '/trades/open', '/trading/live', '/dashboard']) {
      await visit(page, path)
      await settled()
      expect(await page.evaluate(brokenAmounts), `${path} at ${width}`).toEqual([])
    }
  }
})
