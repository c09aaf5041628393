import { expect, personOf, test } from './fixtures'
import { typeAtOnce } from './moves'

test('staff find one user among thousands, and open what belongs to that user', async ({ page, openAs, service }) => {
  const total = 5_000 + service.world.people.length
  await openAs('Administrator', '/admin/users?activeBots=has&activeUser=yes')
  const rows = page.getByRole('row')
  await expect(rows).toHaveCount(16)
  await page.getByRole('button', { name: 'Toggle Filters' }).click()
  await expect(page.getByRole('combobox', { name: 'Bots', exact: true })).toHaveValue('Has Active')
  await page.getByRole('button', { name: 'Clear', exact: true }).click()
  await expect(page.getByText(`${total} total users`)).toBeVisible()

  await page.getByRole('combobox', { name: 'Sort by' }).click()
  await page.getByRole('option', { name: 'Sort: Bots' }).click()
  await expect(rows.nth(1)).toContainText('Meera Kulkarni')
  await page.getByRole('button', { name: 'Next page' }).click()
  await expect(page.getByText(`16 - 30 of ${total.toLocaleString('en-IN')}`)).toBeVisible()

  const asked: string[] = []
  page.on('request', (request) => asked.push(request.postData() ?? ''))
  await page.getByLabel('Search', { exact: true }).focus()
  await typeAtOnce(page, 'meera')
  await expect(rows).toHaveCount(2)
  expect(asked.filter((body) => body.includes('userList'))).toHaveLength(1)
  await expect(rows.nth(1)).toContainText(`${service.world.botsOf(11).length}`)
  await page.getByRole('link', { name: 'Bots', exact: true }).last().click()
  await expect(page).toHaveURL('/admin/users/11?section=bots')
})

test('a failed list says so, and loads with another try', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { userList: { status: 500, body: { message: 'Out of order' } } } })
  await openAs('Administrator', '/admin/users')
  const again = page.getByRole('button', { name: 'Try again' })
  await expect(again).toBeVisible()
  await expect(page.getByText('No users found')).toHaveCount(0)
  service.behave()
  await again.click()
  await expect(page.getByRole('row')).toHaveCount(16)
  problems.splice(0)
})

test('a role that a colleague takes away stays away when the name is edited', async ({ page, openAs, service }) => {
  const person = personOf(service, 'Trader')
  person.role = 1
  await openAs('Administrator', `/admin/users/${person.id}`)
  await page.getByRole('button', { name: 'More Actions' }).click()
  await page.getByRole('menuitem', { name: 'Edit User' }).click()
  person.role = 5
  const dialog = page.getByRole('dialog')
  await dialog.getByLabel('Name').fill('Meera K')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByRole('heading', { name: 'Meera K', exact: true })).toBeVisible()
  expect(person).toMatchObject({ name: 'Meera K', role: 5 })
})
