import { changePlan } from '../local-service/world/plans'
import { expect, test } from './fixtures'

test('staff approve a claim, read the revenue that follows, and change the price of a plan', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Administrator', '/admin/plans')
  const tile = (label: string) => page.locator('.stat-tile', { hasText: label }).locator('.value')
  await expect(tile('Revenue (30d)')).toHaveText(/^₹[\d,]+\.\d\d$/)
  const sales = Number((await tile('Sales (30d)').innerText()).replace(',', ''))
  await page.getByRole('button', { name: 'Approve' }).first().click()
  await expect(page.getByText('Approved', { exact: true })).toBeVisible()
  await expect(tile('Sales (30d)')).toHaveText((sales + 1).toLocaleString('en-IN'))
  await expect(page.getByRole('row').nth(1)).toContainText('Kabir Anand')
  expect(service.world.person(21)?.plan?.name).toBe('Pro')

  const card = (name: string) =>
    page.getByRole('listitem').filter({ has: page.getByRole('heading', { name, exact: true }) })
  await card('Pro').getByRole('button', { name: 'Edit' }).click()
  await page.getByLabel('Cost (₹) *').fill('2999')
  await page.getByRole('button', { name: 'Save' }).click()
  const question = page.getByRole('dialog', { name: 'Confirm Price Update' })
  await expect(question).toContainText('A new plan will be created with ₹2,999.')
  await question.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('New plan created. Old plan scheduled for cancellation.')).toBeVisible()
  await expect(card('Pro')).toContainText('₹2,999')
  await expect(page.getByText(/Cancels .* → Pro/)).toBeVisible()

  await page.getByRole('link', { name: 'View all' }).click()
  // The screen before it has such buttons, too.
  await expect(page.getByRole('heading', { name: 'Plan Upgrade Requests' })).toBeVisible()
  await page.getByRole('button', { name: 'Reject' }).first().click()
  await page.getByLabel('Admin Note (optional)').fill('No payment has arrived')
  await page.getByRole('dialog').getByRole('button', { name: 'Reject' }).click()
  await page.getByRole('combobox', { name: 'Status' }).click()
  await page.getByRole('option', { name: 'Rejected' }).click()
  await expect(page.getByRole('listitem').first()).toContainText('No payment has arrived')
  await expect(page.getByRole('listitem').first()).toContainText('Rejected by Arjun Menon')
})

test('a plan keeps what a colleague changes meanwhile, and gets no second price', async ({
  page,
  openAs,
  service,
  settled,
  problems,
}) => {
  const { world } = service
  const pro = world.plans.find(({ name }) => name === 'Pro')
  if (!pro) throw new Error('There is no such plan')
  await openAs('Administrator', '/admin/plans')
  const card = page.getByRole('listitem').filter({ has: page.getByRole('heading', { name: 'Pro', exact: true }) })
  const dialog = page.getByRole('dialog', { name: 'Edit Plan' })
  const save = dialog.getByRole('button', { name: 'Save' })
  await card.getByRole('button', { name: 'Edit' }).click()
  await dialog.getByLabel('Validity (Days) *').fill('60')
  pro.status = false
  pro.limit = { ...pro.limit, allowedLot: 1 }
  await save.click()
  await expect(page.getByText('Plan updated successfully')).toBeVisible()
  expect(pro).toMatchObject({ validityInDays: 60, status: false, limit: { allowedLot: 1, maxOrderExecute: 50 } })

  // Until the plans have loaded anew, this one takes no further step.
  await settled()
  await expect(dialog).toHaveCount(0)
  await card.getByRole('button', { name: 'Edit' }).click()
  await dialog.getByLabel('Cost (₹) *').fill('2999')
  changePlan(world, pro, { ...pro, status: true, cost: 1_999 })
  const count = world.plans.length
  await save.click()
  await expect(page.getByText('Nothing was saved: "Pro" has taken the place')).toBeVisible()
  await expect(dialog.getByLabel('Cost (₹) *')).toHaveValue('2999')
  expect(world.plans).toHaveLength(count)
  await dialog.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Discard', exact: true }).click()
  await expect(card).toContainText('₹1,999')
  problems.splice(0)
})
