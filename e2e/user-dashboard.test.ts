import { expect, test } from './fixtures'

test('staff follow a figure to the users it counts, and act as one of the latest', async ({ page, openAs }) => {
  await openAs('Administrator', '/admin/user-dashboard')
  const tile = page.getByRole('link', { name: /Active Bot Users/ })
  const count = (await tile.innerText()).match(/[\d,]{3,}/)?.[0] ?? ''
  await tile.click()
  await expect(page.getByText(`1 - 15 of ${count}`)).toBeVisible()

  await page.goBack()
  const latest = page.getByRole('region', { name: 'Latest Users' }).getByRole('row').nth(1)
  const name = (await latest.locator('strong').innerText()).trim()
  await latest.getByRole('button', { name: `Login as ${name}` }).click()
  await expect(page.getByText(`Now logged in as ${name}`)).toBeVisible()
  await expect(page).toHaveURL('/')
})
