import { readFile } from 'node:fs/promises'
import { expect, test } from './fixtures'

test('a trader finds the bot that earns most and the days on which it did', async ({ page, openAs }) => {
  await openAs('Trader', '/reports/bot-performance')
  const rows = page.getByRole('region', { name: 'Bots' }).getByRole('row')
  await expect(rows).toHaveCount(10)
  await page.getByRole('button', { name: 'Total P&L' }).click()
  const cell = await rows.nth(1).getByRole('cell').first().innerText()
  // The name stands behind the icon's text.
  const best = cell.split('\n').at(-1)?.trim() ?? ''

  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Export CSV' }).click(),
  ])
  expect(download.suggestedFilename()).toBe('bot-performance-2026-03-14.csv')
  const lines = (await readFile(await download.path(), 'utf8')).split('\n')
  expect(lines).toHaveLength(10)
  expect(lines[0]).toMatch(/^Bot Name,Total P&L,/)

  await page.getByRole('link', { name: /^Calendar Stats Monthly/ }).click()
  const days = page.getByRole('table', { name: 'Performance Calendar' }).getByRole('cell')
  await expect(days.filter({ hasText: '27 trades' }).first()).toBeVisible()
  await page.getByRole('combobox', { name: 'Bot' }).click()
  await page.getByRole('option', { name: best }).click()
  await expect(days.filter({ hasText: /\D3 trades/ }).first()).toBeVisible()
  await expect(days.filter({ hasText: '27 trades' })).toHaveCount(0)

  await expect(page.getByRole('button', { name: 'Next month' })).toBeDisabled()
  await page.getByRole('button', { name: 'Previous month' }).click()
  await expect(page.getByText('February 2026')).toBeVisible()
  await page.getByRole('button', { name: 'Today', exact: true }).click()
  await expect(page.getByText('March 2026')).toBeVisible()
})

test('the best day leads to its month', async ({ page, openAs }) => {
  await openAs('Trader', '/reports/user-statistics')
  await page
    .getByRole('link', { name: /Best Day/ })
    .first()
    .click()
  await expect(page).toHaveURL(/calendar-stats\?date=2026-03-\d\d/)
  await expect(page.getByText('March 2026')).toBeVisible()
})
