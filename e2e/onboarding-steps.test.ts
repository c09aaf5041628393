import { expect, test } from './fixtures'

test('staff change an onboarding step for everybody', async ({ page, openAs, service, problems }) => {
  await openAs('Administrator', '/admin/onboarding-steps')
  const row = page.getByRole('row').filter({ hasText: 'See your first trade' })
  await expect(row).toContainText('Auto')
  await row.getByRole('button', { name: 'Edit Step' }).click()
  const dialog = page.getByRole('dialog')
  const name = dialog.getByLabel('Name', { exact: true })
  const save = dialog.getByRole('button', { name: 'Save Changes' })
  await name.fill('')
  await save.click()
  await expect(dialog).toContainText('Name is required')

  await name.fill('Watch a trade')
  await dialog.getByRole('switch', { name: 'Active' }).click()
  service.behave({ fail: { updateAdminStep: { status: 500, body: { message: 'Out of order' } } } })
  await save.click()
  await expect(page.getByText('Failed to update step')).toBeVisible()
  await expect(name).toHaveValue('Watch a trade')
  problems.splice(0)

  service.behave()
  const sent = page.waitForRequest((request) => Boolean(request.postData()?.includes('updateAdminStep')))
  await save.click()
  expect((await sent).postDataJSON()).toMatchObject({ data: { step_id: 4, updates: { route: '', is_active: false } } })
  await expect(page.getByRole('row').filter({ hasText: 'Watch a trade' })).toContainText('Inactive')
  await expect(page.locator('.stat-tile').filter({ hasText: 'Active Steps' })).toContainText('3')
})
