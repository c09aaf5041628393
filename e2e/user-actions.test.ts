import type { Page } from '@playwright/test'
import { expect, personOf, test } from './fixtures'
import { endDoubleClick } from './moves'

async function choose(page: Page, person: string, action: string): Promise<void> {
  await page.getByRole('row').filter({ hasText: person }).getByRole('button', { name: 'More' }).click()
  await page.getByRole('menuitem', { name: action }).click()
}

test('a confirmed action changes the user it named, and shows in the list', async ({ page, openAs, service }) => {
  const trader = personOf(service, 'Trader')
  const accounts = service.world.brokerAccountsOf(trader.id)
  await openAs('Administrator', '/admin/users')
  await page.getByRole('button', { name: 'Toggle Filters' }).click()
  await page.getByLabel('Search', { exact: true }).fill(trader.email)
  const row = page.getByRole('row').filter({ hasText: trader.name })
  await expect(page.getByRole('row')).toHaveCount(2)
  const dialog = page.getByRole('dialog')

  await choose(page, trader.name, 'Lock User')
  await expect(dialog).toContainText('Lock Meera Kulkarni?')
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await expect(dialog).toHaveCount(0)
  expect(trader.locked).toBe(false)
  await choose(page, trader.name, 'Lock User')
  await dialog.getByRole('button', { name: 'OK' }).click()
  await expect(row.getByText('Locked', { exact: true })).toBeVisible()

  await expect(row).toContainText('Pro')
  trader.plan = service.world.plans.find(({ name }) => name === 'Enterprise') ?? null
  await row.getByRole('button', { name: 'Change Plan' }).click()
  await expect(dialog).toContainText('trader@orvixbot.example')
  await expect(dialog).toContainText('Enterprise')
  await dialog.getByRole('combobox', { name: 'Select Plan' }).click()
  await page.getByRole('option', { name: 'Starter' }).click()
  await dialog.getByRole('button', { name: 'Update Plan' }).click()
  await expect(row).toContainText('Starter')

  const { password } = trader
  await choose(page, trader.name, 'Edit')
  await dialog.getByLabel('Name', { exact: true }).fill('')
  await dialog.getByRole('button', { name: 'Save Changes' }).click()
  await expect(dialog).toContainText('Name is required')
  await dialog.getByLabel('Name', { exact: true }).fill('Meera K')
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect(dialog.last()).toContainText(`Delete "${accounts[0]?.name}"? (Account #${accounts[0]?.id})`)
  await dialog.last().getByRole('button', { name: 'OK' }).click()
  await expect(dialog).toHaveCount(1)
  await expect(dialog).toContainText('No demate accounts')
  await dialog.getByRole('button', { name: 'Save Changes' }).click()
  await expect(dialog).toHaveCount(0)
  await expect(page.getByRole('row').getByText('Meera K', { exact: true })).toBeVisible()
  expect(trader).toMatchObject({ name: 'Meera K', locked: true, password, plan: { name: 'Starter' } })

  await choose(page, 'Meera K', 'Delete')
  await expect(dialog).toContainText('Delete Meera K (trader@orvixbot.example) and all related data')
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByRole('row').filter({ hasText: 'Meera K' })).toHaveCount(0)
  expect(service.world.person(trader.id)).toBeUndefined()
  expect(service.world.botsOf(trader.id)).toEqual([])
  expect(personOf(service, 'New trader').locked).toBe(false)
})

test('an administrator is neither deleted nor locked out by a slip, and a failed login as a user keeps the own session', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  await openAs('Administrator', '/admin/users')
  await page.getByRole('button', { name: 'Toggle Filters' }).click()
  await page.getByLabel('Search', { exact: true }).fill('arjun menon')
  await expect(page.getByRole('row')).toHaveCount(2)
  await choose(page, 'Arjun Menon', 'Delete')
  await expect(page.getByText('Admin users cannot be deleted')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByRole('row').filter({ hasText: 'Arjun Menon' }).getByRole('button', { name: 'More' }).click()
  await expect(page.getByRole('menuitem', { name: 'Lock User' })).toBeDisabled()
  await page.keyboard.press('Escape')

  await page.getByLabel('Search', { exact: true }).fill('nikhil rao')
  await expect(page.getByRole('row').nth(1)).toContainText('Nikhil Rao')
  service.behave({ fail: { impersonateUser: { status: 200, body: { data: { token: 'of-nobody' } } } } })
  const token = () => page.evaluate(() => localStorage.getItem('auth_token'))
  const own = await token()
  const loginAs = async () => {
    await choose(page, 'Nikhil Rao', 'Login as')
    await expect(page.getByRole('dialog')).toContainText('Login as Nikhil Rao (new@orvixbot.example)?')
    await page.getByRole('button', { name: 'OK' }).click()
    // A closing dialog gives the focus back, which would close a menu that was opened meanwhile.
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
  await loginAs()
  await expect(page.getByText('Failed to impersonate')).toBeVisible()
  expect(await token()).toBe(own)
  problems.splice(0)

  service.behave()
  await loginAs()
  await expect(page).toHaveURL('/dashboard')
  expect(await token()).not.toBe(own)
})

test('each decision about a pending account is about the row that was pressed', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  const waiting = () => service.world.crowd().filter(({ approval }) => approval === 'pending')
  const [first, second, ...others] = waiting()
  await openAs('Administrator', '/admin/user-approvals')
  const count = (number: number) => page.getByText(`${number} pending`, { exact: true })
  await expect(count(others.length + 2)).toBeVisible()
  await expect(page.getByRole('row')).toHaveCount(21)

  service.behave({ fail: { approveUser: { status: 500, body: { message: 'Out of order' } } } })
  const approve = page.getByRole('button', { name: 'Approve' }).first()
  await approve.click()
  await expect(page.getByText('Failed to approve user')).toBeVisible()
  await expect(page.getByRole('row').nth(1)).toContainText(first?.email ?? '')
  problems.splice(0)

  service.behave()
  const doubleClick = endDoubleClick(page, second?.email ?? '')
  await approve.click()
  await expect(count(others.length + 1)).toBeVisible()
  await doubleClick
  await expect(page.getByRole('row').nth(1)).toContainText(second?.email ?? '')
  expect(first?.approval).toBe('approved')
  expect(second?.approval).toBe('pending')

  for (const person of others) person.approval = 'approved'
  await page.getByRole('row').nth(1).getByRole('button', { name: 'Reject' }).click()
  await expect(page.getByText('All caught up')).toBeVisible()
  expect(second?.approval).toBe('rejected')
})
