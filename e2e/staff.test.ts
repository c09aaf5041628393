import { expect, personOf, test } from './fixtures'

test('an administrator adds an account, changes it, and takes it back', async ({ page, openAs, service, problems }) => {
  await openAs('Administrator', '/admin/staff')
  const dialog = page.getByRole('dialog')
  const rowOf = (text: string) => page.getByRole('row').filter({ hasText: text })
  const own = rowOf('admin@orvixbot.example')
  await expect(own).toContainText('You')
  for (const name of ['Lock', 'Delete']) await expect(own.getByRole('button', { name })).toBeDisabled()

  await page.getByRole('button', { name: 'Add staff' }).click()
  const create = dialog.getByRole('button', { name: 'Create staff' })
  await create.click()
  await expect(page.getByText('Name and email are required')).toBeVisible()
  await dialog.getByLabel('Name', { exact: true }).fill(' Ila Menon ')
  await dialog.getByLabel('Email', { exact: true }).fill(personOf(service, 'Trader').email)
  await create.click()
  await expect(page.getByText('This email has an account already.')).toBeVisible()
  problems.splice(0)
  await dialog.getByLabel('Email', { exact: true }).fill('ila@orvixbot.example')
  // Enter sends no invitation; only the button does.
  await dialog.getByLabel('Email', { exact: true }).press('Enter')
  const sent = page.waitForRequest((request) => Boolean(request.postData()?.includes('createStaff')))
  await create.click()
  expect((await sent).postDataJSON().data).toEqual({
    name: 'Ila Menon',
    email: 'ila@orvixbot.example',
    telegram_id: null,
    role: 2,
    is_beta: false,
    send_invite: true,
  })
  await expect(dialog).toHaveCount(0)

  await page.getByLabel('Search', { exact: true }).fill('ila menon')
  await expect(page.getByRole('row')).toHaveCount(2)
  const row = rowOf('Ila Menon')
  await row.getByRole('button', { name: 'Edit' }).click()
  await dialog.getByLabel('Email', { exact: true }).fill('ila.m@orvixbot.example')
  await expect(dialog.getByText('ila.m@orvixbot.example')).toBeVisible()
  await dialog.getByRole('switch', { name: 'Beta features' }).click()
  await dialog.getByRole('button', { name: 'Save changes' }).click()
  await expect(row).toContainText('Beta')

  await row.getByRole('button', { name: 'Remove from staff' }).click()
  await expect(dialog).toContainText('Remove staff access for Ila Menon?')
  await dialog.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('No staff or beta users match these filters.')).toBeVisible()
  const person = service.world.people.find(({ email }) => email === 'ila.m@orvixbot.example')
  expect(person).toMatchObject({ role: 5, is_beta: false })
})
