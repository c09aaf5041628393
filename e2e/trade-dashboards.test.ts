import { holdAnswersTo } from './answers'
import { expect, test } from './fixtures'

test('leads from the total to a user, a market and a trade, and says which period its figures belong to', async ({
  page,
  openAs,
  problems,
}) => {
  await openAs('Administrator', '/admin/trade-dashboard')
  const net = page.getByRole('group', { name: 'Key trade metrics' }).getByText('Net P&L').locator('..')
  await expect(net).toContainText('₹')

  const release = await holdAnswersTo(page, '/admin/reports/brenlo-dashboard')
  await page.getByRole('button', { name: '7D' }).click()
  await expect(page.getByRole('status').filter({ hasText: 'Former figures' })).toBeVisible()
  release()
  await expect(page.getByText('Former figures')).toHaveCount(0)

  await page.getByLabel('From', { exact: true }).fill('2025-12-01')
  await expect(page.getByRole('alert').filter({ hasText: 'Use a range of 93 days or less.' })).toBeVisible()
  await expect(net).toHaveCount(0)
  problems.length = 0
  await page.getByRole('button', { name: 'Clear custom date range' }).click()

  const asked = page.waitForRequest((request) => request.url().includes('userId=11'))
  await page.getByLabel('User', { exact: true }).click()
  await page.getByRole('option', { name: 'Meera Kulkarni' }).click()
  await asked
  await expect(page.getByText('Former figures')).toHaveCount(0)
  const lost = page.getByRole('region', { name: 'Trades that never came in profit' }).getByRole('link').first()
  await expect(lost).toHaveAccessibleName(/^Open trade \d+$/)
  const id = (await lost.getAttribute('href')) ?? ''
  await lost.press('Space')
  await expect(page).toHaveURL(id)
  await page.goBack()
  await page.getByRole('link', { name: 'Sensex market performance' }).click()
  await expect(page).toHaveURL('/admin/trades?dateFor=today&enableMarket=sensex')
})

test('the figures for a typed date are asked for once, when the date is complete and no period was pressed', async ({
  page,
  openAs,
  settled,
}) => {
  await openAs('Administrator', '/admin/trade-dashboard')
  await settled()
  const asked: (string | null)[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname.endsWith('/brenlo-dashboard')) asked.push(searchParams.get('tradeDateFrom'))
  })
  const from = page.getByLabel('From', { exact: true })
  await from.fill('2026-03-02')
  await page.getByRole('button', { name: 'Today', exact: true }).click()
  await expect(from).toHaveValue('2026-03-14')

  // A date field reports each of these values while somebody types a day, a month and a year.
  for (const date of ['2026-03-02', '2026-02-02', '0002-02-02', '0020-02-02', '0202-02-02', '2026-02-02']) {
    await from.fill(date)
  }
  await expect.poll(() => asked).toEqual(['2026-02-02'])
  await settled()
  await from.fill('0020-02-02')
  await from.blur()
  await expect(from).toHaveValue('2026-02-02')
  expect(asked).toEqual(['2026-02-02'])
})
