import { expect, test } from './fixtures'

test('shows where visitors came from, and follows one of them to the account', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/ui-dashboard')
  const india = page.getByRole('region', { name: 'Visitors in India, by state' })
  await expect(india.locator('path')).toHaveCount(36)
  await expect(page.getByText('0–0', { exact: true })).toHaveCount(0)

  // The second map is drawn while it is hidden, and still has to fit its place.
  await page.getByRole('tab', { name: 'World' }).click()
  const world = page.getByRole('region', { name: 'Visitors of the world, by country' })
  const frame = await world.boundingBox()
  const land = await world.locator('svg g').boundingBox()
  expect(land?.width).toBeGreaterThan((frame?.width ?? 0) / 2)
  expect(land?.width).toBeLessThan(frame?.width ?? 0)

  await page.goto('/admin/ip-journeys')
  await page.getByRole('tab', { name: 'All Journeys' }).click()
  const search = page.getByRole('textbox', { name: 'Search by IP' })
  await search.fill('no address')
  await search.press('Enter')
  await expect(page.getByText('No IP journeys found')).toBeVisible()
  await search.fill('')
  await expect(page.getByRole('list', { name: 'All journeys' })).toBeVisible()
  await page.getByRole('combobox', { name: 'Status' }).click()
  await page.getByRole('option', { name: 'Converted', exact: true }).click()
  await page
    .getByRole('button', { name: /^Open the journey/ })
    .first()
    .click()
  await page.getByRole('dialog', { name: 'IP Journey Detail' }).getByRole('link').click()
  await expect(page).toHaveURL(/\/admin\/users\/\d+$/)
})
