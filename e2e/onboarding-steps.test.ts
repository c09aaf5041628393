import { expect, personOf, test } from './fixtures'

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

test('a step that is half changed outlasts the session, and Escape asks before it goes', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', '/admin/onboarding-steps')
  const dialog = page.getByRole('dialog', { name: 'Edit Onboarding Step' })
  const name = dialog.getByLabel('Name', { exact: true })
  const edit = (step: string) =>
    page.getByRole('row').filter({ hasText: step }).getByRole('button', { name: 'Edit Step' }).click()
  await edit('See your first trade')
  await name.fill('Watch a trade')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Go on writing' }).click()
  await expect(name).toHaveValue('Watch a trade')

  service.sessions.revokeAll(personOf(service, 'Administrator').id)
  await dialog.getByRole('button', { name: 'Save Changes' }).click()
  await page.getByLabel('Email').fill('admin@orvixbot.example')
  await page.getByLabel('Password', { exact: true }).fill('admin-demo')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL('/admin/onboarding-steps')
  await edit('See your first trade')
  await expect(name).toHaveValue('Watch a trade')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Discard', exact: true }).click()
  await expect(dialog).toHaveCount(0)
  await edit('See your first trade')
  await expect(name).toHaveValue('See your first trade')
  problems.splice(0)
})

test('first steps that can not be loaded say so, on the dashboard and in the checklist, and come with another try', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const failure = { status: 503, body: { message: 'Busy' } }
  service.behave({ fail: { getOnboardingStatus: failure, getTodoList: failure } })
  await openAs('New user', '/dashboard')
  const card = page.locator('.onboarding-widget')
  await expect(card).toContainText('Your first steps could not be loaded')
  await expect(card).not.toContainText('0/0')
  await page.goto('/dashboard#getting-started')
  const checklist = page.getByRole('dialog', { name: 'Welcome to Orvix Bot' })
  await expect(checklist).toContainText('Your checklist could not be loaded')
  service.behave()
  await checklist.getByRole('button', { name: 'Try again' }).click()
  await expect(checklist).toContainText('1/4')
  problems.length = 0
})
