import type { Page } from '@playwright/test'
import { expect, test } from './fixtures'
import { visit } from './moves'

/** How far, in pixels, the last thing to press in a row of each table lies outside of what shows of the table. */
const hiddenButtons = (page: Page) =>
  page.locator('table').evaluateAll((tables) =>
    tables.flatMap((table) => {
      const end = [...table.querySelectorAll('tbody tr:first-child td:last-child :is(a, button)')].at(-1)
      if (!end || !table.parentElement) return []
      return end.getBoundingClientRect().right - table.parentElement.getBoundingClientRect().right
    }),
  )

/** The room, in pixels, that the last row of each group of tiles leaves at its side. */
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
