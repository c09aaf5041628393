import { expect, test } from './fixtures'

test('a phone filters in a sheet and shows each trade whole', async ({ page, openAs }) => {
  await openAs('Trader', '/trades')
  await page.getByRole('button', { name: /^FILTERS/ }).tap()
  const sheet = page.getByRole('dialog', { name: 'Filters' })
  await sheet.getByRole('combobox', { name: 'STATUS', exact: true }).tap()
  await page.getByRole('option', { name: 'Open', exact: true }).tap()
  await sheet.getByRole('button', { name: 'CLOSE', exact: true }).tap()

  const cards = page.getByRole('article')
  await expect(cards.first()).toContainText('CURRENT')
  await expect(cards.filter({ hasText: 'EXIT (CLOSE)' })).toHaveCount(0)
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBeLessThanOrEqual(390)

  await page.getByTitle('Clear all filters').tap()
  await expect(cards.filter({ hasText: 'EXIT (CLOSE)' })).not.toHaveCount(0)
})
