import { expect, test } from './fixtures'

test('staff see which brokers people choose, and keep the figures when a refresh fails', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', '/admin/broker-analytics')
  const card = page.getByRole('article').filter({ hasText: 'Upstox' })
  await expect(card).toContainText(/Users[\d,]+/)
  await expect(card.getByAltText('Upstox logo')).toBeVisible()

  service.behave({ fail: { '/v1/admin/brokers/analytics': { status: 500 } } })
  await page.getByRole('button', { name: 'Refresh' }).click()
  await expect(page.getByText('Failed to load analytics').first()).toBeVisible()
  await expect(card).toBeVisible()
  problems.length = 0
})

test('counts no users before the figures have loaded', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { '/v1/admin/brokers/analytics': { status: 500 } } })
  await openAs('Administrator', '/admin/broker-analytics')
  const tryAgain = page.getByRole('button', { name: 'Try again' })
  await expect(tryAgain).toBeVisible()
  const caption = page.getByText('Adoption stats & integration priority')
  await expect(caption).toHaveText('Adoption stats & integration priority')
  service.behave()
  await tryAgain.click()
  await expect(caption).toHaveText(/ across [\d,]+ users$/)
  problems.length = 0
})
