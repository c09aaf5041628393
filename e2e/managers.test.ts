import { expect, test } from './fixtures'

test('staff deploy an order manager, give it an account and assign a user to a trader manager', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Administrator', '/admin/order-managers')
  const dialog = page.getByRole('dialog')
  await page.getByRole('button', { name: 'Deploy' }).click()
  await dialog.getByLabel('Instance Name').fill('om-new')
  await dialog.getByRole('button', { name: 'Deploy' }).click()
  const card = page.getByRole('article', { name: 'om-new' })
  await expect(card).toContainText('provisioning')
  await expect(card).toContainText('Unassigned')

  await card.getByRole('button', { name: 'Assign Demate Account' }).click()
  await dialog.getByLabel('Select Demate Account').fill('meera')
  await page.getByRole('option', { name: 'Meera' }).click()
  await dialog.getByRole('button', { name: 'Assign' }).click()
  await expect(card).toContainText('Meera Kulkarni')
  await expect(card.getByRole('button', { name: 'Assign Demate Account' })).toHaveCount(0)
  expect(service.world.orderManagers.at(-1)).toMatchObject({ name: 'om-new', userId: 11 })

  await page.goto('/admin/trader-managers')
  await page.getByRole('article', { name: 'tm-office' }).getByRole('link', { name: 'Allocations (0)' }).click()
  await expect(page.getByText('No allocations yet')).toBeVisible()
  await page.getByRole('tab', { name: 'Users' }).click()
  await page.getByLabel('Search users').fill('meera')
  await page.getByRole('option', { name: 'Meera' }).click()
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByRole('region', { name: 'Users' })).toContainText('Meera Kulkarni')
  expect(service.world.traderManagers.at(-1)?.allocations).toMatchObject([{ type: 'user', entityId: 11, priority: 0 }])
})
