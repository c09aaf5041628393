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
