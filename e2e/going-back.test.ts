/*
 * Walks through the client by links, history and reloads, and checks where the user ends up. The
 * tests compare the browser's own back and forward with the links and buttons that the screens
 * offer. Lists are recognised by the range in their page navigation, so a lost page number shows
 * up as a range that starts at 1 again.
 */
import { expect, test } from './fixtures'
import { visit } from './moves'

test('going back to a list finds its filters and page as they were, and opening it anew begins anew', async ({
  page,
  openAs,
}) => {
  await openAs('Administrator', '/admin/users')
  const rows = page.getByRole('main').getByRole('row')
  const pages = page.getByRole('main').getByRole('navigation', { name: 'Pages' })
  await page.getByRole('button', { name: 'Toggle Filters' }).click()
  await page.getByRole('textbox', { name: 'Search' }).fill('Sana')
  // Waits for the filtered rows before turning the page, since a click made sooner could act on
  // the unfiltered list.
  await expect(rows.nth(1)).toContainText('Sana')
  await pages.getByRole('button', { name: 'Next page' }).click()
  await expect(pages).toContainText(/^16 - /)
  await rows.nth(1).getByRole('link').first().click()
  await page.getByRole('link', { name: 'Back to Users' }).click()
  await expect(rows.nth(1)).toContainText('Sana')
  await expect(pages).toContainText(/^16 - /)

  // Now the list is opened by a new visit instead of the way back, so the range has to start at 1
  // and not at 16.
  await visit(page, '/faq')
  await visit(page, '/admin/users')
  await expect(pages).toContainText(/^1 - /)
})

test('a user who may not open an unfinished screen gets past it on the way back', async ({ page, openAs }) => {
  await openAs('Trader', '/faq')
  await visit(page, '/beta/backtest')
  await expect(page).toHaveURL('/backtest')
  // The redirect must not catch the user here: one step back has to reach /faq, not lead to
  // /backtest again.
  await page.goBack()
  await expect(page).toHaveURL('/faq')
})

test('after going back to the staff area from a reloaded page, going forward works again', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/users')
  await expect(page.getByRole('main').getByRole('row').nth(1)).toBeVisible()
  await visit(page, '/faq')
  // A reload drops what the client held in memory, while the browser keeps its history entries.
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Frequently Asked Questions' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('main').getByRole('row').nth(1)).toBeVisible()
  await page.goForward()
  await expect(page).toHaveURL('/faq')
})

test('a trade leads back to the page of the list, and to the card of the reel, that it was opened from', async ({
  page,
  openAs,
}) => {
  await openAs('Trader', '/trades')
  await page.getByRole('button', { name: 'ALL', exact: true }).click()
  const pages = page.getByRole('main').getByRole('navigation', { name: 'Pages' })
  await pages.getByRole('button', { name: 'Next page' }).click()
  await expect(pages).toContainText('Showing 11 to 20')
  await page.getByRole('article').first().getByRole('link').first().click()
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(pages).toContainText('Showing 11 to 20')

  await page.goto('/trades/views/reel')
  const counter = page.locator('main > header [aria-live]')
  // Waiting for the counter after each click keeps the second click from coming before the reel
  // has moved: 2/ first, then 3/.
  for (const place of [2, 3]) {
    await page.getByRole('button', { name: 'Next trade' }).click()
    await expect(counter.filter({ hasText: `${place}/` })).toBeVisible()
  }
  await page.locator('section:not([inert])').getByRole('article').getByRole('link').first().click()
  await expect(page).toHaveURL(/\/trades\/\d+$/)
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(counter.filter({ hasText: '3/' })).toBeVisible()
})
