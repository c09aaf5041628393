import { openPayment, settlePayment } from '../local-service/world/billing/payments'
import { revenueOf } from '../local-service/world/billing/sales'
import { planWith } from '../local-service/world/plans'
import { expect, personOf, test } from './fixtures'

test('staff read the revenue that a payment brings, and find the payment', async ({ page, openAs, service }) => {
  const { world } = service
  await openAs('Administrator', '/admin/revenue-dashboard')
  const sales = page.locator('.stat-tile').filter({ hasText: 'Sales' })
  const { sales_30d } = revenueOf(world)
  await expect(sales).toContainText(sales_30d.toLocaleString('en-IN'))

  const payer = personOf(service, 'New user')
  const plan = planWith(world, 3)
  if (!plan) throw new Error('There is no such plan')
  settlePayment(world, openPayment(world, payer, { plan, provider: 'creem' }))
  openPayment(world, payer, { plan, provider: 'creem' })
  await page.getByRole('button', { name: 'Refresh' }).click()
  await expect(sales).toContainText((sales_30d + 1).toLocaleString('en-IN'))

  await page.goto('/admin/creem-transactions')
  const rows = page.getByRole('row')
  await expect(rows.nth(2)).toContainText(payer.email)
  await page.getByRole('combobox', { name: 'Status' }).click()
  await page.getByRole('option', { name: 'Pending' }).click()
  await expect(rows).toHaveCount(2)
  await expect(page.getByText('1 shown')).toBeVisible()
})

test('staff replace a provider’s secret, once its settings have loaded', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  service.behave({ fail: { adminProviderZelvoConfig: { status: 500, body: {} } } })
  await openAs('Administrator', '/admin/providers/zelvo')
  const again = page.getByRole('button', { name: 'Try again' })
  await expect(again).toBeVisible()
  await expect(page.getByRole('button', { name: 'Save receiving account' })).toHaveCount(0)
  problems.splice(0)
  service.behave()
  await again.click()

  await page.getByRole('button', { name: 'Edit ZELVO_API_KEY' }).click()
  const dialog = page.getByRole('dialog', { name: 'Update secret' })
  await dialog.getByLabel('ZELVO_API_KEY').fill('zlv_live_secret-9z9z')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await expect(dialog).toHaveCount(0)
  await expect(page.getByLabel('ZELVO_API_KEY', { exact: true })).toHaveValue(/^•+9z9z$/)
  await expect(page.getByLabel('Detected mode')).toHaveValue('live')
  expect(service.world.providers.zelvo.secrets.api_key).toBe('zlv_live_secret-9z9z')
})
